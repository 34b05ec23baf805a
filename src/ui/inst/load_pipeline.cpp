#include "ui/inst/load_pipeline.h"

#include "engine/data/assets.h"

namespace racer::ui {

engine::Task<LoadPipeline::Template> LoadPipeline::LoadAsset(std::string address,
                                                             std::stop_token token) {
  if (token.stop_requested()) throw engine::TaskCanceled();
  if (const auto known = cacheDict.find(address); known != cacheDict.end()) co_return known->second;
  const engine::Completion<Template> loading =
      engine::RunBeside(InternalLoadAsset(address, std::move(token)));
  const std::optional<Template> loaded = co_await engine::WithTimeout(loading, timeout);
  if (!loaded) co_return nullptr;
  cacheDict[address] = *loaded;
  co_return *loaded;
}

engine::Task<LoadPipeline::Template> BundleLP::InternalLoadAsset(std::string address,
                                                                 std::stop_token token) {
  engine::Completion<Template> loaded;
  engine::AssetHandle::Action take = [loaded](engine::AssetHandle& asset) mutable {
    loaded.Set(asset.Get<engine::SceneObject>());
  };
  if (!engine::LoadAsset<engine::SceneObject>(address, std::move(take))) co_return nullptr;
  co_return co_await loaded.OrCanceled(std::move(token));
}

}  // namespace racer::ui
