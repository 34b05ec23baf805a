#pragma once

#include "engine/base/singleton.h"
#include "engine/tween/tween.h"
#include "engine/ui/canvas.h"
#include "engine/ui/graphic.h"

namespace racer::core {

// Clouds that rise over the screen and off it again, while the race is being matched.
class TransitionCloud : public engine::MonoSingleton<TransitionCloud> {
 public:
  engine::Canvas& GetCanvas() const { return *canvas; }
  // Covers the screen after so many seconds; 0: at once.
  void Show(float animTime);
  // The action runs before they move on.
  void Hide(std::function<void()> prepareEnd = {});

  void OnCreated() override;

 private:
  float GetStop(const engine::Ref<engine::RectTransform>& area) const;

  engine::Ref<engine::Canvas> canvas;
  engine::Ref<engine::RectTransform> blockRect;  // keeps touches out while the clouds close
  engine::Ref<engine::RectTransform> cloudRect;
  // How far the clouds stand beyond the top of the screen when it is covered, when they have
  // drifted on, and when they are gone.
  engine::Ref<engine::RectTransform> areaFadeIn, areaSlowMove, areaFadeOut;
  engine::Tween inOutSeq;

  BOOST_DESCRIBE_CLASS(TransitionCloud, (Component), (), (),
                       (canvas, blockRect, cloudRect, areaFadeIn, areaSlowMove, areaFadeOut))
};

// Fades to white and back, on the way to another player's home.
class TransitionFade : public engine::MonoSingleton<TransitionFade> {
 public:
  // The action runs when all is white.
  void Show(std::function<void()> callback = {});
  // For what may take long: after a moment a button offers the way back. The back key is another.
  void LetGoBack(std::function<void()> goBack);
  // False when nothing is covered.
  bool HandleBackEvent();
  // Closes all dialogs. The action runs when all is white, before the picture comes back.
  void Hide(std::function<void()> prepareEnd = {});
  bool IsUnderWay() const { return block->IsActive() || animSeq.IsPlaying(); }

  void OnCreated() override;

 private:
  engine::Ref<engine::Canvas> canvas;
  engine::Ref<engine::Graphic> whiteImage;
  engine::Ref<engine::SceneObject> block;   // keeps touches out
  engine::Ref<engine::SceneObject> wayOut;  // with its button
  std::function<void()> onBack;
  engine::Tween animSeq, patience;

  BOOST_DESCRIBE_CLASS(TransitionFade, (Component), (HandleBackEvent), (),
                       (canvas, whiteImage, block, wayOut))
};

}  // namespace racer::core
