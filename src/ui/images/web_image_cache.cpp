/*
 * Looks up downloaded images in memory by address, as sprites or textures. If only the other form
 * is stored, the requested one is derived from it and stored as well. Files on disk are separate:
 * ClearMemory leaves them, and DeleteCacheDir leaves the memory.
 */
#include "ui/images/web_image_cache.h"

#include "engine/data/encoding.h"
#include "engine/host/device.h"

namespace racer::ui {

using engine::Sprite;
using engine::Texture;

Sprite& MakeWholeSprite(Texture& texture) {
  return *new Sprite(&texture, {0, 0, texture.GetSize().x, texture.GetSize().y});
}

Sprite* WebImageCacheManager::LoadCacheSprite(const std::string& url) {
  if (Sprite* sprite = sprites.Find(url)) return sprite;
  Texture* texture = textures.Find(url);
  if (!texture) return nullptr;
  Sprite& sprite = MakeWholeSprite(*texture);
  CacheSprite(url, sprite);
  return &sprite;
}

Texture* WebImageCacheManager::LoadCacheTexture2D(const std::string& url) {
  if (Texture* texture = textures.Find(url)) return texture;
  const Sprite* sprite = sprites.Find(url);
  Texture* texture = sprite ? sprite->GetTexture().Get() : nullptr;
  if (texture) CacheTexture2D(url, *texture);
  return texture;
}

void WebImageCacheManager::ClearMemory() {
  sprites.Clear();
  textures.Clear();
}

std::filesystem::path WebImageCacheManager::GetCachePath(const std::string& url) {
  // The hash gives a file name without the slashes and other characters of an address.
  return engine::Device::GetDataFolder() / CacheDirectory / engine::GetMd5(url);
}

void WebImageCacheManager::DeleteCacheDir() {
  std::error_code ignored;
  // With the error code argument, a file system error doesn't throw.
  std::filesystem::remove_all(engine::Device::GetDataFolder() / CacheDirectory, ignored);
}

}  // namespace racer::ui
