#pragma once

#include "core/dialog/dialog.h"
#include "core/events/auto_refresh.h"
#include "economy/collect/collect_target.h"
#include "engine/data/localised_text.h"
#include "modes/pvp/pvp_league.h"
#include "modes/pvp/pvp_rank_panels.h"
#include "ui/home/home_layout.h"

namespace racer::core {
struct EventChangeLang;
}
namespace racer::economy {
class RewardDisplayPanel;
}
namespace racer::ui {
class AnimatedButton;
}

namespace racer::modes {

// The lobby's button for the star league, with the player's rank and the time left. Stars that the
// player wins fly here. Template: home/league_entry.
class PvpLeagueEntry : public engine::Component,
                       public economy::ICollectUIUpdater,
                       public ui::HomeLayoutBase {
 public:
  void Setup() override;
  void Refresh() override { Setup(); }
  void OnClick();
  engine::Vector3 GetPosition() const override;

  void OnCreated() override;
  void OnDestroyed() override;

 private:
  void SetRankText();
  void StartCountDown();
  void ShowTimeLeft(std::int32_t seconds);
  void OnLeagueUpdate(const EventLeagueUpdate&) { Setup(); }
  void OnRank(const EventLeagueRank&) { Setup(); }
  void OnChangeLang(const core::EventChangeLang&) { Setup(); }

  engine::Ref<engine::Text> rankText, timeText;
  engine::Ref<engine::SceneObject> time, prizeDot;

  BOOST_DESCRIBE_CLASS(PvpLeagueEntry, (Component), (OnClick), (),
                       (rankText, timeText, time, prizeDot))
};

// A player in the league's ranking, with their rewards. Template: ranks/league_row.
class PvpLeagueRankPanelListItem : public ui::RankOSAViewBase<pb::RankUserInfo> {
 public:
  void Setup(const pb::RankUserInfo& data) override;

 private:
  engine::Ref<RankPlace> place;
  engine::Ref<social::UserHeadFrame> userHead;
  engine::Ref<engine::Text> userName, score;
  engine::Ref<economy::RewardDisplayPanel> rewardContent;

  BOOST_DESCRIBE_CLASS(PvpLeagueRankPanelListItem, (ui::RankOSAViewBase<pb::RankUserInfo>), (), (),
                       (place, userHead, userName, score, rewardContent))
};

class PvpLeagueRankPanel : public PinnedRankPanel<pb::RankUserInfo> {
 public:
  void Setup(std::int32_t seasonId);

  void OnCreated() override;

 protected:
  void RequestPage(std::int32_t page) override;
  std::optional<pb::RankUserInfo> MakeSelfInfo() const override;

 private:
  void OnPage(const EventLeagueRank& event) { HandData(event.Resp); }

  std::int32_t sid = 0;  // as in SendRankReq
  // The running period and the player's stars when the ranking was loaded.
  std::pair<std::int32_t, std::int32_t> loadedAt;

  BOOST_DESCRIBE_CLASS(PvpLeagueRankPanel, (PinnedRankPanel<pb::RankUserInfo>), (), (), ())
};

// The star league: ranking, rewards, and a button to win more stars or claim the reward.
class PvpLeagueRankDialog : public core::Dialog<> {
 public:
  void Show() override;
  void BtnCLick();
  void CLickIntro();

  void OnCreated() override;
  void OnDestroyed() override;

 protected:
  void OnShowComplete() override;

 private:
  void SetView();
  void StartCountDown();
  void ShowTimeLeft(std::int32_t seconds);

  engine::Ref<PvpLeagueRankPanel> rankPanel;
  engine::Ref<engine::LocalisedText> hint;
  engine::Ref<engine::SceneObject> unJoinTips, timeDown;
  engine::Ref<engine::Text> timeDownText;
  engine::Ref<ui::AnimatedButton> btn;
  engine::Ref<engine::Text> btnText;
  engine::Ref<engine::SceneObject> btnShiny;
  core::AutoRefresh refresh;

  BOOST_DESCRIBE_CLASS(PvpLeagueRankDialog, (Dialog<>), (BtnCLick, CLickIntro), (),
                       (rankPanel, hint, unJoinTips, timeDown, timeDownText, btn, btnText,
                        btnShiny))
};

}  // namespace racer::modes
