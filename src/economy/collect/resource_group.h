#pragma once

#include <optional>

#include "economy/collect/resource_ui_updater.h"
#include "ui/pools/instantiate_pool.h"

namespace racer::economy {

// The bar of balances that a screen needs. It stands anywhere below the screen's object, whose name
// is that of a row in the table of bars.
class ResourceGroup : public engine::Component {
 public:
  // Another row of the table; nothing changes when there is none.
  void UpdateView(const std::string& pageName);
  void LoadResources(const std::vector<core::ResType>& types, bool showAdd);

  void OnCreated() override;

 private:
  engine::Ref<engine::SceneObject> container;
  engine::Ref<engine::SceneObject> prefab;  // a ResourceUIUpdater
  bool autoCreate = true;                   // else it waits for UpdateView
  std::optional<ui::InstantiatePool<ResourceUIUpdater>> instantiatePool;

  BOOST_DESCRIBE_CLASS(ResourceGroup, (Component), (), (), (container, prefab, autoCreate))
};

}  // namespace racer::economy
