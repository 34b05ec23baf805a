/*
 * Keeps a table of handles for each asset type and turns a name into an object, either at once
 * through FindAsset or in the background through LoadAsset. Both ways share the handle of a name,
 * so the first to finish supplies the object for both. The handle's holders and isKept decide how
 * long that object lives. Handles change without locks; only reading and decoding moves to a
 * worker.
 */
#include "engine/data/assets.h"

#include <map>
#include <typeindex>
#include <unordered_map>

#include "engine/base/find_value.h"
#include "engine/base/log.h"
#include "engine/data/asset_files.h"
#include "engine/data/files.h"
#include "engine/task/worker.h"

namespace racer::engine {

using Finish = std::function<Object*()>;
using Decode = Finish (*)(const std::string& bytes);

struct AssetClass {
  AssetLoader loader;
  std::map<std::string, std::shared_ptr<AssetHandle>, std::less<>> handles;

  std::shared_ptr<AssetHandle> GetHandle(std::string_view name) {
    std::shared_ptr<AssetHandle>& handle = handles[std::string(name)];
    // A finished handle without an asset, as after a failed read, is replaced rather than reset.
    // The next request tries again, while earlier callers keep the handle they have.
    const bool isGone = handle && handle->isDone && !handle->asset;
    if (!handle || isGone) handle = std::make_shared<AssetHandle>();
    return handle;
  }

  bool HasLoaded(std::string_view name) const {
    const auto known = handles.find(name);
    return known != handles.end() && known->second->asset;
  }

  Object* Find(std::string_view name) {
    if (HasLoaded(name)) {
      AssetHandle& known = *handles.find(name)->second;
      // The caller gets a raw pointer and never calls Release, so from now on other holders'
      // releases must not destroy the object.
      known.isKept = true;
      return known.asset.Get();
    }
    Object* asset = loader.load ? loader.load(name) : ReadNow(name);
    if (asset) Keep(name, *asset);
    return asset;
  }

  void Keep(std::string_view name, Object& asset) {
    const std::shared_ptr<AssetHandle> handle = GetHandle(name);
    // Must precede Finish, which destroys an object that has neither holders nor this mark. If a
    // background read is under way, this completes its handle and its waiting actions get this
    // object.
    handle->isKept = true;
    handle->Finish(&asset);
  }

  std::shared_ptr<AssetHandle> Load(std::string_view name, AssetHandle::Action done) {
    if (loader.load && !Find(name)) return nullptr;
    const auto file = loader.load ? std::nullopt : FindAssetFile(name);
    if (!loader.load && !file) return nullptr;
    std::shared_ptr<AssetHandle> handle = GetHandle(name);
    // Callers that come while others hold an unfinished handle join its read. With loader.load,
    // Find has already finished the handle, so the empty `file` is not dereferenced.
    if (!handle->isDone && handle->holders == 0) StartTask(Read(loader.decode, *file, handle));
    ++handle->holders;
    if (done) handle->OnDone(std::move(done));
    return handle;
  }

 private:
  // Failures of reading or decoding, exceptions included, are logged and become an empty function.
  static Finish ReadAndDecode(Decode decode, const std::filesystem::path& file) {
    try {
      const auto bytes = ReadFile(file);
      if (Finish finish = bytes ? decode(*bytes) : nullptr) return finish;
      LogError(file.string() + " is damaged");
    } catch (const std::exception& failure) {
      LogError(fmt::format("{}: {}", file.string(), failure.what()));
    }
    return nullptr;
  }

  Object* ReadNow(std::string_view name) const {
    const auto file = FindAssetFile(name);
    const Finish finish = file ? ReadAndDecode(loader.decode, *file) : nullptr;
    return finish ? finish() : nullptr;
  }

