#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "athletes/widgets/gold_whistle.h"
#include "athletes/widgets/select_athlete_item.h"
#include "core/events/news.h"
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
  std::string Title;  // empty where the dialog has its own
  std::int32_t MapId = 0;
  // One athlete for each place, -1 for none. The panel changes the caller's own list.
  std::shared_ptr<std::vector<std::int32_t>> SelectAth =
      std::make_shared<std::vector<std::int32_t>>();
  // What is taken along, by item id.
  std::shared_ptr<athletes::GoldWhistle::Items> SelectItems =
      std::make_shared<athletes::GoldWhistle::Items>();
  std::function<void()> SelectChange;               // others stand in the line-up, or have changed
  std::function<void(bool isOn)> OnUseGoldWhistle;  // where the panel has a whistle
};

// Fills a line-up of several athletes, who stand on a podium, with the track in view. A dialog
// holds the template athletes/SelectManyAthPanel, or athletes/SelectManyAthGoldWhistlePanel, and
// decides when the line-up may go. It calls Setup when it appears, and again after a search for
// rivals that was given up.
class SelectManyAthPanel : public engine::Component {
 public:
  void Setup(SelectManyAthPanelCtx ctx);
  // Another dialog covers this one, or has closed.
  void OnPanelShow() { SetCovered(false); }
  void OnPanelHide() { SetCovered(true); }
  void HideMapPreview();  // the race begins
  void ClearAnimals();    // the dialog closes

  void OnCreated() override { life.emplace(*this, lives); }
  void OnDestroyed() override;

 private:
  struct Slot {
    std::shared_ptr<roster::AthleteInfo> athlete;  // null for an empty place
    engine::Ref<roster::SoldierRunBase> model;
    engine::Ref<athletes::AthleteSelectInfo> label;
    std::uint32_t load = 0;  // the model that is wanted; others are late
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
  engine::Ref<engine::SceneObject> AthInfoContent;  // where the labels over the heads stand
  engine::Ref<athletes::GoldWhistle> goldWhistle;   // may be missing

  SelectManyAthPanelCtx data;
  core::News news;
  engine::Ref<SelectManyScene> scene;
  std::vector<Slot> slots;
  std::uint32_t lives = 0, modelLoads = 0;
  std::optional<engine::LoadTicket> life;  // for all models, since several may be on their way

  BOOST_DESCRIBE_CLASS(SelectManyAthPanel, (Component), (), (),
                       (titleText, selectNum, trackView, scenePreb, panelOSA, athSelectInfoPreb,
                        AthInfoContent, goldWhistle))
};

}  // namespace racer::modes
