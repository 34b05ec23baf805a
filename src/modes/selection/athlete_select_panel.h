#pragma once

#include <functional>
#include <memory>
#include <string>

#include "athletes/widgets/gold_whistle.h"
#include "athletes/widgets/select_athlete_item.h"
#include "core/events/news.h"
#include "modes/selection/athlete_select_panel_guide.h"
#include "net/config/race_records.h"

namespace racer::athletes {
class AthletePanelMini;
class AthletePowerPanel;
class AthleteSelectInfo;
class AthleteTraining;
class AthleteUpgradeBtnAnim;
class DressUpRedDot;
}  // namespace racer::athletes
namespace racer::roster {
class SoldierRunBase;
}  // namespace racer::roster
namespace racer::engine {
class ParticleSystem;
}

namespace racer::modes {

class TrackView;

struct AthleteSelectCtx {
  std::string Title;
  std::int32_t MapId = 0;
  std::int32_t SuggestPower = 0;  // as players see it
  bool AthleteRecommend = false;  // points out who suits the track
  std::function<void()> OnConfirm;
  engine::OrderedSet<std::int32_t> SleepAthlete;  // rest, so they can't run
  // What is taken along, by item id.
  std::shared_ptr<athletes::GoldWhistle::Items> SelectItems =
      std::make_shared<athletes::GoldWhistle::Items>();
};

// Chooses the athlete for a race, with its track in view. The dialog of a mode holds the template
// athletes/AthleteSelectPanel and calls SetUp when it appears, and again when the search for rivals
// was given up:
//
//   selectPanel->SetUp({.Title = …, .MapId = ticket.MapId, .OnConfirm = [this] { StartGame(); }});
//
// On confirmation the athlete stands in AthleteSelected and the items in SelectItems: the dialog
// starts the race, then hides the panel with Hide. OnPanelShow and OnPanelHide tell it that another
// dialog covers it, or has closed, and Follow what the server has changed meanwhile.
class AthleteSelectPanel : public engine::Component {
 public:
  void SetUp(AthleteSelectCtx ctx);
  // The track is another one, or others rest. The player's choice stays as far as it can.
  void Follow(AthleteSelectCtx ctx);
  void Hide() { HideUI(true); }
  void OnPanelShow();
  void OnPanelHide();
  std::vector<core::RewardData> GetSelectItems() const;
  // Whether races of that kind point out who suits the track.
  static bool Recommends(net::CompetitionType type);

  void ContinueButtonClick();
  void FashionClick();
  void ToCaptureClick();
  void HideConfirm();
  // Whether the back key had something to close here.
  bool HandleBackEvent();

  void OnCreated() override;
  void OnDestroyed() override;

 private:
  void HideUI(bool hide, float cameraTime = 0);
  void ShowRace();
  bool AreRivalsStronger(const roster::AthleteInfo& athlete) const;
  void ShowPigList(bool keepsPlace = false);
  void FollowRoster();
  std::int32_t FindFirstChoice() const;
  void SelectNewId();
  void ShowChosen();
  void SetGuideData();
  bool IsFirstAsStrong() const;
  std::string FindStronger(const roster::AthleteInfo& athlete) const;
  athletes::SelectAthleteControl* FindEntry(std::int32_t athleteId) const;
  void ItemClick(athletes::SelectAthleteControl& entry);
  void ShowConfirm(std::shared_ptr<athletes::SelectAthleteControl> entry);

  void ShowDetail();
  void ShowAthlete(const std::shared_ptr<roster::AthleteInfo>& athlete);
  void CreateAnimalComplete(roster::SoldierRunBase& model);
  void PlaceInfo();
  void ShowPower(float animScale, bool complete);
  void OnUseGoldWhistle(bool use);
  void DoConfirm();

  engine::Ref<engine::Text> titleText;
  engine::Ref<TrackView> trackView;
  engine::Ref<athletes::DressUpRedDot> fashionRedDot;
  engine::Ref<athletes::AthleteSelectPanelOsa> panelOSA;
  engine::Ref<athletes::AthleteSelectInfo> athleteSelectInfo;
  engine::Ref<athletes::AthletePowerPanel> powerPanel;
  engine::Ref<athletes::AthleteTraining> training;
  engine::Ref<engine::ParticleSystem> levelUp;  // what rises around an athlete
  engine::Ref<engine::SceneObject> lockMask;
  engine::Ref<athletes::AthleteUpgradeBtnAnim> upgradeBtnAnim;
  engine::Ref<ui::AnimatedButton> continueBtn;
  engine::Ref<athletes::GoldWhistle> goldWhistle;
  engine::Ref<engine::SceneObject> suggestObj;  // the rivals are stronger
  engine::Ref<engine::Text> suggestText;
  engine::Ref<engine::SceneObject> athletePanelConfirm;  // what an athlete's skill does
  engine::Ref<athletes::AthletePanelMini> athletePanelMini;
  engine::Ref<athletes::SelectAthleteItem> athletePanelMiniAth;
  bool showGuide = true;

  AthleteSelectCtx data;
  core::News news;
  AthleteSelectPanelGuide athleteGuide;
  std::int32_t selectedAthleteId = -1;
  std::vector<std::int32_t> recommendAnimals;
  athletes::AthleteSelectPanelOsa::Items listAni;
  engine::Ref<roster::SoldierRunBase> runBase;
  std::uint32_t modelLoads = 0;
  bool isCameraMoving = false, isCovered = false, isOutdated = false;
  bool useGoldWhistle = false;
  engine::Tween confirmPanelAni;

  BOOST_DESCRIBE_CLASS(AthleteSelectPanel, (Component),
                       (ContinueButtonClick, FashionClick, ToCaptureClick, HideConfirm), (),
                       (titleText, trackView, fashionRedDot, panelOSA, athleteSelectInfo,
                        powerPanel, training, levelUp, lockMask, upgradeBtnAnim, continueBtn,
                        goldWhistle, suggestObj, suggestText, athletePanelConfirm, athletePanelMini,
                        athletePanelMiniAth, showGuide))
};

}  // namespace racer::modes
