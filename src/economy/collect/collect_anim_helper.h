#pragma once

#include "economy/collect/collect_item.h"
#include "economy/collect/collector_info.h"
#include "engine/base/ordered_map.h"
#include "engine/base/singleton.h"
#include "ui/pools/instantiate_pool.h"

namespace racer::economy {

class ICollectUIUpdater;

// Creates reward icons and flies them to their counter. Each scene that shows reward icons has a
// CollectAnimHelper. Without one, counters change without animation.
class CollectAnimHelper : public engine::MonoSingleton<CollectAnimHelper> {
 public:
  // Flies 1 to 15 icons to the target, more for a larger reward. The target starts counting when
  // the first icon lands.
  void ShowCollectItems(const CollectorInfo& info, ICollectUIUpdater& target);

 private:
  using Pool = ui::InstantiatePool<CollectItem>;
  struct Flight;

  // Uses the item's own template if there is one, such as CollectItem/CollectItem_201.
  Pool& GetPool(core::ResType type);
  engine::Vector3 GetMiddleOfScreen() const;
  void OnLanded(Flight& flight, CollectItem& item, int index);

  engine::OrderedMap<core::ResType, Pool> CollectPoolDict;

  BOOST_DESCRIBE_CLASS(CollectAnimHelper, (Component), (), (), ())
};

}  // namespace racer::economy
