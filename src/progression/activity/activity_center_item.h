#pragma once

#include <functional>

#include "core/events/auto_refresh.h"
#include "engine/text/icon.h"
#include "engine/text/text.h"
#include "progression/activity/activity_manager.h"

namespace racer::progression {

// The entry to an activity. Shows its name and the time left, and either the player's best result
// or the unlock condition. Its templates are in ActivityCenter/. The server selects one by name.
class ActivityCenterItem : public engine::Component {
 public:
  // `onClick` runs when the player has entered the activity.
  void SetData(ActivityEntryDataVariants newData, std::function<void()> onClick);
  const ActivityEntryDataVariants& GetData() const { return Data; }
  virtual void OnClick();

  void OnCreated() override {
    refresh.Follow<>(*this, [this] { SetData(Data, onClickAction); });
  }
  void OnDestroyed() override { LeaveCountDown(); }

 protected:
  virtual void SetView();

 private:
  void SetRecordView();
  void StartCountDown();
  void LeaveCountDown();
  void CountDown(std::int32_t seconds);

  engine::Ref<engine::Text> titleText, timeDown, lockMsg;
  engine::Ref<engine::SceneObject> unlockView, lockView, redDot;  // all may be missing
  engine::Ref<engine::Icon> recordImg;
  engine::Ref<engine::Text> score;
  ActivityEntryDataVariants Data;
  std::function<void()> onClickAction;
  std::string countDownKey;
  core::AutoRefresh refresh;

  BOOST_DESCRIBE_CLASS(ActivityCenterItem, (Component), (OnClick), (),
                       (titleText, timeDown, lockMsg, unlockView, lockView, redDot, recordImg,
                        score))
};

}  // namespace racer::progression
