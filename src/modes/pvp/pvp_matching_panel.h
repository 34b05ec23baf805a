#pragma once

#include <string>
#include <vector>

#include "engine/base/ordered_map.h"
#include "net/push/routes.h"
#include "proto/match.pb.h"
#include "race/flow/match_dialogs.h"

namespace racer::roster {
class SoldierRunBase;
struct BigAnimalData;
}  // namespace racer::roster
namespace racer::engine {
class SpriteText;
class Text;
}  // namespace racer::engine
namespace racer::race {
class AthletePowerTip;
}

namespace racer::modes {

// The name and power over an athlete in the waiting room. Template: Race/unit_tip.
class PvpUnitTip : public engine::Component {
 public:
  void Setup(const pb::AthleteDisplayInfo& info, bool isSelf);

 private:
  engine::Ref<engine::SceneObject> selfTag;
  engine::Ref<engine::SpriteText> nameTag;
  engine::Ref<race::AthletePowerTip> powerTip;

  BOOST_DESCRIBE_CLASS(PvpUnitTip, (Component), (), (), (selfTag, nameTag, powerTip))
};

// A player in the waiting room.
struct PvpMatchingAthlete {
  pb::AthleteDisplayInfo Info;
  int Index = 0;  // place in the formation; the signed-in player has 0
  engine::Ref<roster::SoldierRunBase> RunBase;
  engine::Ref<PvpUnitTip> UnitTip;
};

// The waiting room of races that start once enough players have joined. The other players' athletes
// gather behind the player's athlete.
class PvpMatchingPanel : public engine::Component, public race::IMatchingPanel {
 public:
  void Show(const std::vector<std::string>& value,
            const std::vector<core::RewardData>& selectItems) override;

  void OnCreated() override;
  void OnDestroyed() override;

 private:
  void ShowLoading();
  void ShowSelfTip();
  void MatchUpdate(const pb::PvpMatchRoomChangeResp& message);
  void ClearCancelAthlete(const pb::PvpMatchRoomChangeResp& message);
  void CreateMatchedAthlete(const pb::PvpMatchRoomChangeResp& message);
  void CreateAnimal(const PvpMatchingAthlete& athlete);
  void ShowUnitTip(PvpMatchingAthlete& athlete);
  int FindFreePlace() const;
  engine::Vector3 GetPlace(int index) const;

  engine::Ref<engine::SceneObject> matchingPanel, cancelBtnObj;
  engine::Ref<engine::Text> loadText, tipText;
  engine::Ref<PvpUnitTip> athleteUnitTip;
  float spacingX = 1.5f, spacingY = 1.5f;
  engine::Vector2 firstPos{0};

  std::vector<std::string> tips;  // text keys
  std::vector<core::RewardData> selfSelectItems;
  engine::OrderedMap<std::string, PvpMatchingAthlete> matchAthleteDict;  // by user id
  net::Routes routes;

  BOOST_DESCRIBE_CLASS(PvpMatchingPanel, (Component), (), (),
                       (matchingPanel, cancelBtnObj, loadText, tipText, athleteUnitTip, spacingX,
                        spacingY, firstPos))
};

}  // namespace racer::modes
