/*
 * Runs one image request per loader object, from the settings to the image in its target. The
 * setters only fill fields; Start checks them, cancels the previous loader of the target and
 * enters this one in the list of running loaders. LoadImage then asks the memory cache and,
 * failing that, the download manager, which answers through OnLoadComplete or OnLoadFail. Success,
 * error and cancellation all end in Finish, which takes the loader off the list. Of the two sets
 * of pictures, the one with a show function decides whether a sprite or a texture is requested.
 */
#include "ui/images/web_image_loader.h"

#include <boost/algorithm/string/case_conv.hpp>

#include "engine/base/log.h"
#include "engine/effects/sprite_renderer.h"
#include "engine/net/url.h"
#include "engine/render/mesh_renderer.h"
#include "engine/ui/image.h"

namespace racer::ui {

using namespace engine;

namespace {

// The running loaders. This list keeps them alive until they finish.
std::vector<std::shared_ptr<WebImageLoader>>& GetRunningLoaders() {
  static std::vector<std::shared_ptr<WebImageLoader>> loaders;
  return loaders;
}

template <class List, class... Args>
void CallAll(const List& actions, const Args&... args) {
  // Iterates over a copy, because an action may add further actions to the same loader. Those are
  // not called in this round.
  for (const auto& action : List(actions)) Guard("web image", [&] { action(args...); });
}

// Expects a percent sign at this position and checks that two hexadecimal digits follow. At the
// end of the text the bounds check makes it false, as for "%4".
bool IsEscape(std::string_view text, std::size_t at) {
  const auto isDigit = [&](std::size_t i) {
    return i < text.size() && std::isxdigit(static_cast<unsigned char>(text[i]));
  };
  return isDigit(at + 1) && isDigit(at + 2);
}

std::string EscapeInvalid(std::string_view text) {
  std::string escaped;
  for (std::size_t i = 0; i < text.size(); ++i) {
    // Without the cast, bytes above 0x7F could be negative and would be formatted wrongly.
    const auto c = static_cast<unsigned char>(text[i]);
    // Valid escapes are kept, so escaping a text twice changes nothing more: "a b%20%" becomes
    // "a%20b%20%25". Characters outside ASCII are escaped byte by byte.
    const bool isMisplaced = c <= ' ' || c >= 0x7F ||
                             std::string_view("\"<>\\^`{|}").find(text[i]) != text.npos ||
                             (c == '%' && !IsEscape(text, i));
    isMisplaced ? escaped += fmt::format("%{:02X}", c) : escaped += text[i];
  }
  return escaped;
}

}  // namespace

std::optional<std::string> NormalizeWebAddress(std::string_view text) {
  const std::optional<engine::Url> url = ParseUrl(EscapeInvalid(text));
  if (!url || (url->scheme != "http" && url->scheme != "https")) return std::nullopt;
  // The caches and the downloaders compare addresses as plain strings, so different spellings of
  // one address must become equal. A secure address loses port 443 but keeps port 80. The target
  // keeps its case, because servers may distinguish it.
  const bool isUsualPort = url->port == (url->isSecure ? "443" : "80");
  return url->scheme + "://" + boost::to_lower_copy(url->host) +
         (isUsualPort ? "" : ":" + url->port) + url->target;
}

void WebImageLoader::CancelFor(int target) {
  const auto found = std::ranges::find_if(
      GetRunningLoaders(), [&](const auto& loader) { return loader->UniqueId == target; });
  // The copy of the pointer keeps the loader alive during the call, because Finish removes it from
  // the list. Id 0 stands for callbacks, which have no target in common and so never cancel each
  // other.
  if (target != 0 && found != GetRunningLoaders().end()) std::shared_ptr(*found)->ClearListener();
}

WebImageLoader& WebImageLoader::SetUrl(std::string value) {
  // Kept as given; Start replaces it with the normalized form.
  Url = std::move(value);
  Log("Url set : " + Url);
  return *this;
}

WebImageLoader& WebImageLoader::SetLoadingTransparent(bool value, float originAlpha) {
  LoadingTransparent = value;
  OriginAlpha = originAlpha;
  Log(fmt::format("Loading Transparent set : {} | {}", value, originAlpha));
  return *this;
}

WebImageLoader& WebImageLoader::SetCached(bool value) {
  Cached = value;
  Log(fmt::format("Cache enabled : {}", value));
  return *this;
}

WebImageLoader& WebImageLoader::SetEnableLog(bool value) {
  // Messages of setters called before this one are not logged, so it belongs at the front of the
  // chain.
  EnableLog = value;
  Log(fmt::format("Logging enabled : {}", value));
  return *this;
}

WebImageLoader& WebImageLoader::SetLoadingImage(Ref<Sprite> value) {
  sprites.loading = std::move(value);
  Log("Loading placeholder has been set.");
  return *this;
}
WebImageLoader& WebImageLoader::SetLoadingImage(Ref<Texture> value) {
  textures.loading = std::move(value);
  Log("Loading placeholder has been set.");
  return *this;
}
WebImageLoader& WebImageLoader::SetErrorImage(Ref<Sprite> value) {
  sprites.error = std::move(value);
  Log("Error placeholder has been set.");
  return *this;
}
WebImageLoader& WebImageLoader::SetErrorImage(Ref<Texture> value) {
  textures.error = std::move(value);
  Log("Error placeholder has been set.");
  return *this;
}

template <class T>
WebImageLoader& WebImageLoader::SetTarget(const Object* object, Pictures<T>& pictures,
                                          std::function<void(const Ref<T>&)> show,
                                          std::function<void(float)> fade, const char* name) {
  UniqueId = object ? object->GetInstanceId() : 0;
  // Both are cleared before one is set, because pictures is one of these two. Start and Error rely
  // on at most one show function being set.
  sprites.show = nullptr;
  textures.show = nullptr;
  pictures.show = std::move(show);
  setAlpha = std::move(fade);
  Log(fmt::format("Target set : {}", name));
  return *this;
}

WebImageLoader& WebImageLoader::Into(Image& uiImage, bool setNativeSize) {
  // Declared as std::function, because SetTarget deduces T from this argument too, which fails for
  // a bare lambda. The target is held as a Ref and checked on each call, because it may be
  // destroyed while the image loads.
  const std::function<void(const Ref<Sprite>&)> show = [target = Ref(&uiImage),
                                                        setNativeSize](const Ref<Sprite>& sprite) {
    if (!target) return;
    target->SetSprite(sprite);
    // Comes after SetSprite, because the native size is that of the current sprite. It applies to
    // placeholders as well, since they are shown through the same function.
    if (setNativeSize) target->SetNativeSize();
  };
  return SetTarget(
      &uiImage, sprites, show,
      [target = Ref(&uiImage)](float alpha) {
        if (target) target->SetAlpha(alpha);
      },
      "image");
}

WebImageLoader& WebImageLoader::Into(RawImage& rawImage, bool setNativeSize) {
  const std::function<void(const Ref<Texture>&)> show =
      [target = Ref(&rawImage), setNativeSize](const Ref<Texture>& texture) {
        if (!target) return;
        target->SetTexture(texture);
        if (setNativeSize) target->SetNativeSize();
      };
  return SetTarget(
      &rawImage, textures, show,
      [target = Ref(&rawImage)](float alpha) {
        if (target) target->SetAlpha(alpha);
      },
      "raw image");
}

WebImageLoader& WebImageLoader::Into(SpriteRenderer& spriteRenderer) {
  const std::function<void(const Ref<Sprite>&)> show =
      [target = Ref(&spriteRenderer)](const Ref<Sprite>& sprite) {
        if (target) target->sprite = sprite;
      };
  return SetTarget(
      &spriteRenderer, sprites, show,
      [target = Ref(&spriteRenderer)](float alpha) {
        if (target) target->color.a = alpha;
      },
      "sprite renderer");
}

WebImageLoader& WebImageLoader::Into(MeshRenderer& renderer) {
  const std::function<void(const Ref<Texture>&)> show =
      [target = Ref(&renderer)](const Ref<Texture>& texture) {
        if (target) target->GetOwnMaterial().texture = texture;
      };
  return SetTarget(
      &renderer, textures, show,
      [target = Ref(&renderer)](float alpha) {
        if (target) target->GetOwnMaterial().color.a = alpha;
      },
      "renderer");
}

WebImageLoader& WebImageLoader::Load(std::function<void(const Ref<Sprite>&)> loadAction) {
  // Without an object the id is 0, so this loader shows no placeholders and is not cancelled by a
  // later one. Without a fade function, SetLoadingTransparent has no effect.
  return SetTarget(nullptr, sprites, std::move(loadAction), nullptr, "action");
}
WebImageLoader& WebImageLoader::Load(std::function<void(const Ref<Texture>&)> loadAction) {
  return SetTarget(nullptr, textures, std::move(loadAction), nullptr, "action");
}

template <class List, class Value>
WebImageLoader& WebImageLoader::Add(List& actions, Value action, const char* name) {
  // An action equal to one already added is ignored, so it is called once, at its first position.
  if (std::ranges::find(actions, action) == actions.end()) {
    actions.push_back(std::move(action));
  }
  Log(fmt::format("On {} action set", name));
  return *this;
}

WebImageLoader& WebImageLoader::WithStartAction(Delegate<void()> action) {
  return Add(startActions, std::move(action), "start");
}
WebImageLoader& WebImageLoader::WithDownloadedAction(Delegate<void()> action) {
  return Add(downloadedActions, std::move(action), "downloaded");
}
WebImageLoader& WebImageLoader::WithLoadedSpriteAction(Action<Sprite> action) {
  return Add(sprites.loadedActions, std::move(action), "loaded");
}
WebImageLoader& WebImageLoader::WithLoadedTextureAction(Action<Texture> action) {
  return Add(textures.loadedActions, std::move(action), "loaded");
}
WebImageLoader& WebImageLoader::WithErrorAction(Delegate<void(const std::string&)> action) {
  return Add(errorActions, std::move(action), "error");
}
WebImageLoader& WebImageLoader::WithCancelAction(Delegate<void()> action) {
  return Add(cancelActions, std::move(action), "cancel");
}
WebImageLoader& WebImageLoader::WithEndAction(Delegate<void()> action) {
  return Add(endActions, std::move(action), "end");
}

void WebImageLoader::Start() {
  // The checks come before the loader enters the list. Error still calls the error and end
  // actions, and Finish then finds nothing to remove. The loader must be owned by a shared_ptr, as
  // Get returns it, because shared_from_this throws otherwise.
  if (Url.empty()) return Error("Url has not been set. Use 'load' function to set image url.");
  if (!sprites.show && !textures.show) {
    return Error(
        "WebLoaderType has not been set. Use 'into/download' function to set WebLoaderType.");
  }
  const std::optional<std::string> address = NormalizeWebAddress(Url);
  if (!address) return Error("Url is not correct.");
  Url = *address;
  // Must come before the loader is added to the list, or it could find and cancel itself.
  CancelFor(UniqueId);
  GetRunningLoaders().push_back(shared_from_this());
  Log("Start Working. Url = \n" + Url);
  CallAll(startActions);
  sprites.show ? LoadImage(sprites) : LoadImage(textures);
}

template <class T>
void WebImageLoader::LoadImage(Pictures<T>& pictures) {
  // With a hit in memory, SetImage restores the alpha within the same call, so the target isn't
  // seen hidden.
  if (LoadingTransparent && setAlpha) setAlpha(0);
  WebImageDownloadManager& downloads = WebImageDownloadManager::Instance();
  if constexpr (std::is_same_v<T, Sprite>) {
    if (const Ref<T> known = downloads.GetCache().LoadCacheSprite(Url))
      return OnLoadComplete(known);
    downloads.DownLoadSpriteFile(Url, *this, Cached);
  } else {
    if (const Ref<T> known = downloads.GetCache().LoadCacheTexture2D(Url)) {
      return OnLoadComplete(known);
    }
    downloads.DownLoadTexture2DFile(Url, *this, Cached);
  }
  // Shown only if the image has to be loaded. The answer comes in a later frame, so the
  // placeholder can't replace the image. SetImage also ends the transparency, because there is now
  // something to show.
  if (UniqueId != 0 && pictures.loading) SetImage(pictures, pictures.loading);
}

template <class T>
void WebImageLoader::SetImage(const Pictures<T>& pictures, const Ref<T>& image) {
  pictures.show(image);
  if (LoadingTransparent && setAlpha) setAlpha(OriginAlpha);
}

template <class T>
void WebImageLoader::Complete(const Pictures<T>& pictures, const Ref<T>& image) {
  // The downloaded actions run while the target still shows its old content, the loaded actions
  // once it shows the image. Images found in memory take this path too, so the downloaded actions
  // don't prove that a download took place.
  CallAll(downloadedActions);
  SetImage(pictures, image);
  CallAll(pictures.loadedActions, image);
  Finish();
}
void WebImageLoader::OnLoadComplete(const Ref<Sprite>& image) { Complete(sprites, image); }
void WebImageLoader::OnLoadComplete(const Ref<Texture>& image) { Complete(textures, image); }

void WebImageLoader::OnLoadFail(const std::string& errorMsg) {
  Error("Error while downloading the image : " + errorMsg);
}

void WebImageLoader::Error(const std::string& message) {
  if (EnableLog) LogError("[WebImageLoader] Error : " + message);
  CallAll(errorActions, message);
  // At most one of these two lines applies, and none if Start failed for lack of a target. The
  // error actions have already run by then, so the error image replaces what they may have set on
  // the target.
  if (UniqueId != 0 && sprites.show && sprites.error) SetImage(sprites, sprites.error);
  if (UniqueId != 0 && textures.show && textures.error) SetImage(textures, textures.error);
  Finish();
}

void WebImageLoader::ClearListener() {
  Log("ClearListener.");
  CallAll(cancelActions);
  WebImageDownloadManager& downloads = WebImageDownloadManager::Instance();
  // A loader implements both interfaces, and each call searches only the lists of its own type.
  // After both, no answer can reach this loader, while the download goes on for others and for the
  // caches.
  downloads.ClearSpriteCallback(*this);
  downloads.ClearTextureCallback(*this);
  Finish();
}

void WebImageLoader::Finish() {
  Log("Operation has been finished.");
  // The list may hold the last reference, so without this one the loader could be destroyed before
  // its end actions are called.
  const std::shared_ptr<WebImageLoader> self = shared_from_this();
  // Comes before the end actions, so that an action which starts a new loader for the same target
  // doesn't cancel this finished one.
  std::erase(GetRunningLoaders(), self);
  CallAll(endActions);
}

void WebImageLoader::Log(const std::string& text) const {
  if (EnableLog) LogInfo("[WebImageLoader] " + text);
}

}  // namespace racer::ui
