#pragma once

#include <map>
#include <memory>
#include <string>

#include "core/platform/reward_ad.h"
#include "core/services/manager.h"
#include "net/config/boot_bundles.h"
#include "net/push/reliable_requests.h"

namespace racer::net {
struct EventConfigUpdated;
}

namespace racer::progression {

// Published when an ad has been watched to the end, which multiplies the rewards of these items.
struct AdRewardMultiplierEvent {
  engine::OrderedMap<std::int32_t, std::int32_t> ItemMultiplierRwd;  // by item id
};

// The ads that players can watch after a race to multiply its rewards. Available as
// Context::Services<AdManager>().
class AdManager : public core::Manager {
 public:
  void Init() override;
  void Dispose() override;

  const net::TableMap<net::CompetitionType, net::AdGameConfig>& GetAdGame() const;
  // Returns null if there is no such placement.
  std::shared_ptr<core::AppRewardAd> GetAd(int viewId) const;
  // Preloads the placement's video, so that it is ready at the end of the race.
  void PrepareAd(int viewId);
  // Requests the reward for a watched video. A request that was lost with the connection is sent
  // again. `battleId` is the race's room.
  void AdRwdMultiplierReq(const std::string& battleId);

 private:
  void OnConfigUpdated(const net::EventConfigUpdated& event);
  void InitAd();

  std::map<int, std::shared_ptr<core::AppRewardAd>> AppRewardAdDict;  // by view id
  net::ReliableRequests rewards;
};

}  // namespace racer::progression
