/*
 * Stateless helpers for units: limiting a position to a range, choosing the name to show, and
 * building the tweens for the landing before a race and the run beyond the finish. The tween
 * functions return their tween, so the caller decides how long to keep it and when to kill it.
 * DoLandingAnim moves only the unit's content and leaves its base transform to others, while
 * DoExistAnim moves the transform it is given.
 */
#include "race/units/unit_utils.h"

#include "engine/base/find_value.h"
#include "engine/math/random.h"
#include "engine/scene/transform.h"
#include "race/athlete/athlete_runner.h"
#include "race/effects/game_effect_manager.h"
#include "race/stage/path_fitter_tool.h"
#include "race/units/game_core_setting.h"
#include "race/units/unit_mono.h"
#include "race/units/unit_types.h"
#include "roster/model/anim_hero_anim.h"
#include "ui/items/res_display_handler.h"

namespace racer::race {

using engine::Ease;
using engine::Random;
using engine::Tween;
using engine::Vector3;

// With center (0, 0, 0), target (6, 0, 8) and range 5, the distance is 10 and the result is (3, 0,
// 4). Comparing squares saves a root. A target equal to the center returns early, so Normalize
// does not get a zero vector. The range must not be negative, because its square would hide the
// sign.
Vector3 UnitUtils::ClampPos(Vector3 center, Vector3 target, float offsetRange) {
  const Vector3 way = target - center;
  if (glm::dot(way, way) <= offsetRange * offsetRange) return target;
  return center + engine::Normalize(way) * offsetRange;
}

std::string UnitUtils::UnitName(CompetitionType battleType,
                                const response::AthleteInfo& athleteInfo,
                                const response::UserInfo& userInfo) {
  const auto& modes = net::BootConfigManager::Battle->BattleModeCfg;
  const auto* const mode = engine::FindValue(modes, battleType);
  // A mode that is missing from the config gives an empty name, not the athlete's name.
  if (!mode) return {};
  return mode->ShowPlayerName == 1 ? userInfo.name() : UnitAthleteName(athleteInfo);
}

// A name stored with the athlete goes first; without one, the display name of its model is used.
std::string UnitUtils::UnitAthleteName(const response::AthleteInfo& athleteInfo) {
  if (!athleteInfo.athletename().empty()) return athleteInfo.athletename();
  return ui::ResDisplayHandler::GetNameText(athleteInfo.athletemodelid());
}

Tween UnitUtils::DoExistAnim(engine::Transform& transform, Vector3 target, float runTime,
                             std::function<void()> complete) {
  // Both lambdas refer to the transform itself, so the tween must not run on after the transform
  // is gone. Each interpolated point goes through ExistMoveAnim, so the unit is fitted to the
  // ground at every step and not only at the target.
  Tween run = Tween::To(
      transform, [&transform] { return transform.GetPosition(); },
      [&transform](Vector3 position) { ExistMoveAnim(transform, position); }, target, runTime);
  return run.SetEase(Ease::Linear).OnComplete(std::move(complete));
}

void UnitUtils::ExistMoveAnim(engine::Transform& transform, Vector3 position) {
  transform.SetPosition(PathFitterTool::FitterToGround(GameCoreSetting::TileMapLayer, position));
}

namespace {

// Returns a random tilt to either side, in degrees.
float PickTilt() {
  // The size is 20 to 40 degrees and the sign is drawn separately, so a tilt is never close to
  // zero.
  const float degrees = Random::Shared().Range(20.0f, 40.0f);
  return Random::Shared().Value() > 0.5f ? degrees : -degrees;
}

constexpr float LandingTransition = 0.08f;  // fraction of the pose's length

}  // namespace

void UnitUtils::DoLandingSit(AthleteRunner& model) {
  if (model.RunType == RunType::None) model.anim->CrossFadeToSit(LandingTransition);
}

void UnitUtils::DoLandingIdle(AthleteRunner& model) {
  if (model.RunType == RunType::None) model.anim->CrossFadeToIdle(LandingTransition);
}

Tween UnitUtils::DoLandingAnim(UnitMono& unit, AthleteRunner& model) {
  constexpr float Lowest = 5, Highest = 8, FallSpeed = 12;
  engine::Transform& content = unit.GetContent();
  // The fall time follows from the height, which keeps the speed the same for all units: a height
  // of 6 takes 6 / 12 = 0.5 s.
  const float height = Random::Shared().Range(Lowest, Highest);
  // Both values must be read before the content is lifted, because the tweens end on them. A
  // second call while the content is still in the air would take that position for the ground.
  const Vector3 ground = content.GetPosition(), rest = content.GetLocalEuler();
  content.SetPosition(ground + Vector3(0, height, 0));
  const float tiltX = PickTilt(), tiltZ = PickTilt();
  // Scales both tilts by the same part, so the wobble keeps its axis. For a tiltX of 30,
  // tilt(-0.6) gives -18 degrees to the other side and tilt(0.3) gives 9 degrees back.
  const auto tilt = [&](float part) { return Vector3(part * tiltX, 0, part * tiltZ); };
  const float fall = height / FallSpeed;
  // The callbacks run later, when the model may already be gone, so they hold a Ref and test it
  // before use.
  const engine::Ref<AthleteRunner> runner(&model);

  Tween squash = engine::Sequence(unit)
                     .AppendCallback([runner] {
                       if (runner) DoLandingSit(*runner);
                     })
                     .Append(Tween::Scale(content, {1.2f, 0.8f, 1.2f}, 0.2f).SetEase(Ease::OutBack))
                     .Append(Tween::Scale(content, 1, 0.8f).SetEase(Ease::OutBack));
  // Takes 0.4 + 0.25 + 0.15 = 0.8 s. The change to the idle pose comes after 0.65 s, together with
  // the turn back to the rotation that the content had at the start.
  Tween wobble = engine::Sequence(unit)
                     .Append(Tween::LocalRotate(content, tilt(-0.6f), 0.4f).SetEase(Ease::OutSine))
                     .Append(Tween::LocalRotate(content, tilt(0.3f), 0.25f).SetEase(Ease::InSine))
                     .AppendCallback([runner] {
                       if (runner) DoLandingIdle(*runner);
                     })
                     .Append(Tween::LocalRotate(content, rest, 0.15f).SetEase(Ease::OutSine));
  return engine::Sequence(unit)
      .Append(Tween::MoveY(content, ground.y, fall).SetEase(Ease::Linear))
      .Join(Tween::LocalRotate(content, tilt(1), fall).SetEase(Ease::Linear))
      .Insert(0, squash)
      .Insert(0, wobble)
      .InsertCallback(fall, [&unit] {
        // Runs when the downward move ends. The effect gets the unit's own object, not the
        // content, which is the part that is lifted, tilted and scaled.
        GameEffectManager::Instance().ShowEffect("landing_dust", Vector3(0), &unit.GetObject());
      });
}

}  // namespace racer::race
