/*
 * Both image components share one request path. A request first looks in the cache and otherwise
 * subscribes to a download, whose result comes back through OnLoadComplete or OnLoadFail. Success
 * and failure both end in Answer, which calls the callback if there is one. The derived classes
 * supply Show, which sets the picture and may adapt the height.
 */
#include "ui/images/web_image.h"

namespace racer::ui {

using namespace engine;

RACER_COMPONENT(WebImage);
RACER_COMPONENT(WebRawImage);

namespace {

// The unnamed parameter only selects the overload, so the template can look up either type.
Sprite* FindCached(const std::string& url, const Ref<Sprite>&) {
  return WebImageDownloadManager::Instance().GetCache().LoadCacheSprite(url);
}
Texture* FindCached(const std::string& url, const Ref<Texture>&) {
  return WebImageDownloadManager::Instance().GetCache().LoadCacheTexture2D(url);
}
void Subscribe(const std::string& url, IWebSpriteLoading& callbacks) {
  WebImageDownloadManager::Instance().DownLoadSpriteFile(url, callbacks, true);
}
void Subscribe(const std::string& url, IWebTexture2DLoading& callbacks) {
  WebImageDownloadManager::Instance().DownLoadTexture2DFile(url, callbacks, true);
}
void CancelDownloads(WebImageDownloadManager& downloads, const IWebSpriteLoading& callbacks) {
  downloads.ClearSpriteCallback(callbacks);
}
void CancelDownloads(WebImageDownloadManager& downloads, const IWebTexture2DLoading& callbacks) {
  downloads.ClearTextureCallback(callbacks);
}

void FitHeight(RectTransform& rect, Vector2 nativeSize) {
  // At width 200, a 400 by 300 image gets height 150.
  rect.SetHeight(rect.GetWidth() * nativeSize.y / nativeSize.x);
}

}  // namespace

template <class T>
void WebPicture<T>::Request(const std::string& newUrl, const Ref<T>& defaultImage) {
  if (!newUrl.empty() && newUrl == url) {
    // While the download is still running, its result will answer this request too.
    if (!isInRequest) Answer(true);
    return;
  }
  Unsubscribe();
  url = newUrl;
  if (url.empty()) {
    Show(defaultImage);
    Answer(false);
  } else if (const Ref<T> known = FindCached(url, defaultImage)) {
    Show(known);
    Answer(true);
  } else {
    // Without a default, the previous picture stays while the new one loads.
    if (defaultImage) Show(defaultImage);
    // Set before subscribing, because a callback during that call clears it again.
    isInRequest = true;
    Subscribe(url, *this);
  }
}

template <class T>
void WebPicture<T>::Unsubscribe() {
  if (!std::exchange(isInRequest, false)) return;
  if (const auto downloads = MonoSingleton<WebImageDownloadManager>::Instance()) {
    CancelDownloads(*downloads, *this);
  }
}

template <class T>
void WebPicture<T>::OnLoadComplete(const Ref<T>& image) {
  isInRequest = false;
  Show(image);
  Answer(true);
}

template <class T>
void WebPicture<T>::OnLoadFail(const std::string&) {
  isInRequest = false;
  url.clear();  // so that the next request tries again
  Answer(false);
}

template <class T>
void WebPicture<T>::Answer(bool isShown) const {
  if (onDownloadComplete) onDownloadComplete(isShown);
}

void WebImage::Show(const Ref<Sprite>& image) {
  SetSprite(image);
  if (image && aspectFitWidth) FitHeight(GetRect(), image->GetNativeSize());
}

void WebRawImage::Show(const Ref<Texture>& image) {
  SetTexture(image);
  if (image && aspectFitWidth) FitHeight(GetRect(), image->GetSize());
}

// The member templates are defined in this file, so they are instantiated here for both types.
template class WebPicture<Sprite>;
template class WebPicture<Texture>;

}  // namespace racer::ui
