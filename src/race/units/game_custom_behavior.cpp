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
  const engine::Vector3 target =
      ChoosePlace(data.Data->UnitId, start + endDirection * RunDistance(data), endDirection);
  // Uses a speed of at least 1, because the speed of an athlete that never ran is 0.
  const float seconds = glm::distance(start, target) / std::max(data.Data->RunSpeed, 1.0f);
  data.Mono->DoExistAnim(target, seconds, [this, data] { RunComplete(data); });
}

// Returns the wanted place or, if somebody stands there, one beside or behind it. Athletes who
// finish in the same lane would otherwise stand inside each other.
engine::Vector3 DefaultUnitFinishAnim::ChoosePlace(int unitId, engine::Vector3 wanted,
                                                   engine::Vector3 endDirection) {
  constexpr float Room = 0.9f;  // meters
  const engine::Vector3 right = glm::cross({0, 1, 0}, endDirection);
  for (const float behind : {0.0f, 1.0f, 2.0f, 3.0f, 4.0f}) {
    for (const float beside : {0.0f, 0.5f, -0.5f, 1.0f, -1.0f}) {
      const engine::Vector3 place = wanted + (right * beside - endDirection * behind) * Room;
      const bool isTaken = std::ranges::any_of(places, [&](const auto& other) {
        return other.first != unitId && glm::distance(place, other.second) < Room;
      });
      if (!isTaken) return places[unitId] = place;
    }
  }
  return wanted;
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
