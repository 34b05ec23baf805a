#pragma once

#include "engine/scene/scene_object.h"

namespace racer::roster {
struct AthleteInfo;
class SoldierRunBase;
}  // namespace racer::roster
namespace racer::engine {
class Camera;
class Text;
}  // namespace racer::engine

namespace racer::athletes {

class TraitViewUGUI;

// A label above the head of a 3D athlete, with its name and trait. Template: athletes/head_label.
class AthleteSelectInfo : public engine::Component {
 public:
  void SetAthleteInfo(const roster::AthleteInfo& info);
  // Places the label above a model that this camera renders. It stays there even if the screen that
  // contains it moves.
  void UpdateInfoPos(const roster::SoldierRunBase& value, const engine::Camera& camera);
  void SetActive(bool value) { GetObject().SetActive(value); }

  void OnLateUpdate() override { Place(); }

 private:
  void Place();

  engine::Ref<const engine::Camera> seenBy;  // null until placed
  engine::Ref<const roster::SoldierRunBase> model;
  engine::Vector3 head{0};
  float hat = 0;      // height of the hat above the head
  float hatRoom = 0;  // maximum for the hat, in meters
  engine::Ref<engine::Text> athleteName;
  engine::Ref<TraitViewUGUI> traitViewUGUI;
  engine::Vector3 offset{0};

  BOOST_DESCRIBE_CLASS(AthleteSelectInfo, (Component), (), (),
                       (athleteName, traitViewUGUI, offset, hatRoom))
};

}  // namespace racer::athletes
