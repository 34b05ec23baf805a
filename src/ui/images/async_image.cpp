#include "ui/images/async_image.h"

namespace racer::ui {

using namespace engine;

RACER_COMPONENT(AsyncImage);

void AsyncImage::SetImage(const std::string& assetPath, float fadeTime) {
  if (!image) image = GetComponent<Image>();
  if (assetPath == spritePath && asset) return;
  spritePath = assetPath;
  ReleaseImage();
  if (!HasAsset<Sprite>(assetPath)) return;
  asset = LoadAsset<Sprite>(assetPath);
  asset->OnDone([self = Ref(this), fadeTime](AssetHandle& done) {
    if (self && self->asset.get() == &done) self->ShowAsset(fadeTime);
  });
}

void AsyncImage::ShowAsset(float fadeTime) {
  Sprite* sprite = asset->Get<Sprite>();
  if (!image || !sprite) return;
  image->SetSprite(sprite);
  fade = Tween::Fade(*image, 1, std::max(fadeTime, 0.0f));
}

// Hides the image until the next sprite has loaded, because it would be a white box without a
// sprite.
void AsyncImage::ReleaseImage() {
  fade.Kill();
  if (image) {
    image->SetSprite(nullptr);
    image->SetAlpha(0);
  }
  if (asset) std::exchange(asset, nullptr)->Release();
}

}  // namespace racer::ui
