#pragma once

#include "modes/activity_race/activity_complete_dialog.h"
#include "modes/activity_race/activity_main_dialog.h"
#include "modes/activity_race/activity_select_dialog.h"
#include "modes/shared/finish_board_dialog.h"
#include "modes/shared/player_rank_item.h"

namespace racer::modes {

// A player's points in a relay. In the standings of a running relay, the player's own row is
// highlighted. Template: events/relay_row.
class RelayRaceRankItem : public PlayerRankItem {
 public:
  void Setup(const pb::RankUserInfo& data) override;

 private:
  engine::Ref<engine::Shape> bg, sourceBgIcon;
  std::vector<std::string> bgSprite, sourceBgColor;  // for other rows, and for the player's row
  bool self = false;  // whether this is the pinned row below the ranking

  BOOST_DESCRIBE_CLASS(RelayRaceRankItem, (PlayerRankItem), (), (),
                       (bg, sourceBgIcon, bgSprite, sourceBgColor, self))
};

// The main screen of relays. While a relay is running, its standings replace the medals and the
// ranking.
class RelayRaceMainDialog : public ActivityMainDialog {
 public:
  RelayRaceMainDialog();
  void OnConfirm() override;
  void CLickIntro() override;
  bool PartMode() const { return partMode; }

 protected:
  ActivityRaceManager& GetManager() const override;
  std::string GetValueText(std::int32_t reqValue) const override;
  void SetView() override;

 private:
  void SetLayout();

  engine::Ref<engine::SceneObject> selfContent;
  engine::Ref<engine::Text> btnText, progressText;
  engine::Ref<engine::RectTransform> rankListContent;
  // x applies while the ranking is shown, y while the standings of a running relay are shown.
  engine::Vector2 btnPos{0}, rankListTopPos{0}, rankListBottomPos{0};
  bool partMode = false;

  BOOST_DESCRIBE_CLASS(RelayRaceMainDialog, (ActivityMainDialog), (), (),
                       (selfContent, btnText, progressText, rankListContent, btnPos, rankListTopPos,
                        rankListBottomPos))
};

class RelayRaceSelectDialog : public ActivitySelectDialog {
 public:
  RelayRaceSelectDialog() : ActivitySelectDialog(net::CompetitionType::RelayRace) {}
  void ClickClose() override;

 protected:
  ActivityRaceManager& GetManager() const override;
  void FillContext(const ActivityRaceData& data, AthleteSelectCtx& ctx) const override;

 private:
  BOOST_DESCRIBE_CLASS(RelayRaceSelectDialog, (ActivitySelectDialog), (), (), ())
};

class RelayRaceResultDialog : public FinishBoardDialog {
 protected:
  std::string GetExtraText(const response::SingleFinishState& finish) const override;

 private:
  BOOST_DESCRIBE_CLASS(RelayRaceResultDialog, (FinishBoardDialog), (), (), ())
};

class RelayRaceCompleteDialog : public ActivityCompleteDialog {
 public:
  RelayRaceCompleteDialog() : ActivityCompleteDialog(net::CompetitionType::RelayRace) {}
  void Show() override;

 private:
  engine::Ref<engine::Text> scoreText;

  BOOST_DESCRIBE_CLASS(RelayRaceCompleteDialog, (ActivityCompleteDialog), (), (), (scoreText))
};

}  // namespace racer::modes
