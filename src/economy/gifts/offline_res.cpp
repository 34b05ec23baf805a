/*
 * Holds the server's two facts about the gift boxes, the level and the last claim time, and
 * derives the rest from them, the table and the server clock. A claim changes nothing here until
 * the next sync arrives.
 */
#include "economy/gifts/offline_res.h"

#include "core/events/event_bus.h"
#include "core/kits/time_kit.h"
#include "core/services/player_services.h"
#include "net/config/boot_config_manager.h"
#include "net/push/ws_client_events.h"

namespace racer::economy {

RACER_PLAYER_SERVICE(OfflineRes);

void OfflineResMsgHandler::AddListener() {
  routes.On(net::WsClientEvents::IdleSync, engine::Bind<&OfflineRes::OnOfflineResSync>(&Mgr));
}

const net::OfflineResLvCfg* OfflineRes::GetOfflineResCfg(std::int32_t lv) {
  const auto& rows = net::BootConfigManager::Pvp->IdleRewardCfg;
  if (rows.empty()) return nullptr;
  // Level n is row n - 1. With 5 rows, level 9 gives the last row and level -1 the first.
  return &rows[std::clamp(lv, 1, static_cast<std::int32_t>(rows.size())) - 1];
}

bool OfflineRes::HasGifts() const {
  const net::OfflineResLvCfg* cfg = GetOfflineResCfg();
  return cfg && cfg->PerBoxTime > 0 && cfg->BoxLimit > 0;
}

std::int32_t OfflineRes::GetPassedTime() const {
  return static_cast<std::int32_t>(core::TimeKit::GetServerTime() - LastClaimTime);
}

std::int32_t OfflineRes::GetOwnedBoxCnt() const {
  // Also keeps a PerBoxTime of 0 out of the division below.
  if (!HasGifts()) return 0;
  const net::OfflineResLvCfg* cfg = GetOfflineResCfg();
  return std::clamp(GetPassedTime() / cfg->PerBoxTime, 0, cfg->BoxLimit);
}

std::int32_t OfflineRes::GetLeftTimeForNextBox() const {
  const net::OfflineResLvCfg* cfg = GetOfflineResCfg();
  if (!HasGifts() || GetOwnedBoxCnt() >= cfg->BoxLimit) return -1;
  const std::int32_t passed = GetPassedTime();
  // With 3600 seconds per box and 7500 passed, 300 belong to the third box, so 3300 are left.
  return cfg->PerBoxTime - (passed < 0 ? passed : passed % cfg->PerBoxTime);
}

void OfflineRes::ClaimResReq() {
  orders.Give(net::WsClientEvents::IdleClaim,
              [this, before = LastClaimTime] { return LastClaimTime != before; });
}

void OfflineRes::OnOfflineResSync(const pb::IdleSync& message) {
  Level = message.idlelevel();
  LastClaimTime = message.claimtime();
  // Published last, because subscribers read both fields.
  core::Bus().Publish(EventOfflineResUpdate{});
}

}  // namespace racer::economy
