#pragma once

#include "engine/scene/rect_transform.h"
#include "engine/tween/tween.h"

namespace racer::home {

// The rating of a hit, which pops up and floats away.
class GameResult : public engine::Component {
 public:
  // Green means perfect, otherwise good.
  void ResultAnim(bool green);
  void OnCreated() override;
  void OnDestroyed() override { anim.Kill(); }

 private:
  engine::Ref<engine::RectTransform> resultImage;               // must have its own CanvasGroup
  std::vector<engine::Ref<engine::SceneObject>> resultSprites;  // perfect, good
  engine::Tween anim;
  engine::Vector3 defPos{0};

  BOOST_DESCRIBE_CLASS(GameResult, (Component), (), (), (resultImage, resultSprites))
};

}  // namespace racer::home
