#include "social/base/social_controller.h"

#include <algorithm>
#include <array>
#include <map>

#include "core/services/player_services.h"

namespace racer::social {

RACER_PLAYER_SERVICE(SocialController);

namespace {

constexpr std::array<std::string_view, 7> order = {
    "Group",           "TeamInviteHandler", "ChatHandler", "ChatNotify", "ConversationHandler",
    "ChatIntegration", "TranslateHandler"};

std::map<std::string_view, SocialController::Factory>& Factories() {
  static std::map<std::string_view, SocialController::Factory> factories;
  return factories;
}

}  // namespace

bool SocialController::Add(std::string_view component, Factory factory) {
  if (std::find(order.begin(), order.end(), component) == order.end()) {
    throw std::logic_error(
        fmt::format("{} has no place in the order of the social components", component));
  }
  return Factories().emplace(component, factory).second;
}

void SocialController::Init() {
  instance = this;
  for (const std::string_view name : order) {
    const auto factory = Factories().find(name);
    if (factory != Factories().end()) components.emplace_back(name, factory->second());
  }
  for (const auto& [name, component] : components) component->Init();
}

void SocialController::Dispose() {
  if (instance == this) instance = nullptr;
  components.clear();
}

SocialComponent* SocialController::FindNamed(std::string_view name) {
  if (!instance) return nullptr;
  for (const auto& [key, component] : instance->components) {
    if (key == name) return component.get();
  }
  return nullptr;
}

}  // namespace racer::social
