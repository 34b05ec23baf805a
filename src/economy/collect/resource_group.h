#pragma once

#include <optional>

#include "economy/collect/resource_ui_updater.h"
#include "ui/pools/instantiate_pool.h"

namespace racer::economy {

// The bar of balances on a screen. Its contents come from the row of ResUiCfg that is named like
// this object or one of its ancestors.
class ResourceGroup : public engine::Component {
 public:
  // Switches to another row of the table. Does nothing if there is no such row.
  void UpdateView(const std::string& pageName);
  void LoadResources(const std::vector<core::ResType>& types, bool showAdd);

  void OnCreated() override;

 private:
  engine::Ref<engine::SceneObject> container;
  engine::Ref<engine::SceneObject> prefab;  // a ResourceUIUpdater
  bool autoCreate = true;                   // if false, it waits for UpdateView()
  std::optional<ui::InstantiatePool<ResourceUIUpdater>> instantiatePool;

  BOOST_DESCRIBE_CLASS(ResourceGroup, (Component), (), (), (container, prefab, autoCreate))
};

}  // namespace racer::economy
