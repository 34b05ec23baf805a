#include "core/services/player_services.h"

#include <array>
#include <map>

namespace racer::core {
namespace {

// Tables first, then what others ask while they are made.
constexpr std::array<std::string_view, 35> order = {
    "ConfigManager",     "BootConfigManager", "OtherAnalyzer",
    "AdManager",         "RedDotManager",     "UserMgr",
    "UserStateMgr",      "CurrencyManager",   "SourceManager",
    "ActivityManager",   "AdvertiseMgr",      "GuideManager",
    "Athlete",           "AthleteDressUp",    "GameMaps",
    "TaskManager",       "GoodsManager",      "ShopManager",
    "MailManager",       "SocialController",  "Friend",
    "MainGame",          "PvPManager",        "ArenaManager",
    "TimingRaceManager", "RelayRaceManager",  "BeatRunManager",
    "HubManager",        "OfflineRes",        "AthleteCapture",
    "BoutiqueMgr",       "CareerRoadMgr",     "BattlePassManager",
    "AthleteCareerMgr",  "GameEnvMgr"};

std::map<std::string_view, PlayerServices::Factory>& Factories() {
  static std::map<std::string_view, PlayerServices::Factory> factories;
  return factories;
}

}  // namespace

bool PlayerServices::Add(std::string_view name, Factory factory) {
  if (std::find(order.begin(), order.end(), name) == order.end()) {
    throw std::logic_error(
        fmt::format("{} has no place in the order of the player's services", name));
  }
  return Factories().emplace(name, factory).second;
}

void PlayerServices::Startup() {
  Context::SetPlayerContext(std::make_shared<PlayerContext>());
  for (const std::string_view name : order) {
    const auto factory = Factories().find(name);
    if (factory != Factories().end()) factory->second(Context::GetPlayerCtx()->GetContainer());
  }
}

std::span<const std::string_view> PlayerServices::GetOrder() { return order; }
bool PlayerServices::IsPresent(std::string_view name) { return Factories().contains(name); }

}  // namespace racer::core
