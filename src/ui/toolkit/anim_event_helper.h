#pragma once

#include <map>
#include <string>

#include "engine/base/delegate.h"
#include "engine/scene/scene_object.h"

namespace racer::ui {

// Calls a screen when the animator beside it passes a named event of a clip, such as "Open". Events
// without an action are ignored.
class AnimEventHelper : public engine::Component {
 public:
  // Replaces an earlier action for the event.
  void RegisterEvent(const std::string& key, engine::Delegate<void()> action);
  void UnregisterEvent(const std::string& key) { actionDict.erase(key); }
  void InvokeEvent(const std::string& key);

  void OnCreated() override;

 private:
  std::map<std::string, engine::Delegate<void()>> actionDict;

  BOOST_DESCRIBE_CLASS(AnimEventHelper, (Component), (), (), ())
};

}  // namespace racer::ui
