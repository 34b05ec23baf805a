/*
 * Lights a dot for one athlete, whose model id is the key to both lookups. SetFashionRedDot
 * chooses the athlete, and each subscribed event then recomputes the state from the services
 * without reading the event itself.
 */
#include "athletes/dress_up/dress_up_red_dot.h"

#include "athletes/dress_up/athlete_dress_up.h"
#include "core/events/event_bus.h"
#include "core/services/context.h"
#include "economy/resources/source_manager.h"
#include "roster/athletes/athlete.h"

namespace racer::athletes {

RACER_COMPONENT(DressUpRedDot);

void DressUpRedDot::OnCreated() {
  core::Bus().Subscribe(engine::Bind<&DressUpRedDot::OnAdd>(this));
  core::Bus().Subscribe(engine::Bind<&DressUpRedDot::OnDel>(this));
  core::Bus().Subscribe(engine::Bind<&DressUpRedDot::OnTask>(this));
}

void DressUpRedDot::SetFashionRedDot(std::int32_t id) {
  // Ids of 0 or less are ignored, and the previous athlete stays.
  if (id <= 0) return;
  athleteId = id;
  Refresh();
}

void DressUpRedDot::Refresh() {
  const auto athlete = core::Context::Services<roster::Athlete>().Find(athleteId);
  // The dot keeps its last state if the athlete is not found.
  if (!athlete) return;
  const std::int32_t model = athlete->BasicInfo.ModelId;
  redDot->SetActive(core::Context::Services<economy::SourceManager>().SkinTaskSourceRedDot(model) ||
                    core::Context::Services<AthleteDressUp>().NewDressUpRedDot(model));
}

}  // namespace racer::athletes
