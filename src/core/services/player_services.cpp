/*
 * Collects the factories that features register during static initialization and builds a player's
 * services from them. Startup first registers all factories in a new container and only then
 * creates the services, so an Init can ask for a service that comes later in the order.
 */
#include "core/services/player_services.h"

#include <array>
#include <map>

namespace racer::core {
namespace {

// The services that are created first, in this order. The order matters, because services receive
// events in order of creation.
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

// A local static is constructed at its first use, so Add works in whatever order the static
// initializers of the features run.
std::map<std::string_view, PlayerServices::Factory>& Factories() {
  static std::map<std::string_view, PlayerServices::Factory> factories;
  return factories;
}

}  // namespace

// The map keeps only a view of the name, so its characters must outlive the map, as the macro's
// literals do. For a duplicate name, the first factory stays and the result is false.
bool PlayerServices::Add(std::string_view name, Factory factory) {
  return Factories().emplace(name, factory).second;
}

void PlayerServices::Startup() {
  // The context must be current before CreateAll, because services reach each other through it in
  // their Init.
  Context::SetPlayerContext(std::make_shared<PlayerContext>());
  ServiceContainer& services = Context::GetPlayerCtx()->GetContainer();
  const auto& factories = Factories();
  for (const std::string_view name : order) {
    if (factories.contains(name)) services.RegisterSingleton(std::string(name), factories.at(name));
  }
  // The remaining services follow in alphabetical order. The check is needed because
  // RegisterSingleton throws if the key exists.
  for (const auto& [name, factory] : factories) {
    if (!services.Contains(std::string(name)))
      services.RegisterSingleton(std::string(name), factory);
  }
  services.CreateAll();
}

}  // namespace racer::core
