/*
 * Declares the dialog that reveals an introduction step by step and keeps its running animations
 * so that they can be stopped.
 */
#pragma once

#include "core/dialog/dialog.h"
#include "engine/text/text.h"
#include "progression/guide/guide_screens.h"

namespace racer::progression {

class GameIntroductionDialog : public core::Dialog<GameIntroductionCtx> {
 public:
  void Show() override;
  // Does nothing until all images have appeared.
  void ClickClose();
  // Reports the event as handled even while closing is still refused, so the back key cannot skip
  // the images.
  bool HandleBackEvent() override;
  void OnDestroyed() override;

 private:
  void ShowAnim(int index);
  void ShowPage(int number);
  void ShowArrows(int index);

  engine::Ref<engine::Text> title;
  engine::Ref<engine::RectTransform> ribbon, continueText;
  float playTime = 0.4f;       // seconds per image
  float intervalTime = 0.25f;  // seconds between images
  // Parents of the pictures: ShowArrows needs two entries and ShowPage three, and `at` throws if
  // one is missing.
  std::vector<engine::Ref<engine::SceneObject>> arrowContent, introContent;

  engine::Tween animSequence;
  std::vector<engine::Tween> anims;
  bool animComplete = false;

  BOOST_DESCRIBE_CLASS(GameIntroductionDialog, (Dialog<GameIntroductionCtx>), (ClickClose), (),
                       (title, ribbon, continueText, playTime, intervalTime, arrowContent,
                        introContent))
};

}  // namespace racer::progression
