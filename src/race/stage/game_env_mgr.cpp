/*
 * Keeps the environment periods that the server pushes and finds the one for the current server
 * time. The handler routes the sync message to RaceEnvironmentSync, which replaces the whole list,
 * and GetCurEnv searches that list when asked. The helpers at the end build icon names and
 * translated labels from numbers.
 */
#include "race/stage/game_env_mgr.h"

#include "core/kits/time_kit.h"
#include "core/services/player_services.h"
#include "engine/base/find_value.h"
#include "engine/data/localisation.h"
#include "net/push/push_msg_controller.h"
#include "net/push/ws_client_events.h"

namespace racer::race {

RACER_PLAYER_SERVICE(GameEnvMgr);

void GameEnvMgrHandler::AddListener() {
  routes.On(net::WsClientEvents::EnvironmentSync,
            engine::Bind<&GameEnvMgr::RaceEnvironmentSync>(&Mgr));
}

void GameEnvMgr::RaceEnvironmentSync(const pb::EnvironmentSync& message) {
  Environments.clear();
  for (const pb::EnvironmentEffect& effect : message.effectlist()) {
    GameEnvData& window = Environments.emplace_back();
    window.Start = effect.starttime();
    window.End = effect.endtime();
    for (const pb::EnvironmentInfo& info : effect.envinfo()) {
      // If a theme occurs twice in one period, the later entry wins.
      window.EnvInfo[info.scenestype()] = info;
    }
  }
}

std::optional<pb::EnvironmentInfo> GameEnvMgr::GetCurEnv(std::int32_t scenesType) const {
  const std::int64_t now = core::TimeKit::GetServerTime();
  // The first matching period in the server's order is used. One from 100 to 200 covers 199 but
  // not 200.
  const auto window = std::ranges::find_if(
      Environments, [&](const auto& w) { return w.Start <= now && (now < w.End || w.End == -1); });
  if (window == Environments.end()) return {};
  // Only that period is consulted, so a theme it lacks gives an empty result even if a later
  // period has it.
  const auto* const info = engine::FindValue(window->EnvInfo, scenesType);
  return info ? std::optional(*info) : std::nullopt;
}

std::string GameEnvUtils::GetIcon(std::int32_t weather) {
  return fmt::format("icon_weather_{}", weather);
}
std::string GameEnvUtils::GetWindDesc(std::int32_t wind) {
  return engine::Localise(fmt::format("label_info_wind_{}", wind));
}
std::string GameEnvUtils::GetDesc(std::int32_t hardness) {
  return engine::Localise(fmt::format("label_hardness_{}", hardness));
}

}  // namespace racer::race
