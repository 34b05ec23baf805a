#pragma once

#include <optional>

#include "core/dialog/dialog.h"
#include "engine/text/text.h"
#include "progression/guide/guide_screens.h"

namespace racer::progression {

class CommonGuidePointer;
class RaisedTarget;

// Keeps all touches from the screen but those on its target, as long as that can be pressed. While
// it can't, or something else covers it, nothing is shown and nothing kept out; and when the screen
// that it belongs to is gone, it goes too. So nobody is ever locked in.
class CommonGuideDialog : public core::Dialog<CommonGuideDialogContext> {
 public:
  void Show() override;
  // The player has done what was asked.
  void OnPositiveClick();
  // The point of the screen where it waits for a tap; none while it shows nothing.
  std::optional<engine::Vector2> GetPlace() const;
  // The back key is for the screen below.
  bool IsPassing() const override { return true; }

  void OnLateUpdate() override;
  void OnDestroyed() override;

 private:
  struct Area {
    engine::Vector2 center{0}, half{0};
  };

  void Listen();
  bool IsLeft() const;
  bool IsTargetReady() const;
  static bool IsCovered(const engine::Canvas& own);
  void SetClickLayer();
  void Refresh();
  Area GetTargetArea() const;
  void PlaceHand(const Area& target);
  void PlaceText(const Area& target);

  engine::Ref<engine::SceneObject> content;
  engine::Ref<engine::Graphic> shade;
  engine::Ref<engine::RectTransform> handClickTrans;
  engine::Ref<engine::Canvas> handCanvas;
  engine::Vector2 avoidRect{0};  // from the lower right corner: there the hand comes from elsewhere
  engine::Ref<engine::RectTransform> textGuide;
  engine::Ref<engine::Text> guideLabel;
  engine::Ref<engine::SceneObject> coach, continueText;

  bool showing = false;
  bool isTouched = true;  // the last finger went down here, not on a box above it
  bool hasTarget = false;
  engine::Ref<core::Dialog<>> below;  // what it speaks about when it points at nothing
  bool hasBelow = false;
  engine::Vector2 textPlace{0};
  engine::Ref<RaisedTarget> raised;
  engine::Ref<CommonGuidePointer> pointer;

  BOOST_DESCRIBE_CLASS(CommonGuideDialog, (Dialog<CommonGuideDialogContext>), (), (),
                       (content, shade, handClickTrans, handCanvas, avoidRect, textGuide,
                        guideLabel, coach, continueText))
};

}  // namespace racer::progression
