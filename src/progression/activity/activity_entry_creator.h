#pragma once

#include "progression/activity/activity_center_item.h"
#include "ui/home/home_layout.h"

namespace racer::progression {

// The entries of all activities in one place: the events page, or a side of the lobby. It follows
// as activities come, change and go.
class ActivityEntryCreator : public engine::Component, public ui::HomeLayoutBase {
 public:
  // The action runs when the player has gone into an activity.
  void SetUp(std::function<void()> inOnClose);
  void Setup() override { SetUp({}); }  // in the lobby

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
