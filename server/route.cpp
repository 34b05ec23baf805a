/*
 * Holds the tables that Route and LoginStep objects fill from their constructors; a second route
 * for an event replaces the first, while login steps of equal order run as they were added.
 */
#include "server/route.h"

#include <map>

#include "engine/base/failure.h"
#include "engine/base/find_value.h"

namespace racer::server {

namespace {

// Being local to a function, the map exists before its first use, whichever file's global routes
// are initialized first.
std::map<std::string, Route::Action, std::less<>>& Routes() {
  static std::map<std::string, Route::Action, std::less<>> routes;
  return routes;
}

std::multimap<int, void (*)(Player&)>& LoginSteps() {
  static std::multimap<int, void (*)(Player&)> steps;
  return steps;
}

}  // namespace

void Route::Add(EventName event, Action action) {
  Routes()[std::string(event)] = std::move(action);
}

const Route::Action* Route::Find(const std::string& event) {
  return engine::FindValue(Routes(), event);
}

LoginStep::LoginStep(int order, void (*action)(Player&)) { LoginSteps().emplace(order, action); }

void LoginStep::RunAll(Player& player) {
  // If a feature fails, the player still gets in.
  for (const auto& [order, action] : LoginSteps()) {
    engine::Guard("the local server's login", [&] { action(player); });
  }
}

}  // namespace racer::server
