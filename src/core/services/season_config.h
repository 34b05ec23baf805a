#pragma once

#include <algorithm>
#include <cstdint>
#include <deque>
#include <map>
#include <memory>
#include <vector>

#include "core/kits/time_kit.h"
#include "engine/data/type_description.h"

namespace racer::core {

enum class SeasonStatus { Open = 0, Close = 1 };

// A span of server time in which an event or a pass runs. Unix seconds; endTime -1 means that it
// stays open.
struct SeasonConfig {
  virtual ~SeasonConfig() = default;

  std::int32_t sid = 0, startTime = 0, endTime = 0;

  // 1 in the last second; meaningless for a season without an end.
  std::int64_t GetRemainTime() const {
    return static_cast<std::int64_t>(endTime) - TimeKit::GetServerTime() + 1;
  }
  virtual SeasonStatus GetSeasonStatus() const {
    const std::int32_t now = TimeKit::GetServerTime();
    const std::int32_t close = GetCloseTime();
    return now >= startTime && (now < close || close == -1) ? SeasonStatus::Open
                                                            : SeasonStatus::Close;
  }
  virtual std::int32_t GetCloseTime() const { return endTime; }

  BOOST_DESCRIBE_CLASS(SeasonConfig, (), (sid, startTime, endTime), (), ())
};

// The seasons of one feature by their start. Those that have ended leave the queue but can still be
// looked up.
template <class T>
class SeasonConfigQueue {
 public:
  using Item = std::shared_ptr<T>;

  void RegisterConfig(const std::vector<Item>& configs, bool reSort) {
    if (configs.empty()) return;
    for (const Item& config : configs) Add(config);
    if (reSort) Sort();
  }
  void RegisterConfig(const Item& config, bool reSort) {
    if (!config) return;
    Add(config);
    if (reSort) Sort();
  }
  void Sort() {
    std::stable_sort(configQueue.begin(), configQueue.end(),
                     [](const Item& a, const Item& b) { return a->startTime < b->startTime; });
  }
  void DequeueConfig() {
    if (!configQueue.empty()) configQueue.pop_front();
  }

  // The season that runs now, or null.
  Item GetActivateConfig() {
    const Item newest = GetNewestConfig();
    return newest && TimeKit::GetServerTime() >= newest->startTime ? newest : nullptr;
  }
  // The season that runs now or else the next one, or null.
  Item GetNewestConfig() {
    const std::int32_t now = TimeKit::GetServerTime();
    while (!configQueue.empty()) {
      const Item& head = configQueue.front();
      if (now < head->endTime || head->endTime == -1) return head;
      configQueue.pop_front();
    }
    return nullptr;
  }
  // Also finds seasons that have ended; null when the id is unknown.
  Item TryGetConfig(std::int32_t seasonId) const {
    const auto found = allConfigs.find(seasonId);
    return found == allConfigs.end() ? nullptr : found->second;
  }
  // True when a later season runs now.
  bool IsOverdue(std::int32_t seasonId) {
    const Item active = GetActivateConfig();
    return active && seasonId < active->sid;
  }

 private:
  void Add(const Item& config) {
    configQueue.push_back(config);
    allConfigs[config->sid] = config;
  }

  std::deque<Item> configQueue;
  std::map<std::int32_t, Item> allConfigs;
};

}  // namespace racer::core
