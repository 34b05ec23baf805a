#pragma once

#include <functional>

#include "engine/scene/scene_object.h"

namespace racer::engine {
class Text;
}

namespace racer::modes {

struct ArenaData;
struct EventArenaUpdate;
class ArenaStageItem;

// The arena's entry in the list of activities. Template: arena/activity_item.
class ActivityArenaItem : public engine::Component {
 public:
  // `onClose` closes the surrounding list when the player opens the arena.
  void Setup(const ArenaData& activityData, std::function<void()> onClose);
  void OnClick();
  void OnCreated() override;
  void OnDestroyed() override;

 private:
  void OnArenaUpdate(const EventArenaUpdate&);
  void SetView(const ArenaData& data);
  void StartCountDown(const ArenaData& data);
  void CountDown(std::int32_t seconds);

  engine::Ref<engine::Text> timeDown, lockText;
  engine::Ref<ArenaStageItem> arenaStageItem;
  engine::Ref<engine::SceneObject> lockView, timeView, redDot;
  std::string countDownKey;
  std::function<void()> onClose;

  BOOST_DESCRIBE_CLASS(ActivityArenaItem, (Component), (OnClick), (),
                       (timeDown, lockText, arenaStageItem, lockView, timeView, redDot))
};

}  // namespace racer::modes
