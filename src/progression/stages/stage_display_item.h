#pragma once

#include <map>
#include <string>

#include "engine/text/text.h"
#include "engine/ui/image.h"
#include "engine/ui/shape.h"
#include "progression/stages/stage_handler.h"

namespace racer::progression {

// The badge of a trophy stage. Template: stages/stage_item.
class StageDisplayItem : public engine::Component {
 public:
  void Setup(std::int32_t stage);
  // Accepts stages of the arena, too.
  void Setup(const net::StageCfg& config);

 private:
  engine::Ref<engine::Image> stageIcon;
  engine::Ref<engine::Shape> stageRing;
  engine::Ref<engine::SceneObject> stageMark;
  engine::Ref<engine::Text> stageMarkText;
  std::map<std::string, std::string> rings;  // the ring's face, by league icon
  StageDisplayMode displayMode = StageDisplayMode::normal;
  bool showStageMark = true;

  BOOST_DESCRIBE_CLASS(StageDisplayItem, (Component), (), (),
                       (stageIcon, stageRing, stageMark, stageMarkText, rings, displayMode,
                        showStageMark))
};

}  // namespace racer::progression
