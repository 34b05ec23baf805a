#pragma once

#include "economy/collect/collect_item.h"
#include "economy/collect/collector_info.h"
#include "engine/base/ordered_map.h"
#include "engine/base/singleton.h"
#include "ui/pools/instantiate_pool.h"

namespace racer::economy {

class ICollectUIUpdater;

// Makes the icons of gains and sends them on their way. A scene in which they fly has one; without
// one counters just change.
class CollectAnimHelper : public engine::MonoSingleton<CollectAnimHelper> {
 public:
  // From 1 to 15 icons, the more the larger the gain. The target counts when the first one lands.
  void ShowCollectItems(const CollectorInfo& info, ICollectUIUpdater& target);

 private:
  using Pool = ui::InstantiatePool<CollectItem>;
  struct Flight;

  // Items may have an icon of their own: CollectItem/CollectItem_201.
  Pool& GetPool(core::ResType type);
  engine::Vector3 GetMiddleOfScreen() const;
  void OnLanded(Flight& flight, CollectItem& item, int index);

  engine::OrderedMap<core::ResType, Pool> CollectPoolDict;

  BOOST_DESCRIBE_CLASS(CollectAnimHelper, (Component), (), (), ())
};

}  // namespace racer::economy
