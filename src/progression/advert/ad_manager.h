#pragma once

#include <map>
#include <memory>
#include <string>

#include "core/platform/reward_ad.h"
#include "core/services/manager.h"
#include "net/config/boot_bundles.h"

namespace racer::net {
struct EventConfigUpdated;
}

namespace racer::progression {

// An ad was watched to its end: rewards of these items count several times.
struct AdRewardMultiplierEvent {
  engine::OrderedMap<std::int32_t, std::int32_t> ItemMultiplierRwd;  // by item id
};

// The ads that players may watch after a race to multiply what it brought. Reached with
// Context::Services<AdManager>().
class AdManager : public core::Manager {
 public:
  void Init() override;
  void Dispose() override;

  const net::TableMap<net::CompetitionType, net::AdGameConfig>& GetAdGame() const;
  // Null when there is no such placement.
  std::shared_ptr<core::AppRewardAd> GetAd(int viewId) const;
  // Loads its video, so that it is there at the end of the race.
  void PrepareAd(int viewId);
  // The reward of a watched video, for the race of that room.
  void AdRwdMultiplierReq(const std::string& battleId);

 private:
  void OnConfigUpdated(const net::EventConfigUpdated& event);
  void InitAd();

  std::map<int, std::shared_ptr<core::AppRewardAd>> AppRewardAdDict;  // by view id
};

}  // namespace racer::progression
