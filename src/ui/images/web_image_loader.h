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

// Shows an image from the web in one target: at once if it is in memory, otherwise in a later
// frame. A started loader keeps itself alive until it is done. A new loader for the same target
// cancels the previous loader.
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
  // Cancels the running loader of this target, if any.
  static void CancelFor(const engine::Object& target) { CancelFor(target.GetInstanceId()); }

  WebImageLoader& SetUrl(std::string value);
  // Hides the target until there is an image to show. Its alpha is then set to originAlpha.
  WebImageLoader& SetLoadingTransparent(bool value, float originAlpha);
  WebImageLoader& SetCached(bool value);  // whether to keep a copy on disk; true by default
  WebImageLoader& SetEnableLog(bool value);
  // Shown while loading, and after a failure. Textures are for targets that show textures.
  WebImageLoader& SetLoadingImage(engine::Ref<engine::Sprite> value);
  WebImageLoader& SetLoadingImage(engine::Ref<engine::Texture> value);
  WebImageLoader& SetErrorImage(engine::Ref<engine::Sprite> value);
  WebImageLoader& SetErrorImage(engine::Ref<engine::Texture> value);

  // Set the target. Only the last call counts.
  WebImageLoader& Into(engine::Image& uiImage, bool setNativeSize = false);
  WebImageLoader& Into(engine::RawImage& rawImage, bool setNativeSize = false);
  WebImageLoader& Into(engine::SpriteRenderer& spriteRenderer);
  WebImageLoader& Into(engine::MeshRenderer& renderer);  // sets the texture of its material
  WebImageLoader& Load(std::function<void(const engine::Ref<engine::Sprite>&)> loadAction);
  WebImageLoader& Load(std::function<void(const engine::Ref<engine::Texture>&)> loadAction);

  // Actions are called once, in the order in which they were added.
  WebImageLoader& WithStartAction(engine::Delegate<void()> action);
  WebImageLoader& WithDownloadedAction(engine::Delegate<void()> action);
  WebImageLoader& WithLoadedSpriteAction(Action<engine::Sprite> action);
  WebImageLoader& WithLoadedTextureAction(Action<engine::Texture> action);
  WebImageLoader& WithErrorAction(engine::Delegate<void(const std::string&)> action);
  WebImageLoader& WithCancelAction(engine::Delegate<void()> action);
  WebImageLoader& WithEndAction(engine::Delegate<void()> action);  // called however it ends

  void Start();
  // Cancels the loader.
  void ClearListener();

  void OnLoadComplete(const engine::Ref<engine::Sprite>& image) override;
  void OnLoadComplete(const engine::Ref<engine::Texture>& image) override;
  void OnLoadFail(const std::string& errorMsg) override;

 private:
  template <class T>
  struct Pictures {
    std::function<void(const engine::Ref<T>&)> show;  // set only for the type that the target shows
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
  int UniqueId = 0;  // the target's instance id; 0 if the target is a callback
  Pictures<engine::Sprite> sprites;
  Pictures<engine::Texture> textures;
  std::function<void(float)> setAlpha;
  bool LoadingTransparent = false, Cached = true, EnableLog = false;
  float OriginAlpha = 1;
  std::vector<engine::Delegate<void()>> startActions, downloadedActions, cancelActions, endActions;
  std::vector<engine::Delegate<void(const std::string&)>> errorActions;
};

// Returns the normalized form of a web address: scheme and host in lower case, invalid characters
// escaped. Returns nullopt if it is not an http or https address.
std::optional<std::string> NormalizeWebAddress(std::string_view text);

}  // namespace racer::ui
