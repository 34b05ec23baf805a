/*
 * Declares the dialog that presents a season's settlement from its context. One sequence drives
 * everything from the first fade to the continue button, and the private methods each prepare or
 * append a part of it.
 */
#pragma once

#include "core/dialog/dialog.h"
#include "engine/tween/curve.h"
#include "modes/arena/arena_screens.h"

namespace racer::economy {
class RewardDisplayItem;
}
namespace racer::engine {
class CanvasGroup;
class Graphic;
class ParticleSystem;
class ScrollView;
}  // namespace racer::engine

namespace racer::modes {

class ArenaStageItem;

// The end of a season: the stage reached, its rewards, and the stage for the next season.
class ArenaSeasonEndDialog : public core::Dialog<ArenaSeasonEndDialogCtx> {
 public:
  void Show() override;
  void OnContinue();
  void OnDestroyed() override;

 protected:
  // Left empty because ShowReward animates the entrance itself, and a second animation would
  // interfere.
  void ShowAppearance() override {}

 private:
  // In seconds. Ten rewards thus take one second to appear.
  static constexpr float ShowRewardInterval = 0.1f;

  void PrepareAnimation();
  void ShowReward();
  void AppendRewards();
  // Shows the cell at this position of rewardDisplayList, which must be filled by then.
  void RewardAnim(std::size_t index);
  void AppendNewStage();
  void AppendContinue();

  engine::Ref<engine::CanvasGroup> bgCanvasGroup, wrappedSliderCanvas, rewardCanvas;
  engine::Ref<engine::RectTransform> titleText;
  engine::Ref<engine::RectTransform> rewardContent;
  engine::Ref<engine::ScrollView> scroll;
  engine::Ref<ArenaStageItem> arenaStageItem;
  // Has to be transparent in the scene, because PrepareAnimation doesn't reset it before the
  // flash.
  engine::Ref<engine::Graphic> whiteCover;
  engine::Ref<engine::ParticleSystem> uiParticle;
  engine::Ref<engine::RectTransform> continueObj;
  engine::Ref<engine::SceneObject> continueButton;
  engine::Ref<engine::SceneObject> rewardPrefab;  // a RewardDisplayItem
  engine::Curve animationCurve;                   // for the appearance of the badge

  // In the order of the settlement's rewards, one cell for each.
  std::vector<engine::Ref<economy::RewardDisplayItem>> rewardDisplayList;
  // Both are stopped in OnDestroyed. An additional animation that uses the dialog needs the same
  // care.
  engine::Tween rewardSeq, continueAnim;

  BOOST_DESCRIBE_CLASS(ArenaSeasonEndDialog, (Dialog<ArenaSeasonEndDialogCtx>), (OnContinue), (),
                       (bgCanvasGroup, wrappedSliderCanvas, rewardCanvas, titleText, rewardContent,
                        scroll, arenaStageItem, whiteCover, uiParticle, continueObj, continueButton,
                        rewardPrefab, animationCurve))
};

}  // namespace racer::modes
