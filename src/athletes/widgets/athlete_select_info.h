#pragma once

#include "engine/scene/scene_object.h"

namespace racer::roster {
struct AthleteInfo;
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
  // Over a point of the world that this camera sees. There it stays, whatever moves the screen that
  // holds it.
  void UpdateInfoPos(engine::Vector3 position, const engine::Camera& camera);
  void SetActive(bool value) { GetObject().SetActive(value); }

  void OnLateUpdate() override { Place(); }

 private:
  void Place();

  engine::Ref<const engine::Camera> seenBy;  // none until it has its place
  engine::Vector3 place{0};
  engine::Ref<engine::Text> athleteName;
  engine::Ref<TraitViewUGUI> traitViewUGUI;
  engine::Vector3 offset{0};

  BOOST_DESCRIBE_CLASS(AthleteSelectInfo, (Component), (), (), (athleteName, traitViewUGUI, offset))
};

}  // namespace racer::athletes
