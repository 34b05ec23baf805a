#pragma once

#include <cstdint>
#include <list>
#include <optional>

#include "engine/task/task.h"
#include "ui/images/web_image_cache.h"
#include "ui/toolkit/persistent_singleton.h"

namespace racer::ui {

// Who waits for a picture: told once, in a later frame, whether it has come.
template <class T>
class IWebImageLoading {
 public:
  virtual ~IWebImageLoading() = default;
  virtual void OnLoadComplete(const engine::Ref<T>& image) = 0;
  virtual void OnLoadFail(const std::string& errorMsg) = 0;
};
using IWebSpriteLoading = IWebImageLoading<engine::Sprite>;
using IWebTexture2DLoading = IWebImageLoading<engine::Texture>;

// Fetches pictures, each address once however many wait for it: from the copy on disk, else from
// the web. A copy that cannot be read is thrown away. Screens use ImageUtil, WebImage or
// WebImageLoader, which ask the memory first.
class WebImageDownloadManager : public PersistentSingleton<WebImageDownloadManager> {
 public:
  static constexpr int TIME_OUT = 10;        // seconds for a whole download
  static constexpr int RequestTimeOut = 20;  // seconds without progress
  static constexpr float interval = 0.25f;   // game seconds between two looks at a download
  static constexpr int LargestSide = 2048;   // pixels; others than our own servers send them
  static constexpr int LargestFile = 8 << 20;

  // The first who asks for an address decides whether a copy is kept on disk.
  void DownLoadSpriteFile(const std::string& url, IWebSpriteLoading& callbacks, bool saveCache) {
    FindDownloader(url, saveCache).sprites.push_back(&callbacks);
  }
  void DownLoadTexture2DFile(const std::string& url, IWebTexture2DLoading& callbacks,
                             bool saveCache) {
    FindDownloader(url, saveCache).textures.push_back(&callbacks);
  }
  // The download itself goes on and still fills the caches.
  void ClearSpriteCallback(const IWebSpriteLoading& callbacks);
  void ClearTextureCallback(const IWebTexture2DLoading& callbacks);
  // Whether the copies on disk are to be looked through: at the first one of a start, and whenever
  // many have come since.
  bool CountCopy(std::uintmax_t size);

  WebImageCacheManager& GetCache() { return cache; }

  void OnCreated() override;
  void OnDestroyed() override { cache.ClearMemory(); }

 private:
  struct WebImageDownloader {
    std::string url;  // empty as soon as the answer is being given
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