  // Parameters are values because the coroutine outlives the call that starts it. A failed read
  // still finishes the handle, with null, so waiting actions run.
  static Task<> Read(Decode decode, std::filesystem::path file,
                     std::shared_ptr<AssetHandle> handle) {
    Task<Finish> reading = OnWorker([decode, file] { return ReadAndDecode(decode, file); });
    const Finish finish = co_await reading;
    // Drops the result if FindAsset has loaded the asset in the meantime.
    if (!handle->isDone) handle->Finish(finish ? finish() : nullptr);
  }
};

namespace {

std::unordered_map<std::type_index, AssetClass>& Classes() {
  // Created on first use, because classes register during static initialization, whose order
  // across source files is not fixed.
  static std::unordered_map<std::type_index, AssetClass> classes;
  return classes;
}

AssetClass* FindClass(const std::type_info& type) { return FindValue(Classes(), type); }

// Destroys all assets when the engine stops, because they use its graphics and sound.
class AssetCache : public SystemOf<AssetCache> {
 public:
  void OnPhase(Phase) override {}
  void OnStop() override {
    Retire();
    for (const auto& handle : retired) Destroy(handle->Get<Object>());
  }
  // Only empties the tables: holders keep their old handles, and kept objects live on until
  // OnStop.
  void Retire() {
    for (auto& [type, assets] : Classes()) {
      for (auto& [name, handle] : std::exchange(assets.handles, {})) retired.push_back(handle);
    }
  }

 private:
  std::vector<std::shared_ptr<AssetHandle>> retired;
};
RACER_SYSTEM(AssetCache);

// The inner function copies the bytes, since the original string is gone when ReadAndDecode
// returns.
RACER_FILE_ASSET(TextAsset,
                 [](const std::string& bytes) { return [bytes] { return new TextAsset(bytes); }; });

}  // namespace

void AssetHandle::Finish(Object* loaded) {
  isDone = true;
  asset = loaded;
  // If all callers released the handle during the read, the result is discarded.
  if (holders > 0 || isKept) return PostActions();
  actions.clear();
  Destroy(asset);
}

void AssetHandle::OnDone(Action action) {
  actions.push_back(std::move(action));
  if (isDone) PostActions();
}

void AssetHandle::PostActions() {
  // One pending post serves all actions added before it runs.
  if (actions.empty() || std::exchange(isPosted, true)) return;
  Engine::Post([self = shared_from_this()] {
    // Reset before the actions run, so that one calling OnDone causes a new post.
    self->isPosted = false;
    for (const Action& action : std::exchange(self->actions, {})) {
      Guard("loaded asset", [&] { action(*self); });
    }
  });
}

void AssetHandle::Release() {
  // After two loads, the first Release leaves one holder and the second destroys the asset.
  // Surplus calls do nothing.
  if (holders == 0 || --holders > 0 || isKept) return;
  Destroy(asset);
}

bool RegisterAsset(const std::type_info& type, AssetLoader loader) {
  Classes()[type].loader = loader;
  return true;
}

Object* FindAsset(const std::type_info& type, std::string_view name) {
  AssetClass* assets = FindClass(type);
  return assets ? assets->Find(name) : nullptr;
}

void ReloadAssets() { AssetCache::Instance().Retire(); }

bool HasAsset(const std::type_info& type, std::string_view name) {
  AssetClass* assets = FindClass(type);
  if (!assets) return false;
  // For classes with loader.load this loads and keeps the asset; for file classes it only looks
  // for the file.
  return assets->loader.load ? assets->Find(name) != nullptr : FindAssetFile(name).has_value();
}

bool HasLoaded(const std::type_info& type, std::string_view name) {
  const AssetClass* const assets = FindClass(type);
  return assets && assets->HasLoaded(name);
}

void AddLoadedAsset(const std::type_info& type, std::string_view name, Object& asset) {
  AssetClass* const assets = FindClass(type);
  if (!assets || assets->HasLoaded(name)) return Destroy(&asset);
  assets->Keep(name, asset);
}

// `failed` runs before this returns, whereas `done` is posted. A damaged file counts as done, with
// a null asset.
std::shared_ptr<AssetHandle> LoadAsset(const std::type_info& type, std::string_view name,
                                       AssetHandle::Action done,
                                       const std::function<void()>& failed) {
  AssetClass* assets = FindClass(type);
  std::shared_ptr<AssetHandle> handle = assets ? assets->Load(name, std::move(done)) : nullptr;
  if (!handle) {
    LogError(fmt::format("There is no asset \"{}\"", name));
    if (failed) failed();
  }
  return handle;
}

}  // namespace racer::engine
