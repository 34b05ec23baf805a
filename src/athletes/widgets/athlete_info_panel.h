#pragma once

#include <vector>

#include "engine/scene/scene_object.h"

namespace racer::engine {
class Text;
}

namespace racer::athletes {

// An athlete's name, which the player can change, and its stars.
class AthleteInfoPanel : public engine::Component {
 public:
  void Setup(std::int32_t id);

  void RenameClick();
  void OnCreated() override;

 private:
  void OnInfoChange(std::int32_t id) {
    if (id == athleteId) Setup(id);
  }

  engine::Ref<engine::Text> nameText;
  std::vector<engine::Ref<engine::SceneObject>> starArray, starContent;  // stars and their slots
  std::int32_t athleteId = 0;

  BOOST_DESCRIBE_CLASS(AthleteInfoPanel, (Component), (RenameClick), (),
                       (nameText, starArray, starContent))
};

}  // namespace racer::athletes
