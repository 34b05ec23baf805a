#pragma once

#include <algorithm>
#include <cstdint>
#include <deque>
#include <map>
#include <memory>
#include <vector>

#include "core/kits/time_kit.h"
#include "engine/base/find_value.h"
#include "engine/data/type_description.h"

namespace racer::core {

enum class SeasonStatus { Open = 0, Close = 1 };

// The period of an event or a pass, in Unix seconds of the server's time. An endTime of -1 means
// that it never ends.
struct SeasonConfig {
  virtual ~SeasonConfig() = default;

  std::int32_t sid = 0, startTime = 0, endTime = 0;

  // Returns the seconds until the end, which are 1 during the last second. Do not call it for a
  // season without an end.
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

// The seasons of one feature, by start time. Ended seasons leave the queue but can still be looked
// up.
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
    std::ranges::stable_sort(
        configQueue, [](const Item& a, const Item& b) { return a->startTime < b->startTime; });
  }
  void DequeueConfig() {
    if (!configQueue.empty()) configQueue.pop_front();
  }

  // Returns the current season, or null.
  Item GetActivateConfig() {
    const Item newest = GetNewestConfig();
    return newest && TimeKit::GetServerTime() >= newest->startTime ? newest : nullptr;
  }
  // Returns the current season, otherwise the next one, or null.
  Item GetNewestConfig() {
    const std::int32_t now = TimeKit::GetServerTime();
    while (!configQueue.empty()) {
      const Item& head = configQueue.front();
      if (now < head->endTime || head->endTime == -1) return head;
      configQueue.pop_front();
    }
    return nullptr;
  }
  // Also finds ended seasons. Returns null if the id is unknown.
  Item TryGetConfig(std::int32_t seasonId) const { return engine::GetValue(allConfigs, seasonId); }
  // Whether a season with a higher id is running now.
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
