/*
 * Shows a carried bomb, counts down for the player who owns the carrier, and animates taps and
 * hand-overs. UpdateItem in the base class stores the data before it calls UpdateInternal, so the
 * countdown works from the last applied frame. Hand-overs run in moveTweener, which also tells
 * OperateToTrigger whether the bomb is still moving.
 */
#include "race/units/carry_bomb.h"

#include "engine/data/templates.h"
#include "engine/scene/copy.h"
#include "race/units/game_core_manager.h"
#include "race/units/game_core_setting.h"
#include "race/units/unit_types.h"

namespace racer::race {

using engine::Ease;
using engine::Tween;
using engine::Vector3;

RACER_COMPONENT(CarryBomb);

std::string CarryUnitUtil::GetAssetName(int modelId) {
  return modelId == static_cast<int>(InteractUnitType::Bomb) ? "CarryBomb" : "";
}

CarryUnit* CarryUnitUtil::Create(const response::CarryObject& data, engine::SceneObject* parent) {
  const auto* source =
      engine::FindTemplate<CarryUnit>("Race/objects/" + GetAssetName(data.modelid()));
  // Callers must expect null, which means that no template was found.
  return source ? &engine::Instantiate(*source, parent) : nullptr;
}

void CarryBomb::UpdateInternal() {
  const bool isPlayers = GameCoreManager::Instance().IsPlayerUnit(CarrierUnitId);
  tipText->GetObject().SetActive(isPlayers);
  if (!isPlayers) return;
  const float left = GameCoreSetting::FrameTimeSeconds() *
                     static_cast<float>(static_cast<int>(Data.endframe()) - UpdatedFrame);
  // With 100 ms frames and 35 frames left, left is 3.5, which picks color 1 and shows 4. The list
  // needs three colors, because at() throws on a missing index.
  tipText->SetColor(tipColor.at(left > 4 ? 2 : left > 2 ? 1 : 0));
  tipText->SetText(std::to_string(static_cast<int>(std::ceil(left))));
}

void CarryBomb::OperateToTrigger() {
  // A shake would compete with the hand-over for the bomb's position.
  if (moveTweener.IsPlaying()) return;
  Tween::RewindAll(GetObject());
  Tween::PunchPosition(*this, {0.25f, 0, 0}, 0.3f, 10, 1);
}

namespace {

// The added height is 0 at both ends and peaks at part 0.5, where 4 * (0.5 - 0.25) gives exactly
// height.
Vector3 Parabola(Vector3 start, Vector3 end, float height, float part) {
  return engine::Lerp(start, end, part) + Vector3(0, 4 * height * (part - part * part), 0);
}

}  // namespace

void CarryBomb::OnReceive(const AthleteUnitFullData& fromAthlete, const AthleteUnitFullData&) {
  constexpr float Height = 0.15f, Seconds = 0.35f;
  if (fromAthlete.Mono) {
    GetTransform().SetPosition(fromAthlete.Mono->GetBaseTransform().GetPosition());
  }
  moveTweener.Kill();
  moveTweener = Tween::Run(*this, 0.0f, 1.0f, Seconds, [this](float part) {
                  GetTransform().SetLocalPosition(
                      Parabola(GetTransform().GetLocalPosition(), Vector3(0), Height, part));
                }).SetEase(Ease::Linear);
}

void CarryBomb::OnDestroyed() {
  // The tween's callback captures this, so it must not outlive the bomb.
  moveTweener.Kill();
  Tween::KillAll(GetObject());
}

}  // namespace racer::race
