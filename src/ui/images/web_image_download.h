#pragma once

#include <cstdint>
#include <list>
#include <optional>

#include "engine/task/task.h"
#include "ui/images/web_image_cache.h"
#include "ui/toolkit/persistent_singleton.h"

namespace racer::ui {

// Waits for an image. One of the two methods is called, once, in a later frame.
template <class T>
class IWebImageLoading {
 public:
  virtual ~IWebImageLoading() = default;
  virtual void OnLoadComplete(const engine::Ref<T>& image) = 0;
  virtual void OnLoadFail(const std::string& errorMsg) = 0;
};
using IWebSpriteLoading = IWebImageLoading<engine::Sprite>;
using IWebTexture2DLoading = IWebImageLoading<engine::Texture>;

// Loads images from their copy on disk or from the web. Simultaneous requests for an address share
// one download. Unreadable copies are deleted. Screens use ImageUtil, WebImage or WebImageLoader,
// which check the memory cache first.
class WebImageDownloadManager : public PersistentSingleton<WebImageDownloadManager> {
 public:
  static constexpr int TIME_OUT = 10;        // seconds for a whole download
  static constexpr int RequestTimeOut = 20;  // seconds without progress
  static constexpr float interval = 0.25f;   // game seconds between two checks of a download
  static constexpr int LargestSide = 2048;   // pixels; larger images are refused
  static constexpr int LargestFile = 8 << 20;

  // The first request for an address decides whether a copy is kept on disk.
  void DownLoadSpriteFile(const std::string& url, IWebSpriteLoading& callbacks, bool saveCache) {
    FindDownloader(url, saveCache).sprites.push_back(&callbacks);
  }
  void DownLoadTexture2DFile(const std::string& url, IWebTexture2DLoading& callbacks,
                             bool saveCache) {
    FindDownloader(url, saveCache).textures.push_back(&callbacks);
  }
  // Remove the callbacks. The download itself continues and still fills the caches.
  void ClearSpriteCallback(const IWebSpriteLoading& callbacks);
  void ClearTextureCallback(const IWebTexture2DLoading& callbacks);
  // Counts the size of a new copy on disk. Returns whether to delete old copies now: at the first
  // new copy after a start, and whenever many have been added since.
  bool CountNewCopy(std::uintmax_t size);

  WebImageCacheManager& GetCache() { return cache; }

  void OnCreated() override;
  void OnDestroyed() override { cache.ClearMemory(); }

 private:
  struct WebImageDownloader {
    std::string url;  // empty once the callbacks are being called
    std::vector<engine::Ref<IWebSpriteLoading>> sprites;
    std::vector<engine::Ref<IWebTexture2DLoading>> textures;
  };
  WebImageDownloader& FindDownloader(const std::string& url, bool saveCache);
  engine::Task<> Download(std::list<WebImageDownloader>::iterator downloader, bool saveCache);

  WebImageCacheManager cache;
  std::list<WebImageDownloader> downloaders;
  std::optional<std::uintmax_t> sinceSweep;

  BOOST_DESCRIBE_CLASS(WebImageDownloadManager, (Component), (), (), ())
};

}  // namespace racer::ui
