/*
 * Makes the most recently created instance the fallback target of the CollectorManager, with its
 * own object's position as the landing place.
 */
#include "economy/collect/default_updater.h"

#include "economy/collect/collector_manager.h"
#include "engine/scene/transform.h"

namespace racer::economy {

RACER_COMPONENT(DefaultUpdater);

engine::Vector3 DefaultUpdater::GetPosition() const { return GetTransform().GetPosition(); }
void DefaultUpdater::OnCreated() { CollectorManager::Instance().DefaultUpdater = this; }

}  // namespace racer::economy
