#pragma once

#include "engine/data/assets.h"
#include "engine/tween/tween.h"
#include "engine/ui/image.h"

namespace racer::ui {

// Shows one of the game's own pictures by its name, loaded aside and faded in.
class AsyncImage : public engine::Component {
 public:
  // The last call counts. Without such a picture the image is empty.
  void SetImage(const std::string& assetPath, float fadeTime);

  void OnDestroyed() override { ReleaseImage(); }

 private:
  void ShowAsset(float fadeTime);
  void ReleaseImage();

  engine::Ref<engine::Image> image;  // its own object's when left out
  std::string spritePath;
  std::shared_ptr<engine::AssetHandle> asset;
  engine::Tween fade;

  BOOST_DESCRIBE_CLASS(AsyncImage, (Component), (), (), (image))
};

}  // namespace racer::ui
