#pragma once

#include <functional>

#include "engine/camera/camera_blender.h"
#include "engine/effects/particle_system.h"
#include "engine/scene/transform.h"
#include "engine/tween/tween.h"
#include "proto/battle_response.pb.h"
#include "race/units/unit_data.h"
#include "race/units/unit_effect.h"
#include "race/units/unit_operate.h"
#include "race/units/unit_tips.h"

namespace racer::athletes {
class AthleteTraitTip;
}
namespace racer::core {
class AudioListenerEntity;
}

namespace racer::race {

class AthletePowerTip;
class HeadLabel;
class AthleteSkillSliderTip;
class EmojiInfo;
struct AthleteUnitFullData;

// The scene object of a unit. The frame engine moves and rotates it; the model is a child of its
// `content`.
class UnitMono : public engine::Component {
 public:
  int UnitId = 0;

  engine::Transform& GetBaseTransform() const { return *baseTransform; }
  engine::Transform& GetContent() const { return *content; }
  void ShowEmoji(int emojiId);

 protected:
  engine::Ref<engine::Transform> baseTransform, content;
  engine::Ref<EmojiInfo> emojiInfo;

 private:
  BOOST_DESCRIBE_CLASS(UnitMono, (Component), (), (baseTransform, content, emojiInfo), ())
};

class InteractUnitMono : public UnitMono {
  BOOST_DESCRIBE_CLASS(InteractUnitMono, (UnitMono), (), (), ())
};

// An athlete's scene object, with the points that cameras follow, the widgets over its head and its
// effects.
class AthleteUnitMono : public UnitMono {
 public:
  bool ShowRacePower = false;

  engine::Transform& GetCameraFollow() const { return *cameraFollow; }
  engine::Transform& GetHeadTop() const { return *headTop; }
  engine::SceneObject& GetPlayerTag() const { return *playerTag; }
  engine::SceneObject& GetPlayerName() const { return *playerName; }
  engine::SceneObject& GetSweatEffect() const { return *sweatEffect; }
  athletes::AthleteTraitTip& GetTraitTip() const { return *traitTip; }
  AthleteSkillSliderTip& GetSkillSliderTip() const { return *skillSliderTip; }
  AthletePowerTip& GetPowerTip() const { return *powerTip; }
  HeadLabel& GetHeadLabel() const { return *headLabel; }

  void Setup(int modelId);
  void SetHeadTop(AthleteRunner& model);
  // Moves the widgets from above the head to this position. A hat that loads later does not raise
  // them.
  void PlaceHeadTop(engine::Vector3 localPosition);
  void SetPlayerListener();
  void ShowPlayerTag();
  void HidePlayerTag();
  void ShowPlayerName(const std::string& name);
  void SetTraitView(int traitType);
  // The power rating is only shown before the start.
  void HideRacePower();
  void CameraImpulse();
  void UpdateUnitTips(const response::UnitState& unitState);
  void OnEffectTrigger(const response::SkillAndBuffState& state);
  void OnEffectOperate(const response::SkillAndBuffState& state,
                       const AthleteUnitFullData& fullData);
  void EffectTriggerTip(const response::SkillAndBuffState& state);
  void HideAllEffect();
  void StopAllAnim();
  void DoLandingAnim(AthleteRunner& model);
  // Whether the athlete is in the air before its landing.
  bool IsFalling() const;
  // Lets the athlete run on to the target beyond the finish line.
  void DoExistAnim(engine::Vector3 target, float runTime, std::function<void()> complete);
  // Skips to the end of DoExistAnim.
  void EndExistAnim();
  void DoModelScaleAnim();

  void OnLateUpdate() override { RaiseAboveHat(); }

 private:
  void RaiseAboveHat();

  engine::Ref<core::AudioListenerEntity> listener;
  engine::Ref<engine::Transform> cameraFollow, headTop, effectContent;
  engine::Ref<engine::CameraImpulse> cameraImpulse;
  engine::Ref<engine::SceneObject> playerTag, playerName, sweatEffect;
  engine::Ref<HeadLabel> headLabel;  // parent of the widgets below
  engine::Ref<AthletePowerTip> powerTip;
  engine::Ref<athletes::AthleteTraitTip> traitTip;
  engine::Ref<AthleteSkillSliderTip> skillSliderTip;
  engine::Ref<engine::ParticleSystem> triggerEffect;  // plays when an item takes effect
  UnitTips unitTips;
  UnitEffect unitEffect;
  UnitOperate unitOperate;
  engine::Tween landingAnim, modelScaleAnim, exitAnimTween, exitBodyTween;
  engine::Ref<AthleteRunner> hatWearer;  // null once the widgets are above its hat

  BOOST_DESCRIBE_CLASS(AthleteUnitMono, (UnitMono), (), (),
                       (listener, cameraFollow, headTop, cameraImpulse, playerTag, playerName,
                        sweatEffect, headLabel, powerTip, traitTip, skillSliderTip, triggerEffect))
};

}  // namespace racer::race
