/*
 * Sets up the reward ads once the resource configuration arrives, and hands them out by view ID.
 * Until then, or on devices without ads, the dictionary is empty, so GetAd returns null and
 * PrepareAd does nothing. Reward requests go through a separate queue and don't depend on the
 * dictionary.
 */
#include "progression/advert/ad_manager.h"

#include "core/events/event_bus.h"
#include "core/services/player_services.h"
#include "engine/base/find_value.h"
#include "net/config/boot_config_manager.h"
#include "net/config/config_manager.h"
#include "net/config/config_type.h"
#include "net/push/ws_client_events.h"

namespace racer::progression {

RACER_PLAYER_SERVICE(AdManager);

using engine::Bind;

void AdManager::Init() {
  core::Bus().Subscribe<net::EventConfigUpdated>(Bind<&AdManager::OnConfigUpdated>(this));
}

void AdManager::Dispose() {
  core::Bus().Unsubscribe<net::EventConfigUpdated>(Bind<&AdManager::OnConfigUpdated>(this));
  AppRewardAdDict.clear();
  if (const auto bridge = core::AndroidAdBridge::Instance()) bridge->Dispose();
}

void AdManager::OnConfigUpdated(const net::EventConfigUpdated& event) {
  // The placements come from this configuration, so updates of others are ignored.
  if (event.ModelName == net::ConfigType::ResourceCfg) InitAd();
}

void AdManager::InitAd() {
  const auto bridge = core::AndroidAdBridge::Instance();
  if (!bridge || !bridge->HasAds()) return;
  for (const auto& [type, ad] : GetAdGame()) {
    // Competition types with the same view ID share one ad. Since only empty slots are filled, a
    // repeated configuration update keeps existing ads and what they have loaded.
    auto& placement = AppRewardAdDict[ad.ViewId];
    if (!placement) placement = core::AppRewardAd::Setup(ad.ViewId);
  }
}

const net::TableMap<net::CompetitionType, net::AdGameConfig>& AdManager::GetAdGame() const {
  return net::BootConfigManager::Resource->BattleAdvertise;
}

std::shared_ptr<core::AppRewardAd> AdManager::GetAd(int viewId) const {
  return engine::GetValue(AppRewardAdDict, viewId);
}

void AdManager::PrepareAd(int viewId) {
  const auto ad = GetAd(viewId);
  // An unknown placement is ignored, and a video that is already loaded isn't requested again.
  if (ad && !ad->IsLoadedWhenShow()) ad->LoadAd();
}

void AdManager::AdRwdMultiplierReq(const std::string& battleId) {
  pb::AdRewardMultiplierReq request;
  request.set_battleid(battleId);
  rewards.Send(net::WsClientEvents::AdRwdMultiplierReq, request, {});
}

}  // namespace racer::progression
