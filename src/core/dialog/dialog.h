#pragma once

#include <string>
#include <vector>

#include "core/dialog/open.h"
#include "engine/tween/tween.h"
#include "engine/ui/canvas.h"

namespace racer::core {

class AppEvent;

// Base class of all windows over the scene. A dialog is a component beside the Canvas on the root
// of its template, which is in assets/templates/Dialogs and has the name of the class. A dialog
// without parameters derives from Dialog<>, a dialog with parameters from Dialog<ItsContext>:
//
//   struct HelloCtx : DialogContext { std::string Name; };
//
//   class HelloDialog : public Dialog<HelloCtx> {
//    public:
//     void Show() override {
//       Dialog::Show();
//       nameTxt->SetText(dialogContext.Name);
//     }
//
//    private:
//     engine::Ref<engine::Text> nameTxt;
//     BOOST_DESCRIBE_CLASS(HelloDialog, (Dialog<HelloCtx>), (), (), (nameTxt))
//   };
//
//   core::Open<HelloDialog>(HelloCtx{{}, "Pip"});
template <class Context = void>
class Dialog;

// The common part of all dialogs, and the stack of open dialogs, in drawing order. A new dialog
// opens on top. Lookups by name, except FindNamed, match any dialog whose name contains the given
// name: "TipsDialog" also finds "TraitTipsDialog".
template <>
class Dialog<void> : public engine::Component {
 public:
  static bool CheckDialogShowing(std::string_view dialogName);
  // Includes dialogs that a scene change has destroyed but that are still on the stack.
  static int CheckDialogShowingCount() { return static_cast<int>(dialogs.size()); }
  static Dialog* GetShowingDialog(std::string_view dialogName);  // the topmost, or null
  static Dialog* FindNamed(std::string_view name);               // matches the exact name
  // Returns the topmost dialog, or null. Skips transient dialogs and, unless isUrgentMeant, urgent
  // dialogs.
  static Dialog* GetTop(bool isUrgentMeant = true);
  // Closes the matching dialogs that are open now, topmost first.
  static void CloseDialog(std::string_view dialogName);
  // Closes all dialogs, topmost first. No dialog can open in the meantime.
  static void CloseAllDialogs();
  static bool IsClosingAll() { return isClosingAll; }
  // Returns to this dialog: closes the dialogs above it, topmost first. Urgent ones stay.
  void CloseAbove();
  // These return whether any dialog is open, whether one hides the lobby, and whether one delays
  // reward animations. Polled by the lobby and the reward animations.
  static bool IsAnyOpen();
  static bool IsHomeCovered();
  static bool AreRewardsDelayed();
  // Empties the stack without closing the dialogs.
  static void ClearAllDialogs() { dialogs.clear(); }

  // Overrides call Dialog::Show first and fill their views afterwards.
  virtual void Show();
  // Removes the dialog from the stack and destroys it at once, without asking the player.
  void Close() { CloseWith({}); }
  // The action runs after the dialog has left the stack, but before it is destroyed.
  void CloseWith(std::function<void()> onComplete);
  // Called when the player goes back, by the back key or the kit's close and back buttons. Override
  // it to ask for confirmation if the player would lose something.
  virtual void BackBtnClick();

  // Show the dialog again, and hide it while another dialog covers it. It stays on the stack.
  virtual void ActiveDialog() { GetObject().SetActive(true); }
  virtual void InactiveDialog() { GetObject().SetActive(false); }

  // Passes Escape, or the phone's back key, to the top popup or dialog. Returns false without one.
  static bool ProcessEscapeRequest();
  // Returns true if the dialog has handled the back key. If not, BackBtnClick is called, provided
  // that the dialog is closable.
  virtual bool HandleBackEvent() { return false; }
  virtual bool Closable() const { return closable; }
  // Called when another dialog opens above this one, and when that dialog has closed.
  virtual void LoseFocus() {}
  virtual void RestoreFocus() {}
  // For toasts and hints. They never count as the topmost dialog, and no other dialog hides them.
  virtual bool IsTransient() const { return false; }
  // For messages that cannot wait. They keep their canvas order, and later dialogs open below them.
  virtual bool IsUrgent() const { return false; }
  // Whether reward animations wait until this dialog closes. For screens that nothing may cover,
  // such as matchmaking and the beat run.
  virtual bool DelaysRewards() const { return false; }

  engine::Canvas& GetCanvas() const;
  // Describes what is wrong with the template; empty if nothing is.
  std::string FindTemplateError() const;
  // The type of the context that the dialog must be opened with; null for none.
  virtual const std::type_info* GetContextType() const { return nullptr; }

 protected:
  virtual void ReceiveContext(DialogContext&) {}
  // Puts the dialog on the stack without background and animation. For overrides of Show that do
  // not call Dialog::Show.
  void ShowBase();
  virtual void SetCanvas();
  // Animates frameImage. Without a frame, or with an empty override, the dialog appears at once.
  virtual void ShowAppearance();
  // Called when the opening animation has ended, or by the next frame if there is none. Long lists
  // are filled here.
  virtual void OnShowComplete() {}
  // Called once, however the dialog was closed, while its views still exist. A dialog reverts here
  // what it has changed elsewhere, and notifies the code that waits for it.
  virtual void OnClosed() {}
  static void ActiveOtherDialog(const Dialog& selfDialog);
  static void InactiveOtherDialog(const Dialog& selfDialog);

  engine::Ref<engine::SceneObject> background;    // dims the scene
  engine::Ref<engine::RectTransform> frameImage;  // the panel that pops in
  bool coversHome = false;                        // hides the lobby while the dialog is open
  bool closable = true;                           // whether the back key closes it
  engine::Tween mainTween;

 private:
  friend Dialog* detail::OpenDialog(std::string_view, DialogShowOption, DialogContext*,
                                    const std::type_info*);
  bool IsOutsideOrder() const { return IsTransient() || IsUrgent(); }
  // Shows only the topmost background, because several would darken the scene further.
  static void ShowTopBackground();
  void Cover(DialogShowOption option);
  void Uncover();

  static inline std::vector<engine::Ref<Dialog>> dialogs;  // the topmost last
  static inline bool isClosingAll = false;
  std::function<void()> onCloseAction;
  bool isShown = false, isClosed = false;
  bool isQueued = true;        // false: opened with ignoreQueue, so it is not on the stack
  bool isHiddenBelow = false;  // hidden by the dialog above it
  bool isDimBelow = false;     // its background is hidden, because a dialog above has one

  BOOST_DESCRIBE_CLASS(Dialog, (Component), (Close, BackBtnClick),
                       (background, frameImage, coversHome, closable), ())
};

template <class Context>
class Dialog : public Dialog<> {
 public:
  const std::type_info* GetContextType() const override { return &typeid(Context); }

 protected:
  void ReceiveContext(DialogContext& context) override {
    dialogContext = std::move(static_cast<Context&>(context));
  }

  Context dialogContext;

 private:
  BOOST_DESCRIBE_CLASS(Dialog, (Dialog<>), (), (), ())
};

// Returns the topmost open dialog of the class, or null.
template <class TDialog>
TDialog* FindOpen() {
  return dynamic_cast<TDialog*>(FindOpenNamed(engine::ClassName<TDialog>()));
}

}  // namespace racer::core
