#pragma once

#include "engine/base/singleton.h"
#include "engine/tween/tween.h"
#include "engine/ui/canvas.h"
#include "engine/ui/graphic.h"

namespace racer::core {

// Clouds that cover the screen during matchmaking.
class TransitionCloud : public engine::MonoSingleton<TransitionCloud> {
 public:
  engine::Canvas& GetCanvas() const { return *canvas; }
  // Covers the screen within animTime seconds; 0 means at once.
  void Show(float animTime);
  // prepareEnd runs before the clouds move away.
  void Hide(std::function<void()> prepareEnd = {});

  void OnCreated() override;

 private:
  float GetTargetY(const engine::Ref<engine::RectTransform>& area) const;

  engine::Ref<engine::Canvas> canvas;
  engine::Ref<engine::RectTransform> blockRect;  // blocks touches while the clouds cover the screen
  engine::Ref<engine::RectTransform> cloudRect;
  // Mark three positions of the clouds: where they cover the screen, where they drift to
  // afterwards, and where they have left it.
  engine::Ref<engine::RectTransform> areaFadeIn, areaSlowMove, areaFadeOut;
  engine::Tween inOutSeq;

  BOOST_DESCRIBE_CLASS(TransitionCloud, (Component), (), (),
                       (canvas, blockRect, cloudRect, areaFadeIn, areaSlowMove, areaFadeOut))
};

// Fades to white and back when the player visits another home or returns.
class TransitionFade : public engine::MonoSingleton<TransitionFade> {
 public:
  // The callback runs when the screen is white.
  void Show(std::function<void()> callback = {});
  // Lets the player cancel a long load by the back key, or by a button that appears after a moment.
  void OfferCancel(std::function<void()> goBack);
  // Handles the back key, which cancels the load if that was offered. Returns false if the screen
  // is not covered.
  bool HandleBackEvent();
  // Closes all dialogs. prepareEnd runs while the screen is still white.
  void Hide(std::function<void()> prepareEnd = {});
  bool IsUnderWay() const { return block->IsActive() || animSeq.IsPlaying(); }

  void OnCreated() override;

 private:
  engine::Ref<engine::Canvas> canvas;
  engine::Ref<engine::Graphic> whiteImage;
  engine::Ref<engine::SceneObject> block;   // blocks touches
  engine::Ref<engine::SceneObject> wayOut;  // contains the button to go back
  std::function<void()> onBack;
  engine::Tween animSeq, cancelDelay;

  BOOST_DESCRIBE_CLASS(TransitionFade, (Component), (HandleBackEvent), (),
                       (canvas, whiteImage, block, wayOut))
};

}  // namespace racer::core
