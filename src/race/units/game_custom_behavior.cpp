#include "race/units/game_custom_behavior.h"

#include "core/events/event_bus.h"
#include "race/athlete/athlete_runner.h"
#include "roster/model/anim_hero_anim.h"

namespace racer::race {

void DefaultUnitFinishAnim::UnitFinishAnim(const AthleteUnitFullData& data,
                                           engine::Vector3 endDirection) {
  if (!data.Mono || !data.Model) return;
  data.Model->anim->Run();
  const engine::Vector3 start = data.Mono->GetBaseTransform().GetLocalPosition();
  const engine::Vector3 target = start + endDirection * RunDistance(data);
  // Uses a speed of at least 1, because the speed of an athlete that never ran is 0.
  const float seconds = glm::distance(start, target) / std::max(data.Data->RunSpeed, 1.0f);
  data.Mono->DoExistAnim(target, seconds, [this, data] { RunComplete(data); });
}

float DefaultUnitFinishAnim::RunDistance(const AthleteUnitFullData&) { return 5; }

void DefaultUnitFinishAnim::RunComplete(const AthleteUnitFullData& data) {
  RunCompleteAnim(data);
  if (data.Mono) data.Mono->DoModelScaleAnim();  // a bounce at the end
  data.Data->FinishAnimEnd = true;
  core::Bus().Publish(EventUnitFinishAnimEnd{data});
}

void DefaultUnitFinishAnim::RunCompleteAnim(const AthleteUnitFullData& data) {
  if (data.Model) data.Model->anim->Dance();
}

}  // namespace racer::race
