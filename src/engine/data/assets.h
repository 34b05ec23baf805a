#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <typeinfo>
#include <vector>

#include "engine/base/object.h"

// Assets as objects, found by name and loaded once: FindAsset<Sprite>("icon_coins"). A template's
// field of type Ref<Sprite> takes the same names. Each class of assets says in its .cpp how one is
// loaded, in one of two ways:
//   RACER_ASSET(Sprite, &LoadSprite);            // Sprite* LoadSprite(std::string_view name)
//   RACER_FILE_ASSET(Texture, &DecodeTexture);   // the name is that of a file under assets/
//   std::function<Texture*()> DecodeTexture(const std::string& bytes);
// The second way spares the main thread: decoding runs on a worker, and only the function that it
// returns on the main thread.
namespace racer::engine {

// An asset that is there or on its way; all who load the same one share it.
class AssetHandle : public std::enable_shared_from_this<AssetHandle> {
 public:
  using Action = std::function<void(AssetHandle&)>;

  bool IsDone() const { return isDone; }
  // Null until it is done, and when the file is damaged.
  template <class T>
  T* Get() const {
    return dynamic_cast<T*>(asset.Get());
  }
  // Called once from the main loop, in the order in which they came, also when it is done already;
  // not at all when everybody has released it before.
  void OnDone(Action action);
  // Once for each load. The last one frees what came from a file, unless FindAsset gave it out too.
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

// Null when there is none of that name. Kept until it is destroyed or the engine ends.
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

// Without loading it.
bool HasLoaded(const std::type_info& type, std::string_view name);
template <class T>
bool HasLoaded(std::string_view name) {
  return HasLoaded(typeid(T), name);
}
// Gives FindAsset one that was made ahead of time. It ends when there is one by now.
void KeepAsset(const std::type_info& type, std::string_view name, Object& asset);
template <class T>
void KeepAsset(std::string_view name, T& asset) {
  KeepAsset(typeid(T), name, asset);
}

// Loads without holding up the frame. When there is no such asset, `failed` runs before the call
// returns, and there is no handle.
std::shared_ptr<AssetHandle> LoadAsset(const std::type_info& type, std::string_view name,
                                       AssetHandle::Action done = nullptr,
                                       const std::function<void()>& failed = nullptr);
template <class T>
std::shared_ptr<AssetHandle> LoadAsset(std::string_view name, AssetHandle::Action done = nullptr,
                                       const std::function<void()>& failed = nullptr) {
  return LoadAsset(typeid(T), name, std::move(done), failed);
}

// After files were replaced: whoever asks from now on gets the new ones; what is in use stays.
void ReloadAssets();

// A file as it is: tables, texts, notes.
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
