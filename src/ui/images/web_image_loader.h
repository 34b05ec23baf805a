#pragma once

#include <functional>
#include <optional>

#include "ui/images/web_image_download.h"

namespace racer::engine {
class Image;
class MeshRenderer;
class RawImage;
class SpriteRenderer;
}  // namespace racer::engine

namespace racer::ui {

// Brings one picture from the web to one place: from memory at once, else from disk or the web in a
// later frame. Set it up, start it and forget it. A new one for the same target ends the older one.
//
//   WebImageLoader::Get()->SetUrl(player.faceUrl).SetErrorImage(unknownFace).Into(*head).Start();
class WebImageLoader : public engine::Tracked,
                       public IWebSpriteLoading,
                       public IWebTexture2DLoading,
                       public std::enable_shared_from_this<WebImageLoader> {
 public:
  template <class T>
  using Action = engine::Delegate<void(const engine::Ref<T>&)>;

  static std::shared_ptr<WebImageLoader> Get() { return std::make_shared<WebImageLoader>(); }
  // Ends the one that is at work for this target, if any.
  static void CancelFor(const engine::Object& target) { CancelFor(target.GetInstanceId()); }

  WebImageLoader& SetUrl(std::string value);
  // The target is invisible until there is something to show, and has that opacity then.
  WebImageLoader& SetLoadingTransparent(bool value, float originAlpha);
  WebImageLoader& SetCached(bool value);  // whether a copy is kept on disk; it is unless told
  WebImageLoader& SetEnableLog(bool value);
  // Shown meanwhile, and after a failure. Textures are for targets that show textures.
  WebImageLoader& SetLoadingImage(engine::Ref<engine::Sprite> value);
  WebImageLoader& SetLoadingImage(engine::Ref<engine::Texture> value);
  WebImageLoader& SetErrorImage(engine::Ref<engine::Sprite> value);
  WebImageLoader& SetErrorImage(engine::Ref<engine::Texture> value);

  // One of these, the last one counts.
  WebImageLoader& Into(engine::Image& uiImage, bool setNativeSize = false);
  WebImageLoader& Into(engine::RawImage& rawImage, bool setNativeSize = false);
  WebImageLoader& Into(engine::SpriteRenderer& spriteRenderer);
  WebImageLoader& Into(engine::MeshRenderer& renderer);  // the texture of its material
  WebImageLoader& Load(std::function<void(const engine::Ref<engine::Sprite>&)> loadAction);
  WebImageLoader& Load(std::function<void(const engine::Ref<engine::Texture>&)> loadAction);

  // Each is called once, in the order in which they were added.
  WebImageLoader& WithStartAction(engine::Delegate<void()> action);
  WebImageLoader& WithDownloadedAction(engine::Delegate<void()> action);
  WebImageLoader& WithLoadedSpriteAction(Action<engine::Sprite> action);
  WebImageLoader& WithLoadedTextureAction(Action<engine::Texture> action);
  WebImageLoader& WithErrorAction(engine::Delegate<void(const std::string&)> action);
  WebImageLoader& WithCancelAction(engine::Delegate<void()> action);
  WebImageLoader& WithEndAction(engine::Delegate<void()> action);  // however it ends

  void Start();
  // Ends it without a picture.
  void ClearListener();

  void OnLoadComplete(const engine::Ref<engine::Sprite>& image) override;
  void OnLoadComplete(const engine::Ref<engine::Texture>& image) override;
  void OnLoadFail(const std::string& errorMsg) override;

 private:
  template <class T>
  struct Pictures {
    std::function<void(const engine::Ref<T>&)> show;  // only of the kind that the target shows
    engine::Ref<T> loading, error;
    std::vector<Action<T>> loadedActions;
  };

  static void CancelFor(int target);
  template <class T>
  WebImageLoader& SetTarget(const engine::Object* object, Pictures<T>& pictures,
                            std::function<void(const engine::Ref<T>&)> show,
                            std::function<void(float)> fade, const char* name);
  template <class List, class Value>
  WebImageLoader& Add(List& actions, Value action, const char* name);
  template <class T>
  void LoadImage(Pictures<T>& pictures);
  template <class T>
  void SetImage(const Pictures<T>& pictures, const engine::Ref<T>& image);
  template <class T>
  void Complete(const Pictures<T>& pictures, const engine::Ref<T>& image);
  void Error(const std::string& message);
  void Finish();
  void Log(const std::string& text) const;

  std::string Url;
  int UniqueId = 0;  // of the target; 0: a callback
  Pictures<engine::Sprite> sprites;
  Pictures<engine::Texture> textures;
  std::function<void(float)> setAlpha;
  bool LoadingTransparent = false, Cached = true, EnableLog = false;
  float OriginAlpha = 1;
  std::vector<engine::Delegate<void()>> startActions, downloadedActions, cancelActions, endActions;
  std::vector<engine::Delegate<void(const std::string&)>> errorActions;
};

// The one form of a web address that counts as its name: scheme and host in lower case, what may
// not stand in an address escaped. Nothing when it is no http or https address.
std::optional<std::string> NormalizeWebAddress(std::string_view text);

}  // namespace racer::ui
