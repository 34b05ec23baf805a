/*
 * Controls what surrounds an athlete's model: the widgets above the head, the effects on the body,
 * and the landing, exit and scale animations. SetHeadTop ties the object to a model, choosing the
 * height of the widgets and the place where effects attach. Each animation has its own handle,
 * which is killed before a new one is stored, and those that change the same transform must stop
 * one another.
 */
#include "race/units/unit_mono.h"

#include "athletes/traits/athlete_trait_tip.h"
#include "core/audio/audio_listener_controller.h"
#include "engine/text/sprite_text.h"
#include "race/athlete/athlete_runner.h"
#include "race/units/core_data.h"
#include "race/units/emoji_info.h"
#include "race/units/head_label.h"
#include "race/units/head_widgets.h"
#include "race/units/unit_types.h"
#include "race/units/unit_utils.h"

namespace racer::race {

using engine::Tween;
using engine::Vector3;

RACER_COMPONENT(UnitMono);
RACER_COMPONENT(InteractUnitMono);
RACER_COMPONENT(AthleteUnitMono);

void UnitMono::ShowEmoji(int emojiId) {
  if (emojiInfo) emojiInfo->ShowEmoji(emojiId);
}

void AthleteUnitMono::Setup(int modelId) {
  traitTip->Setup();
  skillSliderTip->Setup();
  skillSliderTip->ModelId = modelId;
}

void AthleteUnitMono::SetHeadTop(AthleteRunner& model) {
  Vector3 place = headTop->GetLocalPosition();
  // Only the height is taken from the model, converted from world to model space. The sideways
  // position of the widgets stays as it was.
  place.y = model.GetTransform().ToLocal(model.headTop->GetTransform().GetPosition()).y;
  headTop->SetLocalPosition(place);
  effectContent = &model.boneBody->GetTransform();
  // Lets RaiseAboveHat add the hat's height later.
  hatWearer = &model;
}

void AthleteUnitMono::PlaceHeadTop(Vector3 localPosition) {
  headTop->SetLocalPosition(localPosition);
  // A place set by hand is final, so a hat that loads later must not raise it.
  hatWearer = nullptr;
}

// Moves the widgets above the hat, which loads after the athlete. The hat's height is only read
// once, because the hat moves with the head.
void AthleteUnitMono::RaiseAboveHat() {
  // While the height is 0, hatWearer is kept and a later call tries again. Once a hat of 0.3 is
  // there, widgets at 1.8 move to 2.1, and clearing hatWearer stops the next call from adding 0.3
  // again.
  const float height = hatWearer ? hatWearer->GetHatHeight() : 0;
  if (height <= 0) return;
  headTop->SetLocalPosition(headTop->GetLocalPosition() + Vector3(0, height, 0));
  hatWearer = nullptr;
}

void AthleteUnitMono::SetPlayerListener() {
  if (const auto ears = core::AudioListenerController::Instance()) ears->ActiveListener(*listener);
}

void AthleteUnitMono::ShowPlayerTag() { playerTag->SetActive(true); }
void AthleteUnitMono::HidePlayerTag() { playerTag->SetActive(false); }

void AthleteUnitMono::ShowPlayerName(const std::string& name) {
  playerName->SetActive(!name.empty());
  playerName->Require<engine::SpriteText>().SetText(name);
}

void AthleteUnitMono::SetTraitView(int traitType) {
  traitTip->SetTrait(traitType);
  // The trait is only prepared here; the tip stays hidden for now.
  traitTip->GetObject().SetActive(false);
}

void AthleteUnitMono::HideRacePower() {
  ShowRacePower = false;
  powerTip->HidePower(false);
}

void AthleteUnitMono::CameraImpulse() { cameraImpulse->Fire(); }

void AthleteUnitMono::UpdateUnitTips(const response::UnitState& unitState) {
  unitTips.UpdateTraitToast(unitState, *this);
  unitTips.UpdatePlayerSlider(unitState, *this);
}

// A state with any other flag changes nothing, so the effect stays from the begin flag to the end
// flag.
void AthleteUnitMono::OnEffectTrigger(const response::SkillAndBuffState& state) {
  if (state.stateflag() == StateBegins) unitEffect.ShowEffect(state, effectContent->GetObject());
  if (state.stateflag() == StateEnds) unitEffect.HideEffect(state);
}

void AthleteUnitMono::OnEffectOperate(const response::SkillAndBuffState& state,
                                      const AthleteUnitFullData& fullData) {
  unitOperate.UpdateOperateEffect(state, fullData);
}

void AthleteUnitMono::EffectTriggerTip(const response::SkillAndBuffState& state) {
  if (state.stateflag() == StateBegins) triggerEffect->Play();
}

void AthleteUnitMono::HideAllEffect() {
  traitTip->HideTrait();
  skillSliderTip->HidePlayerSlider();
  unitEffect.HideAllEffect();
  unitOperate.StopAllOperate();
  powerTip->HidePower(true);
  sweatEffect->SetActive(false);
}

void AthleteUnitMono::StopAllAnim() {
  // Kill stops an animation wherever it is, so content must be reset afterwards or it could stay
  // half moved or half scaled.
  for (Tween* anim : {&landingAnim, &exitAnimTween, &exitBodyTween, &modelScaleAnim}) anim->Kill();
  content->Reset();
}

void AthleteUnitMono::DoLandingAnim(AthleteRunner& model) {
  landingAnim.Kill();
  landingAnim = UnitUtils::DoLandingAnim(*this, model);
  headLabel->Hide();
}

bool AthleteUnitMono::IsFalling() const {
  // The height is checked too, because the animation may still be playing when the body is down.
  // At 0.005 the athlete already counts as landed.
  return landingAnim.IsPlaying() && content->GetLocalPosition().y > 0.01f;
}

// The base moves to the target while the content returns to scale 1 over the same time. A running
// scale animation has to stop, since it would write the same scale as exitBodyTween.
void AthleteUnitMono::DoExistAnim(Vector3 target, float runTime, std::function<void()> complete) {
  landingAnim.Kill();
  exitAnimTween.Kill();
  exitAnimTween = UnitUtils::DoExistAnim(*baseTransform, target, runTime, std::move(complete));
  exitBodyTween.Kill();
  exitBodyTween = Tween::Scale(*content, 1, runTime);
  modelScaleAnim.Kill();
}

void AthleteUnitMono::EndExistAnim() {
  // The caller's callback went to exitAnimTween, so the body is finished first and has its final
  // scale by the time the exit ends.
  exitBodyTween.Complete();
  exitAnimTween.Complete();
}

void AthleteUnitMono::DoModelScaleAnim() {
  constexpr float Step = 0.1f;
  modelScaleAnim.Kill();
  modelScaleAnim = engine::Sequence(*this);
  // Squashes and stretches the body in four steps of 0.1 seconds, 0.4 in all. The last step
  // returns to 1, so this animation leaves no lasting change of size.
  for (const Vector3& scale : {Vector3(1.6f, 0.5f, 1.6f), Vector3(0.7f, 1.4f, 0.7f),
                               Vector3(1.2f, 0.8f, 1.2f), Vector3(1)}) {
    modelScaleAnim.Append(Tween::Scale(*content, scale, Step));
  }
}

}  // namespace racer::race
