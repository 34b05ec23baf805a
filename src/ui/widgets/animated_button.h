#pragma once

#include "engine/tween/tween.h"
#include "engine/ui/image.h"
#include "engine/widgets/button.h"

namespace racer::ui {

enum class ClickSound { None, Confirm, Back };
BOOST_DESCRIBE_ENUM(ClickSound, None, Confirm, Back)

// The common interface of all kinds of buttons.
class IButton {
 public:
  virtual engine::Transform& GetTrans() const = 0;
  virtual engine::Vector2 GetButtonSize() const = 0;  // in canvas units
  virtual engine::TemplateEvent<>& GetOnClick() = 0;

 protected:
  ~IButton() = default;
};

// The button that all screens use. It shrinks while pressed and springs back, and can repeat a long
// click. It ignores accidental clicks: at the end of a drag, after a long click, while its loading
// mask is shown, and right after another click on any button. Drags are passed on to the
// surrounding list.
class AnimatedButton : public engine::Component,
                       public IButton,
                       public engine::PointerDownHandler,
                       public engine::PointerUpHandler,
                       public engine::PointerExitHandler,
                       public engine::PointerClickHandler,
                       public engine::PotentialDragHandler,
                       public engine::BeginDragHandler,
                       public engine::DragHandler,
                       public engine::EndDragHandler,
                       public engine::ScrollHandler {
 public:
  static constexpr float LongClickTriggerStart = 0.5f;      // seconds until the first long click
  static constexpr float LongClickTriggerInterval = 0.08f;  // seconds between further long clicks

  engine::TemplateEvent<> onClick, onLongClick;
  engine::TemplateEvent<> OnPointDown, OnPointUp;  // raised even if the button is not interactable

  engine::Transform& GetTrans() const override { return GetTransform(); }
  engine::Vector2 GetButtonSize() const override;
  engine::TemplateEvent<>& GetOnClick() override { return onClick; }

  bool IsInteractable() const { return interactable; }
  void SetInteractable(bool value);
  // The face from the style guide that its surface and label have while it is interactable.
  const std::string& GetFace() const { return face; }
  void SetFace(std::string value);

  // Whether click handlers should do nothing without a connection. The button itself does not check
  // it.
  bool OnlyHandleClickOnNetworkOK() const { return onlyHandleClickOnNetworkOK; }
  void SetOnlyHandleClickOnNetworkOK(bool value) { onlyHandleClickOnNetworkOK = value; }

  // The button's image, which is tinted, swapped and scaled. Without an image, the whole button is
  // scaled.
  engine::Graphic* GetBtnImage() const { return btnImage.Get(); }
  engine::Transform& GetAnimated() const;
  const engine::Ref<engine::Sprite>& GetNormalSprite() const { return normalSprite; }
  void SetNormalSprite(engine::Ref<engine::Sprite> value) { normalSprite = std::move(value); }

  void ShowLoadingMask() { SetLoadingMask(true); }
  void CloseLoadingMask() { SetLoadingMask(false); }
  bool IsShowingLoadingMask() const { return loadingMask && loadingMask->IsActive(); }
  // Ends the pressed look at once. The release is then not animated.
  void StopPressEffect();
  void ResetLongClick();
  // Whether all buttons ignore clicks, because a button was clicked a moment ago.
  static bool IsInputBlocked() { return static_cast<bool>(blockSeq); }
  // For dialogs that ask about a price. All buttons ignore clicks until the player has stopped
  // tapping for a moment, so that repeated taps confirm nothing.
  static void IgnoreEarlyTaps();

  void OnCreated() override;
  void OnEnabled() override { ShowIdle(); }
  void OnDisabled() override;
  void OnUpdate() override;

  void OnPointerDown(engine::PointerEvent& event) override;
  void OnPointerUp(engine::PointerEvent& event) override;
  void OnPointerExit(engine::PointerEvent& event) override;
  void OnPointerClick(engine::PointerEvent& event) override;
  void OnPotentialDrag(engine::PointerEvent& event) override;
  void OnBeginDrag(engine::PointerEvent& event) override;
  void OnDrag(engine::PointerEvent& event) override;
  void OnEndDrag(engine::PointerEvent& event) override;
  void OnScroll(engine::PointerEvent& event) override;

 private:
  void ShowIdle();
  void ShowPressed();
  void ShowReleased();
  void ShowFace();
  void SetTint(const engine::Color& color);
  void SetSprite(const engine::Ref<engine::Sprite>& sprite);
  void SetLoadingMask(bool isShown);
  void EndAnimation();
  void SetScale(const engine::Vector3& scale);
  engine::Tween ScaleTo(const engine::Vector3& scale, float seconds);
  void RaiseLongClick();
  bool WasDragged() const;
  static void BlockInput(float seconds);

  bool interactable = true;
  std::string face, disableFace, wornFace;
  bool colorTint = false;
  engine::Color normalColor{1, 1, 1, 1}, pressColor{0.78f, 0.78f, 0.78f, 1},
      disableColor{0.66f, 0.66f, 0.66f, 1};
  bool spriteSwap = false;
  engine::Ref<engine::Graphic> btnImage;
  engine::Ref<engine::Sprite> clickSprite, disableSprite;
  bool clickAnim = true;
  float overshoot = 1;  // strength of the press and release animations
  bool clickLoading = false;
  engine::Ref<engine::SceneObject> loadingMask;
  ClickSound clickSound = ClickSound::Confirm;  // not played if the click plays another sound
  bool quickClick = false;                      // its clicks block other buttons for a shorter time
  bool onlyHandleClickOnNetworkOK = false;
  bool longClickable = false;
  bool longClickActionEffect = false;  // a long click ends the pressed look

  static inline engine::Tween blockSeq;
  static inline bool ignoresEarlyTaps = false;
  engine::Tween btnSequence;
  engine::Ref<engine::Sprite> normalSprite;
  engine::Vector3 originScale{1};
  // The position at the original scale, and the position at the current scale.
  engine::Vector2 place{0}, shownPlace{0};
  engine::Vector2 dragDelta{0}, beginDragPosition{0}, currentDragPosition{0};
  float longClickTime = 0;
  bool isLongClick = false, isButtonDown = false, isPressEffectOver = false;
  bool isTooEarly = false;  // the press began while IgnoreEarlyTaps was in effect

  BOOST_DESCRIBE_CLASS(AnimatedButton, (engine::Component),
                       (onClick, onLongClick, OnPointDown, OnPointUp), (),
                       (interactable, face, disableFace, colorTint, normalColor, pressColor,
                        disableColor, spriteSwap, btnImage, clickSprite, disableSprite, clickAnim,
                        overshoot, clickLoading, loadingMask, clickSound, quickClick,
                        onlyHandleClickOnNetworkOK, longClickable, longClickActionEffect))
};

}  // namespace racer::ui
