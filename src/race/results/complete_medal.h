#pragma once

#include <vector>

#include "engine/scene/scene_object.h"

namespace racer::engine {
class Image;
class Sprite;
class Text;
}  // namespace racer::engine

namespace racer::race {

// The place that an athlete has taken: "2nd" and its medal.
class CompleteMedal : public engine::Component {
 public:
  void SetRank(int rank);  // 0: nobody has told it

 private:
  engine::Ref<engine::Image> rankIcon;
  std::vector<engine::Ref<engine::Sprite>> rankSprites;  // the last one serves all further places
  engine::Ref<engine::Text> rankPrefixText, rankText, rankSuffixText;
  engine::Ref<engine::SceneObject> winSound, fineSound;  // of the podium, and of further places

  BOOST_DESCRIBE_CLASS(CompleteMedal, (Component), (), (),
                       (rankIcon, rankSprites, rankPrefixText, rankText, rankSuffixText, winSound,
                        fineSound))
};

}  // namespace racer::race
