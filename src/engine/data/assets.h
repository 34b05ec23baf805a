#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <typeinfo>
#include <vector>

#include "engine/base/object.h"

// Assets as objects, found by name and loaded once: FindAsset<Sprite>("icon_coins"). Template
// fields of type Ref<Sprite> accept the same names. Each asset class registers its loader in its
// .cpp, in one of two ways:
//   RACER_ASSET(Sprite, &LoadSprite);            // Sprite* LoadSprite(std::string_view name)
//   RACER_FILE_ASSET(Texture, &DecodeTexture);   // the name is that of a file under assets/
//   std::function<Texture*()> DecodeTexture(const std::string& bytes);
// LoadAsset calls DecodeTexture on a worker thread, then the function that it returns on the main
// thread.
namespace racer::engine {

// An asset that is loaded or loading, shared by all callers that load it.
class AssetHandle : public std::enable_shared_from_this<AssetHandle> {
 public:
  using Action = std::function<void(AssetHandle&)>;

  bool IsDone() const { return isDone; }
  // Null until the asset is loaded, or if its file is damaged.
  template <class T>
  T* Get() const {
    return dynamic_cast<T*>(asset.Get());
  }
  // Runs the action once from the main loop, even if the asset is already loaded. Actions run in
  // the order in which they were added, or not at all if all callers release the asset first.
  void OnDone(Action action);
  // Call this once for each LoadAsset. The last call frees the asset if it was registered with
  // RACER_FILE_ASSET. Assets that FindAsset has returned stay loaded.
  void Release();

 private:
  friend struct AssetClass;

  void Finish(Object* loaded);
  void PostActions();

  Ref<Object> asset;
  std::vector<Action> actions;
  int holders = 0;
  bool isDone = false, isKept = false, isPosted = false;
};

// Loads the asset if necessary, and keeps it until the engine stops. Returns null if there is no
// such asset.
Object* FindAsset(const std::type_info& type, std::string_view name);
template <class T>
T* FindAsset(std::string_view name) {
  return static_cast<T*>(FindAsset(typeid(T), name));
}

bool HasAsset(const std::type_info& type, std::string_view name);
template <class T>
bool HasAsset(std::string_view name) {
  return HasAsset(typeid(T), name);
}

// Whether the asset is already loaded.
bool HasLoaded(const std::type_info& type, std::string_view name);
template <class T>
bool HasLoaded(std::string_view name) {
  return HasLoaded(typeid(T), name);
}
// Lets FindAsset return an asset that was created in advance. Destroys `asset` if an asset with
// this name is already loaded.
void AddLoadedAsset(const std::type_info& type, std::string_view name, Object& asset);
template <class T>
void AddLoadedAsset(std::string_view name, T& asset) {
  AddLoadedAsset(typeid(T), name, asset);
}

// Loads an asset without blocking the frame. If there is no such asset, calls `failed` and returns
// null.
std::shared_ptr<AssetHandle> LoadAsset(const std::type_info& type, std::string_view name,
                                       AssetHandle::Action done = nullptr,
                                       const std::function<void()>& failed = nullptr);
template <class T>
std::shared_ptr<AssetHandle> LoadAsset(std::string_view name, AssetHandle::Action done = nullptr,
                                       const std::function<void()>& failed = nullptr) {
  return LoadAsset(typeid(T), name, std::move(done), failed);
}

// Call this after files were replaced. Later requests load the new files. Assets in use do not
// change.
void ReloadAssets();

// The unchanged content of a text file.
class TextAsset : public Object {
 public:
  explicit TextAsset(std::string text) : text(std::move(text)) {}
  const std::string& GetText() const { return text; }

 private:
  std::string text;
};

struct AssetLoader {
  Object* (*load)(std::string_view name) = nullptr;
  std::function<Object*()> (*decode)(const std::string& bytes) = nullptr;
};
bool RegisterAsset(const std::type_info& type, AssetLoader loader);

#define RACER_ASSET(Class, loader)                                                            \
  [[maybe_unused]] static const bool registeredAsset##Class = ::racer::engine::RegisterAsset( \
      typeid(Class),                                                                          \
      {.load = [](std::string_view name) -> ::racer::engine::Object* { return (loader)(name); }})
#define RACER_FILE_ASSET(Class, decoder)                                                      \
  [[maybe_unused]] static const bool registeredAsset##Class = ::racer::engine::RegisterAsset( \
      typeid(Class),                                                                          \
      {.decode = [](const std::string& bytes) -> std::function<::racer::engine::Object*()> {  \
        return (decoder)(bytes);                                                              \
      }})

}  // namespace racer::engine
