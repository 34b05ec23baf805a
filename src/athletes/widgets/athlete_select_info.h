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

// A label over the head of a 3D athlete, with its name and trait; the template athletes/head_label.
class AthleteSelectInfo : public engine::Component {
 public:
  void SetAthleteInfo(const roster::AthleteInfo& info);
  // Over a model that this camera sees. There it stays, whatever moves the screen that holds it.
  void UpdateInfoPos(const roster::SoldierRunBase& value, const engine::Camera& camera);
  void SetActive(bool value) { GetObject().SetActive(value); }

  void OnLateUpdate() override { Place(); }

 private:
  void Place();

  engine::Ref<const engine::Camera> seenBy;  // none until it has its place
  engine::Ref<const roster::SoldierRunBase> model;
  engine::Vector3 head{0};
  float hat = 0;      // what that adds to the head
  float hatRoom = 0;  // metres by which it may move the label up
  engine::Ref<engine::Text> athleteName;
  engine::Ref<TraitViewUGUI> traitViewUGUI;
  engine::Vector3 offset{0};

  BOOST_DESCRIBE_CLASS(AthleteSelectInfo, (Component), (), (),
                       (athleteName, traitViewUGUI, offset, hatRoom))
};

}  // namespace racer::athletes
