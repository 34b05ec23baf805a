/*
 * Turns a web address into a texture and a sprite and hands them to the waiting callbacks.
 * FindDownloader joins a request to a running download or starts a Download task, which awaits
 * LoadPicture: first the copy on disk, then the web. Reading, decoding and writing files go
 * through OnWorker, whereas the list of downloaders, the sweep counter and the creation of
 * textures stay in the manager's tasks. A finished download fills the memory cache before it
 * answers its callbacks, then leaves the list.
 */
#include "ui/images/web_image_download.h"

#include "engine/base/log.h"
#include "engine/data/files.h"
#include "engine/data/images.h"
#include "engine/data/preferences.h"
#include "engine/net/web_request.h"
#include "engine/task/worker.h"

namespace racer::ui {

using namespace engine;

RACER_COMPONENT(WebImageDownloadManager);

namespace {

constexpr int ShownSide = 512;  // pixels; larger images are scaled down, because avatars are small
constexpr std::uintmax_t LargestCache = 200 << 20;
constexpr std::uintmax_t SweepAfter = 20 << 20;  // how much the cache may grow between two sweeps

constexpr std::string_view DeleteCacheDirKey = "DeleteCacheDir";

// Halves width and height.
Picture Shrink(const Picture& picture) {
  // Integer division drops the last column or row of an odd side, so 5 x 3 becomes 2 x 1. Both
  // sides must be at least 2, or the result is empty.
  Picture half{picture.width / 2, picture.height / 2, {}};
  half.pixels.reserve(picture.pixels.size() / 4);
  const std::size_t row = 4 * static_cast<std::size_t>(picture.width);
  for (int y = 0; y < half.height; ++y) {
    for (int x = 0; x < 4 * half.width; ++x) {
      // Here x counts bytes, not pixels: x / 4 is the pixel and x % 4 its channel. For x = 5 the
      // offset in the row is 8 + 1 = 9, the second channel of source pixel 2.
      const std::uint8_t* const first =
          &picture.pixels[2 * static_cast<std::size_t>(y) * row + x / 4 * 8 + x % 4];
      // Averages a block of 2 x 2 pixels: this one, its right neighbour and the two below. The sum
      // is an int of at most 1020, so it cannot overflow, and the division rounds down.
      half.pixels.push_back((first[0] + first[4] + first[row] + first[row + 4]) / 4);
    }
  }
  return half;
}

std::optional<Picture> Decode(std::string_view body) {
  std::optional<Picture> picture = ReadPicture(body);
  const int limit = WebImageDownloadManager::LargestSide;
  if (picture && std::max(picture->width, picture->height) > limit) return std::nullopt;
  // 2048 x 1024 is halved twice, to 512 x 256. A side of 1 ends the loop, because halving it would
  // give 0: 2000 x 3 stops at 1000 x 1 and stays longer than ShownSide.
  while (picture && std::max(picture->width, picture->height) > ShownSide &&
         std::min(picture->width, picture->height) > 1) {
    picture = Shrink(*picture);
  }
  return picture;
}

std::optional<Picture> ReadCopy(const std::filesystem::path& path) {
  const std::optional<std::string> body = ReadFile(path, WebImageDownloadManager::LargestFile);
  std::optional<Picture> picture = body ? Decode(*body) : std::nullopt;
  std::error_code ignored;
  // The error code keeps remove from throwing when there is no copy, which is the usual case for a
  // new address.
  if (!picture) std::filesystem::remove(path, ignored);
  return picture;
}

// Downloads the file. On failure, throws an exception that names the reason.
Task<std::string> Fetch(std::string url) {
  constexpr float interval = WebImageDownloadManager::interval;
  // 20 / 0.25 gives 80 checks in a row without progress.
  constexpr int maxChecks = static_cast<int>(WebImageDownloadManager::RequestTimeOut / interval);
  WebRequest request = WebRequest::Get(std::move(url));
  request.SetTimeout(std::chrono::seconds(WebImageDownloadManager::TIME_OUT));
  request.SetSizeLimit(WebImageDownloadManager::LargestFile);
  request.Send();
  float lastProgress = 0;
  int stagnantChecks = 0;
  while (!request.IsDone()) {
    co_await Seconds(interval);
    const float progress = request.GetProgress();
    // Compares with the progress at the last reset, not at the last check, so that slow progress
    // adds up: at 0.06 per check, the second check sees 0.12 and resets the count.
    if (std::abs(progress - lastProgress) >= 0.1f) {
      lastProgress = progress;
      stagnantChecks = 0;
    } else if (++stagnantChecks == maxChecks) {
      throw std::runtime_error("no progress");
    }
  }
  if (request.GetResult() != WebResult::Success) throw std::runtime_error(request.GetError());
  co_return request.TakeBody();
}

Task<Picture> LoadPicture(std::string url, bool saveCache) {
  // Must be computed before url is moved into Fetch.
  const std::filesystem::path path = WebImageCacheManager::GetCachePath(url);
  Task<std::optional<Picture>> reading = OnWorker([path] { return ReadCopy(path); });
  std::optional<Picture> picture = co_await reading;
  if (picture) co_return std::move(*picture);

  Task<std::string> fetching = Fetch(std::move(url));
  std::string body = co_await fetching;
  // Counted here and not in the worker, so that the counter needs no lock. Nothing is counted if
  // no copy is to be kept.
  const bool isSweepDue =
      saveCache && WebImageDownloadManager::Instance().CountNewCopy(body.size());
  Task<std::optional<Picture>> decoding =
      OnWorker([path, saveCache, isSweepDue, body = std::move(body)] {
        std::optional<Picture> decoded = Decode(body);
        if (decoded && saveCache) WriteCacheFile(path, body);
        // Runs after the write, so that the new copy counts towards the limit, and even if
        // decoding failed, because CountNewCopy has already reset its counter.
        if (isSweepDue) RemoveOldestFiles(path.parent_path(), LargestCache);
        return decoded;
      });
  picture = co_await decoding;
  if (!picture) throw std::runtime_error("not a picture that can be shown");
  co_return std::move(*picture);
}

// Calls the waiting callbacks one by one, because each may remove others from the list.
template <class T, class Answer>
void AnswerAll(std::vector<Ref<IWebImageLoading<T>>>& waiting, Answer answer) {
  while (!waiting.empty()) {
    // Taken out of the list before the call, so each entry is answered at most once and a callback
    // may change the list.
    const Ref<IWebImageLoading<T>> next = waiting.front();
    waiting.erase(waiting.begin());
    if (next) Guard("web image", [&] { answer(*next); });
  }
}

template <class T>
void Remove(std::vector<Ref<IWebImageLoading<T>>>& from, const IWebImageLoading<T>& callbacks) {
  std::erase_if(from, [&](const Ref<IWebImageLoading<T>>& one) { return one == &callbacks; });
}

}  // namespace

void WebImageDownloadManager::OnCreated() {
  PersistentSingleton::OnCreated();
  // Deletes the copies on disk once per installation, because copies of an earlier installation
  // cannot be trusted.
  if (Preferences::GetInt(DeleteCacheDirKey) != 0) return;
  // The flag is saved after the deletion, so an interruption in between repeats the deletion
  // instead of skipping it.
  WebImageCacheManager::DeleteCacheDir();
  Preferences::SetInt(DeleteCacheDirKey, 1);
  Preferences::Save();
}

bool WebImageDownloadManager::CountNewCopy(std::uintmax_t size) {
  // Without a value no sweep has run since the start, so the first copy triggers one. After that,
  // copies of 8, 8 and 4 MiB add up to 20 MiB, and the third triggers the next.
  if (sinceSweep && (*sinceSweep += size) < SweepAfter) return false;
  sinceSweep = 0;
  return true;
}

WebImageDownloadManager::WebImageDownloader& WebImageDownloadManager::FindDownloader(
    const std::string& url, bool saveCache) {
  const auto found = std::ranges::find_if(
      downloaders, [&](const WebImageDownloader& one) { return one.url == url; });
  if (found != downloaders.end()) return *found;
  downloaders.push_back({url});
  // The iterator stays valid while other entries come and go, because this is a list. The caller
  // adds its callback only after this function returns, so Download must not finish before then.
  StartTask(*this, Download(std::prev(downloaders.end()), saveCache));
  return downloaders.back();
}

Task<> WebImageDownloadManager::Download(std::list<WebImageDownloader>::iterator downloader,
                                         bool saveCache) {
  const std::string url = downloader->url;
  std::string error;
  try {
    Task<Picture> loading = LoadPicture(url, saveCache);
    const Picture picture = co_await loading;
    // From here on, a new request for this address no longer finds this entry, whose callbacks are
    // about to be emptied.
    downloader->url.clear();
    const Ref<Texture> texture =
        &Texture::Create(picture.width, picture.height, PixelFormat::Rgba8,
                         std::as_bytes(std::span(picture.pixels)), TextureFilter::Mipmapped);
    const Ref<Sprite> sprite = &MakeWholeSprite(*texture);
    cache.CacheTexture2D(url, *texture);
    cache.CacheSprite(url, *sprite);
    AnswerAll(downloader->textures, [&](auto& waiting) { waiting.OnLoadComplete(texture); });
    AnswerAll(downloader->sprites, [&](auto& waiting) { waiting.OnLoadComplete(sprite); });
  } catch (const std::exception& failure) {
    error = failure.what();
  }
  if (!error.empty()) {
    LogInfo("Error while Receiving: " + error);
    downloader->url.clear();
    AnswerAll(downloader->textures, [&](auto& waiting) { waiting.OnLoadFail(error); });
    AnswerAll(downloader->sprites, [&](auto& waiting) { waiting.OnLoadFail(error); });
  }
  downloaders.erase(downloader);
}

void WebImageDownloadManager::ClearSpriteCallback(const IWebSpriteLoading& callbacks) {
  // Also searches downloaders that are answering right now, so a callback removed by another one
  // is no longer called.
  for (WebImageDownloader& downloader : downloaders) Remove(downloader.sprites, callbacks);
}

void WebImageDownloadManager::ClearTextureCallback(const IWebTexture2DLoading& callbacks) {
  for (WebImageDownloader& downloader : downloaders) Remove(downloader.textures, callbacks);
}

}  // namespace racer::ui
