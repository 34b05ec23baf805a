#pragma once

#include "engine/ui/image.h"
#include "ui/images/web_image_download.h"

namespace racer::ui {

// The common part of WebImage and WebRawImage: the requested address and the callback.
template <class T>
class WebPicture : public IWebImageLoading<T> {
 public:
  void OnLoadComplete(const engine::Ref<T>& image) override;
  void OnLoadFail(const std::string& errorMsg) override;

 protected:
  void Request(const std::string& newUrl, const engine::Ref<T>& defaultImage);
  void Unsubscribe();
  virtual void Show(const engine::Ref<T>& image) = 0;
  void Answer(bool isShown) const;

  engine::Delegate<void(bool)> onDownloadComplete;

 private:
  std::string url;
  bool isInRequest = false;
};

// An image that downloads its sprite: <WebImage/> in a template, and SetWebSprite(address).
class WebImage : public engine::Image, public WebPicture<engine::Sprite> {
 public:
  // Shows the default sprite while loading and if the address is empty. The callback receives
  // whether the requested image is shown. Later calls without a callback keep the previous
  // callback.
  void SetWebSprite(const std::string& url, engine::Delegate<void(bool)> callback,
                    const engine::Ref<engine::Sprite>& defaultSprite = {}) {
    onDownloadComplete = std::move(callback);
    SetWebSprite(url, defaultSprite);
  }
  void SetWebSprite(const std::string& url, const engine::Ref<engine::Sprite>& defaultSprite = {}) {
    Request(url, defaultSprite);
  }
  // Keeps the width and adapts the height to the image's aspect ratio.
  void SetAspectFitWidth(bool value) { aspectFitWidth = value; }

  void OnDestroyed() override { Unsubscribe(); }

 private:
  void Show(const engine::Ref<engine::Sprite>& image) override;

  bool aspectFitWidth = false;

  BOOST_DESCRIBE_CLASS(WebImage, (engine::Image), (), (), (aspectFitWidth))
};

// A WebImage for whole textures.
class WebRawImage : public engine::RawImage, public WebPicture<engine::Texture> {
 public:
  void SetWebTexture(const std::string& url, engine::Delegate<void(bool)> callback,
                     const engine::Ref<engine::Texture>& defaultTexture = {}) {
    onDownloadComplete = std::move(callback);
    SetWebTexture(url, defaultTexture);
  }
  void SetWebTexture(const std::string& url,
                     const engine::Ref<engine::Texture>& defaultTexture = {}) {
    Request(url, defaultTexture);
  }
  void SetAspectFitWidth(bool value) { aspectFitWidth = value; }

  void OnDestroyed() override { Unsubscribe(); }

 private:
  void Show(const engine::Ref<engine::Texture>& image) override;

  bool aspectFitWidth = false;

  BOOST_DESCRIBE_CLASS(WebRawImage, (engine::RawImage), (), (), (aspectFitWidth))
};

}  // namespace racer::ui
