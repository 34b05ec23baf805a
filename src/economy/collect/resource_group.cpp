/*
 * Fills a container with the resource counters that a page is configured to show. The page is
 * either found from the object's own name and those of its parents at creation, or passed to
 * UpdateView(). Both ways end in LoadResources(), which takes one counter per type from a pool.
 */
#include "economy/collect/resource_group.h"

#include <boost/algorithm/string/replace.hpp>

#include "economy/resources/source_manager.h"
#include "engine/base/find_value.h"
#include "net/config/boot_config_manager.h"

namespace racer::economy {

RACER_COMPONENT(ResourceGroup);

namespace {

const net::ResUiItemCfg* FindRow(const std::string& pageName) {
  const auto& rows = net::BootConfigManager::Resource->ResUiCfg;
  return engine::FindValue(rows, pageName);
}

}  // namespace

void ResourceGroup::OnCreated() {
  for (const engine::SceneObject* at = &GetObject(); autoCreate && at; at = at->GetParent()) {
    // Instantiated objects carry a suffix, so "Shop(Clone)" must be reduced to "Shop" to match a
    // row. The nearest object with a row wins.
    const std::string name = boost::replace_all_copy(at->GetName(), "(Clone)", "");
    if (FindRow(name)) return UpdateView(name);
  }
}

void ResourceGroup::UpdateView(const std::string& pageName) {
  // A page without a row leaves the current counters as they are.
  if (const auto* row = FindRow(pageName)) LoadResources(row->ResourceTypes, row->ShowAdd == 1);
}

void ResourceGroup::LoadResources(const std::vector<core::ResType>& types, bool showAdd) {
  if (!instantiatePool) instantiatePool.emplace(prefab->GetComponent<ResourceUIUpdater>());
  const auto counters = instantiatePool->InstantiateAll(static_cast<int>(types.size()), *container);
  for (std::size_t i = 0; i < counters.size(); ++i) {
    // A counter gets no source if the page does not ask for one or none is found for the type.
    const pb::ItemResSource* source =
        showAdd ? ResSourceHandler::GetSourceDefault(static_cast<std::int32_t>(types[i])) : nullptr;
    counters[i]->Setup(types[i], source ? std::optional(*source) : std::nullopt);
  }
}

}  // namespace racer::economy
