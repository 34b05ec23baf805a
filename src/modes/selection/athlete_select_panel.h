#pragma once

#include <functional>
#include <memory>
#include <string>

#include "athletes/widgets/gold_whistle.h"
#include "athletes/widgets/select_athlete_item.h"
#include "core/events/auto_refresh.h"
#include "engine/ui/popup.h"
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
  std::int32_t SuggestPower = 0;  // power of the rivals, as shown to players
  bool AthleteRecommend = false;  // recommends athletes for the track
  std::function<void()> OnConfirm;
  engine::OrderedSet<std::int32_t> SleepAthlete;  // resting, so they cannot race
  // Items that the player brings to the race, by id.
  std::shared_ptr<athletes::GoldWhistle::Items> SelectItems =
      std::make_shared<athletes::GoldWhistle::Items>();
};

// Selects the athlete for a race, and shows the track. A mode's dialog includes the template
// athletes/AthleteSelectPanel and calls SetUp when it opens, and again when matchmaking was
// canceled:
//
//   selectPanel->SetUp({.Title = …, .MapId = ticket.MapId, .OnConfirm = [this] { StartGame(); }});
//
// OnConfirm finds the athlete in AthleteSelected and the items in SelectItems. It starts the race,
// then calls Hide. The dialog also calls OnPanelHide when another dialog opens over it, OnPanelShow
// when that dialog closes, and Follow when the server has changed the race. Open the dialog with
// OpenPreparation.
class AthleteSelectPanel : public engine::Component, public engine::Popup {
 public:
  void SetUp(AthleteSelectCtx ctx);
  // Updates the track or the resting athletes. Keeps the player's selection if possible.
  void Follow(AthleteSelectCtx ctx);
  void Hide();
  void OnPanelShow();
  void OnPanelHide();
  std::vector<core::RewardData> GetSelectItems() const;
  // Whether races of this mode recommend athletes for the track.
  static bool Recommends(net::CompetitionType type);

  void ContinueButtonClick();
  void FashionClick();
  void ToCaptureClick();
  void HideConfirm();
  bool IsPopupOpen() const override { return athletePanelConfirm->IsActive(); }
  void ClosePopup() override { HideConfirm(); }

  void OnCreated() override;
  void OnDestroyed() override;

 private:
  // Shows or updates the panel. The camera moves to the athlete in `cameraTime` seconds.
  void Show(float cameraTime = 0);
  void ShowRace();
  bool AreRivalsStronger(const roster::AthleteInfo& athlete) const;
  void ShowPigList(bool keepsPlace = false);
  void FollowRoster();
  std::int32_t FindFirstChoice() const;
  void SelectNewId();
  void ShowChosen();
  void SetGuideData();
  bool IsFirstStrongEnough() const;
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
  engine::Ref<engine::ParticleSystem> levelUp;  // the particles around an athlete
  engine::Ref<engine::SceneObject> lockMask;
  engine::Ref<athletes::AthleteUpgradeBtnAnim> upgradeBtnAnim;
  engine::Ref<ui::AnimatedButton> continueBtn;
  engine::Ref<athletes::GoldWhistle> goldWhistle;
  engine::Ref<engine::SceneObject> suggestObj;  // warns of stronger rivals
  engine::Ref<engine::Text> suggestText;
  engine::Ref<engine::SceneObject> athletePanelConfirm;  // explains an athlete's skill
  engine::Ref<athletes::AthletePanelMini> athletePanelMini;
  engine::Ref<athletes::SelectAthleteItem> athletePanelMiniAth;
  bool showGuide = true;

  AthleteSelectCtx data;
  core::AutoRefresh refresh;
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
