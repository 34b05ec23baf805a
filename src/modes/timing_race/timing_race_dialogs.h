#pragma once

#include "modes/activity_race/activity_complete_dialog.h"
#include "modes/activity_race/activity_main_dialog.h"
#include "modes/activity_race/activity_select_dialog.h"
#include "modes/shared/player_rank_item.h"

namespace racer::modes {

class BestRecordEntry;

// A player's best time and the athlete that ran it. Template: events/timing_row.
class TimingRaceRankItem : public PlayerRankItem {
 public:
  void Setup(const pb::RankUserInfo& data) override;

 private:
  // The width of the score's frame without and with an athlete.
  static constexpr float noHeadLength = 266, hadHeadLength = 314;

  engine::Ref<engine::Icon> usedAnimal;
  engine::Ref<engine::RectTransform> scoreBg;

  BOOST_DESCRIBE_CLASS(TimingRaceRankItem, (PlayerRankItem), (), (), (usedAnimal, scoreBg))
};

class TimingRaceMainDialog : public ActivityMainDialog {
 public:
  TimingRaceMainDialog();
  void OnConfirm() override;
  void CLickIntro() override;

 protected:
  ActivityRaceManager& GetManager() const override;
  std::string GetValueText(std::int32_t reqValue) const override;

 private:
  BOOST_DESCRIBE_CLASS(TimingRaceMainDialog, (ActivityMainDialog), (), (), ())
};

class TimingRaceSelectDialog : public ActivitySelectDialog {
 public:
  TimingRaceSelectDialog() : ActivitySelectDialog(net::CompetitionType::TimingRace) {}
  void ClickClose() override;

 protected:
  ActivityRaceManager& GetManager() const override;
  void FillContext(const ActivityRaceData& data, AthleteSelectCtx& ctx) const override;

 private:
  BOOST_DESCRIBE_CLASS(TimingRaceSelectDialog, (ActivitySelectDialog), (), (), ())
};

// The result of a time trial. The track's best time slides in after the medals.
class TimingRaceCompleteDialog : public ActivityCompleteDialog {
 public:
  TimingRaceCompleteDialog() : ActivityCompleteDialog(net::CompetitionType::TimingRace) {}
  void Show() override;

 protected:
  void OnStarAnim(engine::Tween& anim) override;

 private:
  engine::Ref<BestRecordEntry> bestRecord;
  std::vector<engine::Ref<engine::RectTransform>> exAnimObjs;
  float exAnimContentSize = 0;  // how far exAnimObjs slide

  BOOST_DESCRIBE_CLASS(TimingRaceCompleteDialog, (ActivityCompleteDialog), (), (),
                       (bestRecord, exAnimObjs, exAnimContentSize))
};

}  // namespace racer::modes
