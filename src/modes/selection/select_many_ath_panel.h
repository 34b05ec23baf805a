#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "athletes/widgets/gold_whistle.h"
#include "athletes/widgets/select_athlete_item.h"
#include "core/events/auto_refresh.h"
#include "engine/task/load_ticket.h"

namespace racer::athletes {
class AthleteSelectInfo;
}  // namespace racer::athletes
namespace racer::roster {
class SoldierRunBase;
}  // namespace racer::roster
namespace racer::modes {

class SelectManyScene;
class TrackView;

struct SelectManyAthPanelCtx {
  std::string Title;  // empty if the dialog has its own
  std::int32_t MapId = 0;
  // One athlete id per place, -1 if empty. The panel changes the caller's list.
  std::shared_ptr<std::vector<std::int32_t>> SelectAth =
      std::make_shared<std::vector<std::int32_t>>();
  // Items that the player brings to the race, by id.
  std::shared_ptr<athletes::GoldWhistle::Items> SelectItems =
      std::make_shared<athletes::GoldWhistle::Items>();
  std::function<void()> SelectChange;               // runs when the lineup or an athlete changes
  std::function<void(bool isOn)> OnUseGoldWhistle;  // only called if the panel has a whistle
};

// Selects a lineup of several athletes, which stand on a podium, and shows the track. A dialog
// includes the template athletes/SelectManyAthPanel or athletes/SelectManyAthGoldWhistlePanel, and
// decides when the lineup can be confirmed. It calls Setup when it opens, and again when
// matchmaking was canceled.
class SelectManyAthPanel : public engine::Component {
 public:
  void Setup(SelectManyAthPanelCtx ctx);
  void ShowTrack(std::int32_t mapId);
  // Called when another dialog over this one closes or opens.
  void OnPanelShow() { SetCovered(false); }
  void OnPanelHide() { SetCovered(true); }
  void HideMapPreview();  // call when the race begins
  void ClearAnimals();    // call when the dialog closes

  void OnCreated() override { modelTicket.emplace(*this, modelTickets); }
  void OnDestroyed() override;

 private:
  struct Slot {
    std::shared_ptr<roster::AthleteInfo> athlete;  // null for an empty place
    engine::Ref<roster::SoldierRunBase> model;
    engine::Ref<athletes::AthleteSelectInfo> label;
    std::uint32_t load = 0;  // the latest request for a model; 0: none
  };

  void SetCovered(bool isCovered);
  void UpdateSelectCount();
  void UpdatePathMark();
  void ShowAthList(bool keepsPlace = false);
  void FollowRoster();
  static void ShowChange(Slot& slot);
  void CreateAnimals();
  void CreateAnimal(int index);
  void CreateAnimalComplete(Slot& slot, roster::SoldierRunBase& model);
  void RemoveAnimal(Slot& slot);
  void ItemClick(athletes::SelectAthleteControl& entry);
  int GetAtIndex(std::int32_t athleteId) const;
  void UpdateIndex(int index);

  engine::Ref<engine::Text> titleText, selectNum;
  engine::Ref<TrackView> trackView;
  engine::Ref<SelectManyScene> scenePreb;
  engine::Ref<athletes::AthleteSelectPanelOsa> panelOSA;
  engine::Ref<athletes::AthleteSelectInfo> athSelectInfoPreb;
  engine::Ref<engine::SceneObject> AthInfoContent;  // parent of the labels over the heads
  engine::Ref<athletes::GoldWhistle> goldWhistle;   // may be missing

  SelectManyAthPanelCtx data;
  core::AutoRefresh refresh;
  engine::Ref<SelectManyScene> scene;
  std::vector<Slot> slots;
  std::uint32_t modelTickets = 0, modelLoads = 0;
  std::optional<engine::LoadTicket> modelTicket;  // shared by all models that are loading

  BOOST_DESCRIBE_CLASS(SelectManyAthPanel, (Component), (), (),
                       (titleText, selectNum, trackView, scenePreb, panelOSA, athSelectInfoPreb,
                        AthInfoContent, goldWhistle))
};

}  // namespace racer::modes
