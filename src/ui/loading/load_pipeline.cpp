#include "ui/loading/load_pipeline.h"

#include "engine/base/find_value.h"
#include "engine/data/templates.h"
#include "engine/task/completion.h"

namespace racer::ui {

engine::Task<LoadPipeline::Template> LoadPipeline::LoadAsset(std::string address,
                                                             std::stop_token token) {
  if (token.stop_requested()) throw engine::TaskCanceled();
  if (const Template known = engine::GetValue(cacheDict, address)) co_return known;
  const engine::Completion<Template> work =
      engine::RunConcurrently(InternalLoadAsset(address, std::move(token)));
  // Does not wait if the template is already loaded, because waiting could take a frame.
  if (!work.IsDone()) {
    engine::Task<std::optional<Template>> waiting = engine::WithTimeout(work, timeout);
    if (!co_await waiting) co_return nullptr;
  }
  co_return cacheDict[address] = work.Get();
}

engine::Task<LoadPipeline::Template> BundleLP::InternalLoadAsset(std::string address,
                                                                 std::stop_token) {
  co_return engine::FindTemplate(address);
}

}  // namespace racer::ui
