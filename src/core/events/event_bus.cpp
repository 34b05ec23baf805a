/*
 * Applies RACER_COMPONENT to the bus service and to the singleton that links to it.
 */
#include "core/events/event_bus.h"

namespace racer::core {

RACER_COMPONENT(EngineEventBus);
RACER_COMPONENT(EventBusObj);

}  // namespace racer::core
