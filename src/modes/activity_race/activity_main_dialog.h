#pragma once

#include <optional>

#include "core/dialog/dialog.h"
#include "modes/activity_race/activity_race_manager.h"
#include "modes/activity_race/activity_race_screens.h"
#include "modes/shared/player_rank_item.h"
#include "progression/activity/activity_rank_list_panel.h"
#include "progression/activity/activity_reward_panel.h"

namespace racer::core {
struct EventHomeLoadEnd;
}

namespace racer::modes {

// The main screen of an activity: medals with their rewards, the ranking, the time left, and the
// button that leads to the race. Every race of the activity returns here.
class ActivityMainDialog : public core::Dialog<ActivityRaceCtx> {
 public:
  // What differs between time trials and relays.
  struct Mode {
    std::string_view rankEvent;  // requests a page of the ranking
    std::string_view page;       // the name for PageOpenReport
    const char* countDownKey;
    net::GuidePipelineType introduction;
  };
  explicit ActivityMainDialog(const Mode& mode) : mode(mode) {}

  void Show() override;
  virtual void OnConfirm() = 0;   // opens the selection of an athlete
  virtual void CLickIntro() = 0;  // explains the mode
  void ClickClose();
  bool HandleBackEvent() override;

  void OnCreated() override;
  void OnDestroyed() override;

 protected:
  void ShowAppearance() override {}
  virtual ActivityRaceManager& GetManager() const = 0;
  // Returns the time or the points that a medal requires, as text.
  virtual std::string GetValueText(std::int32_t reqValue) const = 0;
  virtual void SetView();
  // Closes this screen and returns the context for the next screen.
  ActivityRaceCtx CloseForNext();

  std::shared_ptr<const ActivityRaceData> Data;
  engine::Ref<progression::ActivityRewardPanel> rewardPanel;
  engine::Ref<progression::ActivityRankListPanel> rankList;
  // The period and the player's score when the ranking was loaded; nullopt if it is not shown.
  std::optional<std::pair<std::int64_t, std::int32_t>> ranking;

 private:
  void Refresh();
  void StartCountDown();
  void LeaveCountDown();
  void OnCountDown(std::int32_t seconds);
  void OnActivityUpdate(const progression::EventActivityUpdate& update);
  void OnActivityRank(const progression::EventActivityRank& event);

  const Mode mode;
  engine::Ref<PlayerRankItem> selfRank;
  engine::Ref<engine::Text> timeDown;
  engine::Ref<engine::SceneObject> btnObj;
  pb::RankUserInfo selfInfo;

  BOOST_DESCRIBE_CLASS(ActivityMainDialog, (Dialog<ActivityRaceCtx>),
                       (OnConfirm, CLickIntro, ClickClose), (rewardPanel, rankList),
                       (selfRank, timeDown, btnObj))
};

}  // namespace racer::modes
