#pragma once

#include <deque>
#include <filesystem>
#include <string>

#include "engine/render/texture.h"

namespace racer::ui {

// Images in memory, by address. The oldest are removed first, and freed once no view shows them.
template <class T>
class MemoryCache {
 public:
  // Returns the oldest image of that address. Null if there is none or it was destroyed.
  T* Find(const std::string& url) const {
    for (const Entry& entry : entries) {
      if (entry.url == url) return entry.image.Get();
    }
    return nullptr;
  }
  // A limit of 0 or less keeps all images.
  void Save(std::string url, T& image, int limit) {
    entries.push_back({std::move(url), &image});
    if (limit > 0 && std::ssize(entries) > limit) {
      const engine::Ref<T> oldest = entries.front().image;
      entries.pop_front();
      if (std::ranges::find(left, oldest) == left.end()) left.push_back(oldest);
    }
    FreeUnused();
  }
  void Clear() {
    for (const Entry& entry : entries) engine::Destroy(entry.image);
    for (const engine::Ref<T>& image : left) engine::Destroy(image);
    entries.clear();
    left.clear();
  }

 private:
  struct Entry {
    std::string url;
    engine::Ref<T> image;
  };
  void FreeUnused() {
    // Keeps images that a view still shows. Without a view, only two references are left: the
    // image's own and the one in this list.
    std::erase_if(left, [](const engine::Ref<T>& image) {
      if (image && image->GetControlBlock()->references > 2) return false;
      engine::Destroy(image);
      return true;
    });
  }

  std::deque<Entry> entries;
  std::vector<engine::Ref<T>> left;
};

// Downloaded images: in memory ready to be drawn, and on disk as the server sent them.
class WebImageCacheManager {
 public:
  static constexpr const char* CacheDirectory = "HttpCache";  // in the data folder

  // How many sprites and how many textures are kept in memory. 0 or less: no limit.
  int MaxCacheCount = 200;

  // Return the cached image, or null. An image that is cached only as the other type is converted.
  engine::Sprite* LoadCacheSprite(const std::string& url);
  engine::Texture* LoadCacheTexture2D(const std::string& url);
  bool HasSpriteCache(const std::string& url) { return LoadCacheSprite(url) != nullptr; }
  bool HasTexture2DCache(const std::string& url) { return LoadCacheTexture2D(url) != nullptr; }
  void CacheSprite(const std::string& url, engine::Sprite& sprite) {
    sprites.Save(url, sprite, MaxCacheCount);
  }
  void CacheTexture2D(const std::string& url, engine::Texture& texture) {
    textures.Save(url, texture, MaxCacheCount);
  }
  void ClearMemory();

  // Returns the path of an address's copy on disk, which need not exist.
  static std::filesystem::path GetCachePath(const std::string& url);
  static void DeleteCacheDir();

 private:
  MemoryCache<engine::Sprite> sprites;
  MemoryCache<engine::Texture> textures;
};

// Creates a sprite that shows the whole texture.
engine::Sprite& MakeWholeSprite(engine::Texture& texture);

}  // namespace racer::ui
