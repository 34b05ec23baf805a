/*
 * Checks when an activity shows a red dot, and how its entries appear and count down. The fixture
 * plays the part of the server: it writes an activity into a registered sub manager and publishes
 * an update, after which the dot is evaluated anew. Lookups of entries read the sub manager's data
 * directly and need no event. Times are relative to the server time at the start of each test.
 */
#include "core/events/event_bus.h"
#include "core/kits/time_kit.h"
#include "engine/data/templates.h"
#include "engine/scene/copy.h"
#include "engine/text/text.h"
#include "progression/activity/activity_center_item.h"
#include "progression/activity/activity_entry_creator.h"
#include "support/player_test.h"
#include "ui/toolkit/red_dot_manager.h"

namespace racer::progression {
namespace {

using core::Context;

constexpr int Race = 900;

class ActivitiesTest : public test::PlayerTest {
 protected:
  struct Owner : IActivitySubManager, engine::Tracked {};

  ActivitiesTest() { activities.RegisterSubManager(owner); }

  void PushActivity(std::int64_t start, bool isLocked = false, int showState = 1) {
    ActivityTotalData race;
    race.ActivityBasicData.ActivityId = Race;
    // Registration runs from start to start + 900, while the activity lasts until start + 1000.
    // With start at now - 950, registration ended 50 seconds ago but the activity is still
    // running.
    race.ActivityBasicData.ActivityTime = {start, start + 1000, start, start + 900};
    race.ActivityBasicData.LockState = isLocked;
    ActivityEntryData entry;
    entry.EntryAsset = "CenterItemTimingRace";
    entry.DisplayType = ActivityDisplayType::ActivityPage;
    entry.ShowState = showState;
    race.ActivityEntryData = {entry};
    owner.DataDict[Race] = race;
    core::Bus().Publish(EventActivityUpdate{Race});
  }
  static bool HasDot() {
    return Context::Services<ui::RedDotManager>().GetDotNum(ActivityDataUtil::GetRedDotKey(Race)) >
           0;
  }

  ActivityManager& activities = Context::Services<ActivityManager>();
  Owner owner;
  const std::int64_t now = core::TimeKit::GetServerTime();
};

TEST_F(ActivitiesTest, OpeningActivityClearsRedDotUntilNextPeriod) {
  PushActivity(now - 10, true);
  EXPECT_FALSE(HasDot()) << "locked for the player";
  PushActivity(now + 500);
  EXPECT_FALSE(HasDot()) << "not started";
  PushActivity(now - 950);
  EXPECT_FALSE(HasDot()) << "registration has ended";
  PushActivity(now - 10);
  EXPECT_TRUE(HasDot());
  activities.DisableRedDot(Race);
  EXPECT_FALSE(HasDot());
  PushActivity(now - 10);
  EXPECT_FALSE(HasDot());
  // A different start time counts as a new period, so the earlier DisableRedDot no longer applies.
  // The same time pushed again above kept the dot off.
  PushActivity(now - 5);
  EXPECT_TRUE(HasDot());
  PushActivity(now - 5, false, 0);
  EXPECT_FALSE(HasDot()) << "no longer on the events page";
  PushActivity(now - 5);
  owner.DataDict[Race].ActivityEntryData.front().EntryAsset = "CenterItemOfNextVersion";
  core::Bus().Publish(EventActivityUpdate{Race});
  EXPECT_FALSE(HasDot()) << "unknown to this version of the game";
  PushActivity(now - 5);
  owner.DataDict.clear();
  // The event names another activity, yet the dot of the vanished one must go too.
  core::Bus().Publish(EventActivityUpdate{Race + 1});
  EXPECT_FALSE(HasDot()) << "replaced by the next activity";
}

// The server need not resend the activity for that.
TEST_F(ActivitiesTest, RedDotFollowsTimesOfActivity) {
  PushActivity(now + 500);
  std::string seen;
  // The steps add up. After 501 seconds the activity has started at 500, and after 1401
  // registration has closed at 1400, though the activity would last until 1500. No event is
  // published in between.
  for (const int seconds : {0, 501, 900}) {
    engine::Time::AdvanceManualClock(seconds);
    Run(1);
    seen += HasDot() ? '+' : '-';
  }
  EXPECT_EQ(seen, "-+-");
}

TEST_F(ActivitiesTest, TapBeforeActivityStartsKeepsRedDot) {
  auto& entry = engine::SceneObject::Create("entry").AddComponent<ActivityCenterItem>();
  for (const std::int64_t start : {now + 500, now - 10}) {
    PushActivity(start);
    // Registration is already open in both rounds, so the dot shows even before the start. Only a
    // tap after the start clears it, which is why the future start has to come first.
    owner.DataDict[Race].ActivityBasicData.ActivityTime.RegisterStart = now - 20;
    core::Bus().Publish(EventActivityUpdate{Race});
    entry.SetData(*activities.GetActivityEntryDataOfId(Race, ActivityDisplayType::ActivityPage),
                  {});
    EXPECT_TRUE(HasDot());
    entry.OnClick();
    EXPECT_EQ(HasDot(), start > now);
  }
}

// The lobby and the events page show the same activity.
TEST_F(ActivitiesTest, AllEntriesCountDownToNewEnd) {
  std::vector<ActivityCenterItem*> entries;
  for (int i = 0; i < 2; ++i) {
    entries.push_back(&engine::Instantiate(
        *engine::FindTemplate<ActivityCenterItem>("ActivityCenter/HomeItemTimingRace")));
  }
  // The second round gives the same entries a later end, so a countdown still running from the
  // first data would show about 510 seconds too few.
  for (const std::int64_t start : {now - 10, now + 500}) {
    PushActivity(start);
    for (auto* const entry : entries) {
      entry->SetData(*activities.GetActivityEntryDataOfId(Race, ActivityDisplayType::ActivityPage),
                     {});
    }
    Run(1);
    const auto left = static_cast<std::int32_t>(start + 900 - core::TimeKit::GetServerTime());
    for (const auto* const entry : entries) {
      EXPECT_EQ(entry->GetComponentInChildren<engine::Text>()->GetText(),
                core::TimeKit::TimeLeftFormat(left));
    }
  }
}

TEST_F(ActivitiesTest, EntriesAppearWhereServerPlacesThem) {
  PushActivity(now - 10);
  EXPECT_TRUE(activities.IsActivityEntryExist(ActivityDisplayType::ActivityPage, Race));
  EXPECT_FALSE(activities.IsActivityEntryExist(ActivityDisplayType::MainPageLeft, Race));
  EXPECT_EQ(activities.GetActivityEntryData(ActivityDisplayType::ActivityPage).size(), 1u);
  // No event follows, which shows that the lookup does not rely on a stored copy.
  owner.DataDict.clear();
  EXPECT_FALSE(activities.IsActivityEntryExist(ActivityDisplayType::ActivityPage, Race));
}

TEST_F(ActivitiesTest, PlaceShowsEachActivityOnce) {
  PushActivity(now - 10);
  std::vector<ActivityEntryData>& entries = owner.DataDict[Race].ActivityEntryData;
  entries.front().DisplayType = ActivityDisplayType::MainPageLeft;
  // The same activity is listed twice for one place, and Setup runs twice as well. Neither may
  // produce a second item.
  entries.push_back(entries.front());
  auto& place =
      engine::Instantiate(*engine::FindTemplate<ActivityEntryCreator>("events/home_side"));
  for (int visit = 0; visit < 2; ++visit) place.Setup();
  EXPECT_EQ(place.GetComponentsInChildren<ActivityCenterItem>().size(), 1u);
}

}  // namespace
}  // namespace racer::progression
