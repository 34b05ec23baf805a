/*
 * Declares the arena dialog that hosts two ranking panels, the player's own row, the tickets and a
 * countdown. The panels report the page that arrived last in the form that RefreshMyInfo takes,
 * while bus events tell the dialog about changed arena data and settlements. The fields below the
 * scene references hold what the dialog remembers between these calls.
 */
#pragma once

#include "core/dialog/dialog.h"
#include "modes/arena/arena_screens.h"

namespace racer::core {
struct EventHomeLoadEnd;
struct EventStateReceived;
}  // namespace racer::core
namespace racer::engine {
class Text;
}
namespace racer::ui {
class TabButtonHub;
}

namespace racer::modes {

class ArenaRankPanel;
class ArenaRankPlayerItem;
class ArenaSeasonRankPanel;
class ArenaTicketDisplayItem;
class ArenaWorldRankPanel;

// The main screen of the arena, which leads to all other arena screens. Every arena race returns
// here.
class ArenaRankDialog : public core::Dialog<> {
 public:
  // The numbers are written out, and SelectTab takes a plain int rather than this type.
  enum class InfoTab { ArenaSeason = 0, ArenaWorld = 1 };

  void Show() override;
  void SelectTab(int tab);
  void OnGotoSelectEnemyClick();
  void OnGotoFormationClick();
  void CLickIntro();
  void ClickFightReport();
  void OnStageRewardClick();
  void OnBack();
  bool HandleBackEvent() override;

  void OnCreated() override;
  void OnDestroyed() override;

 protected:
  void OnShowComplete() override;

 private:
  static constexpr const char* CountDownKey = "Arena_Rank_countdown_main";

  void Setup();
  void SetView();
  void ClaimReward();
  void StartCountDown();
  void OnCountDown(std::int32_t left);
  void SetStreakWinCnt();
  // Matches the callback type of ArenaRankPanel, which passes null until a page has arrived, so
  // null is a normal argument.
  void RefreshMyInfo(const pb::PvpRankResp* page);
  void OnArenaUpdate(const EventArenaUpdate&);
  void OnStateReceived(const core::EventStateReceived&);
  // The event is only a trigger. Its content isn't passed on, so ShowChanges must get what it
  // shows from elsewhere.
  void OnSettlement(const EventArenaSettlement&) { ShowChanges(); }
  void ShowChanges();

  engine::Ref<ArenaSeasonRankPanel> arenaSeasonRankPanel;
  engine::Ref<ArenaWorldRankPanel> arenaWorldRankPanel;
  engine::Ref<ArenaRankPlayerItem> selfContent;
  engine::Ref<ArenaTicketDisplayItem> arenaTicketDisplayItem;
  engine::Ref<ui::TabButtonHub> tabButtonHub;
  engine::Ref<engine::SceneObject> timeDown, startBtn, winStreakTips, redDot;
  engine::Ref<engine::Text> timeDownText, tipsText;
  InfoTab nowTab = InfoTab::ArenaSeason;
  std::int32_t claimedSeason = -1;
  // std::pair sets both numbers to 0 until the first assignment.
  std::pair<std::int32_t, std::int32_t> ranking;  // season and score when the rankings were loaded
  bool hasAppeared = false;

  // The lists hold bases, then public, protected and private members. Rename a listed member here
  // too, or the macro no longer compiles.
  BOOST_DESCRIBE_CLASS(ArenaRankDialog, (Dialog<>),
                       (SelectTab, OnGotoSelectEnemyClick, OnGotoFormationClick, CLickIntro,
                        ClickFightReport, OnStageRewardClick, OnBack),
                       (),
                       (arenaSeasonRankPanel, arenaWorldRankPanel, selfContent,
                        arenaTicketDisplayItem, tabButtonHub, timeDown, startBtn, winStreakTips,
                        redDot, timeDownText, tipsText))
};

}  // namespace racer::modes
