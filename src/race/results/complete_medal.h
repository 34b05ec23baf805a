#pragma once

#include <vector>

#include "engine/scene/scene_object.h"

namespace racer::engine {
class Image;
class Sprite;
class Text;
}  // namespace racer::engine

namespace racer::race {

// The rank of an athlete, such as "2nd", with its medal.
class CompleteMedal : public engine::Component {
 public:
  void SetRank(int rank);  // 0 if unknown

 private:
  engine::Ref<engine::Image> rankIcon;
  std::vector<engine::Ref<engine::Sprite>> rankSprites;  // by rank; the last is for all other ranks
  engine::Ref<engine::Text> rankPrefixText, rankText, rankSuffixText;
  // For the first three ranks, and for all others.
  engine::Ref<engine::SceneObject> winSound, fineSound;

  BOOST_DESCRIBE_CLASS(CompleteMedal, (Component), (), (),
                       (rankIcon, rankSprites, rankPrefixText, rankText, rankSuffixText, winSound,
                        fineSound))
};

}  // namespace racer::race
