#pragma once

#include "engine/data/assets.h"
#include "engine/tween/tween.h"
#include "engine/ui/image.h"

namespace racer::ui {

// Shows one of the game's own images by name. Loads it in the background and fades it in.
class AsyncImage : public engine::Component {
 public:
  // Cancels an earlier call. If there is no such image, nothing is shown.
  void SetImage(const std::string& assetPath, float fadeTime);

  void OnDestroyed() override { ReleaseImage(); }

 private:
  void ShowAsset(float fadeTime);
  void ReleaseImage();

  engine::Ref<engine::Image> image;  // by default the Image on the same object
  std::string spritePath;
  std::shared_ptr<engine::AssetHandle> asset;
  engine::Tween fade;

  BOOST_DESCRIBE_CLASS(AsyncImage, (Component), (), (), (image))
};

}  // namespace racer::ui
