#pragma once

#include "progression/activity/activity_center_item.h"
#include "ui/home/home_layout.h"

namespace racer::progression {

// Shows the entries of all activities in one place: the events page or a side of the lobby. Updates
// when activities are added, changed or removed.
class ActivityEntryCreator : public engine::Component, public ui::HomeLayoutBase {
 public:
  // `inOnClose` runs when the player has entered an activity.
  void SetUp(std::function<void()> inOnClose);
  void Setup() override { SetUp({}); }  // called by the lobby, which stays open

  void OnCreated() override;

 private:
  void CreateItemList();
  void CreateItem(const ActivityEntryDataVariants& data);
  void ClearClosedEntry();
  void OnActivityUpdate(const EventActivityUpdate& update);

  engine::Ref<engine::SceneObject> itemContent;
  ActivityDisplayType activityDisplayType = ActivityDisplayType::ActivityPage;
  engine::OrderedMap<std::int32_t, engine::Ref<ActivityCenterItem>> ActivityEntries;  // by id
  std::function<void()> onClose;

  BOOST_DESCRIBE_CLASS(ActivityEntryCreator, (Component), (), (),
                       (itemContent, activityDisplayType))
};

}  // namespace racer::progression
