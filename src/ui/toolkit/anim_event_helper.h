#pragma once

#include <map>
#include <string>

#include "engine/base/delegate.h"
#include "engine/scene/scene_object.h"

namespace racer::ui {

// Stands beside an animator and calls a screen when a clip passes a named moment, such as "Open".
// Moments that nobody listens to pass silently.
class AnimEventHelper : public engine::Component {
 public:
  // Replaces the name's earlier action.
  void RegisterEvent(const std::string& key, engine::Delegate<void()> action);
  void UnregisterEvent(const std::string& key) { actionDict.erase(key); }
  void InvokeEvent(const std::string& key);

  void OnCreated() override;

 private:
  std::map<std::string, engine::Delegate<void()>> actionDict;

  BOOST_DESCRIBE_CLASS(AnimEventHelper, (Component), (), (), ())
};

}  // namespace racer::ui
