#pragma once

#include <optional>

#include "core/dialog/dialog.h"
#include "engine/text/text.h"
#include "engine/ui/appearance.h"
#include "progression/guide/guide_screens.h"

namespace racer::progression {

class CommonGuidePointer;
class RaisedTarget;

// Blocks all touches except those on its target, for as long as the target can be pressed. While
// the target is disabled or covered, shows and blocks nothing. Closes when the target's screen is
// gone, so that the player is never locked in. During a race, blocks nothing.
class CommonGuideDialog : public core::Dialog<CommonGuideDialogContext> {
 public:
  void Show() override;
  // Called when the player has completed the step.
  void OnPositiveClick();
  // The point on the screen where it waits for a tap, or nullopt while it does not accept one.
  std::optional<engine::Vector2> GetPlace() const;
  // The back key goes to the screen below.
  bool IsTransient() const override { return true; }

  void OnLateUpdate() override;
  void OnDestroyed() override;

 private:
  void Listen();
  bool AcceptsTaps() const;
  bool IsNoticed() const;
  bool IsScreenGone() const;
  bool IsTargetReady() const;
  static bool IsCovered(const engine::Canvas& own);
  void SetClickLayer();
  void Refresh();
  engine::Rect GetTargetArea() const;
  void PlaceHand();
  void PlaceText();
  std::vector<engine::Rect> GetSubjects() const;

  engine::Ref<engine::SceneObject> content;
  engine::Ref<engine::Graphic> shade;
  engine::Ref<engine::RectTransform> handClickTrans;
  engine::Ref<engine::Canvas> handCanvas;
  // Closer than this to the right or bottom edge, the hand is turned to stay visible.
  engine::Vector2 avoidRect{0};
  engine::Ref<engine::RectTransform> textGuide;
  engine::Ref<engine::Text> guideLabel;
  engine::Ref<engine::SceneObject> coach, continueText;

  bool showing = false;
  bool isTouched = false;         // the last touch was meant for this guide
  engine::Appearance appearance;  // of the content
  bool hasTarget = false;
  engine::Ref<core::Dialog<>> below;  // the dialog that a guide without a target explains
  bool hasBelow = false;
  engine::Ref<RaisedTarget> raised;
  engine::Ref<CommonGuidePointer> pointer;

  BOOST_DESCRIBE_CLASS(CommonGuideDialog, (Dialog<CommonGuideDialogContext>), (), (),
                       (content, shade, handClickTrans, handCanvas, avoidRect, textGuide,
                        guideLabel, coach, continueText))
};

}  // namespace racer::progression
