#pragma once

#include <string>
#include <vector>

#include "core/dialog/open.h"
#include "engine/tween/tween.h"
#include "engine/ui/canvas.h"

namespace racer::core {

class AppEvent;

// Every window over the scene: a component on the root of the template of the same name under
// assets/templates/Dialogs, beside its Canvas. Those that are told nothing derive from Dialog<>,
// the others from Dialog<TheirContext>:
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

// What all dialogs share, and the stack on which they stand from Show to Close, in the order in
// which they are drawn: each above those that stood there when it opened. Lookups by name test
// whether the object's name contains it: "TipsDialog" also finds "TraitTipsDialog".
template <>
class Dialog<void> : public engine::Component {
 public:
  static bool CheckDialogShowing(std::string_view dialogName);
  // With those that a change of scene has destroyed, until they leave the stack.
  static int CheckDialogShowingCount() { return static_cast<int>(dialogs.size()); }
  static Dialog* GetShowingDialog(std::string_view dialogName);  // the uppermost, or null
  static Dialog* FindNamed(std::string_view name);               // of exactly that name
  // The uppermost, but for words that pass by; null when there is none.
  static Dialog* GetTop(bool isUrgentMeant = true);
  // Closes those that are open now, the uppermost first.
  static void CloseDialog(std::string_view dialogName);
  // Each once, the uppermost first. Nothing opens meanwhile.
  static void CloseAllDialogs();
  static bool IsClosingAll() { return isClosingAll; }
  // Whether any stands in front of the lobby, and whether one hides it. Nobody tells the lobby: it
  // asks.
  static bool IsAnyOpen();
  static bool IsHomeCovered();
  static bool AreGainsHeld();
  // Empties the stack and leaves the dialogs as they are.
  static void ClearAllDialogs() { dialogs.clear(); }

  // Overrides call it first, then fill their views.
  virtual void Show();
  // Takes the dialog off the stack and destroys it at once, without asking anybody.
  void Close() { CloseWith({}); }
  // The action runs when the dialog is off the stack and still exists.
  void CloseWith(std::function<void()> onComplete);
  // The player's way back: the back key comes here, and the kit's close and back buttons. One who
  // would lose something is asked here.
  virtual void BackBtnClick();

  // Hides the dialog while another one covers it; it stays on the stack.
  virtual void ActiveDialog() { GetObject().SetActive(true); }
  virtual void InactiveDialog() { GetObject().SetActive(false); }

  // Escape, or the phone's back key, for the uppermost dialog. False when none is open.
  static bool ProcessEscapeRequest();
  // True when the dialog has answered the back key itself; else it goes the way back if it may.
  virtual bool HandleBackEvent() { return false; }
  virtual bool Closable() const { return closable; }
  // Another dialog opens above it, or has closed.
  virtual void LoseFocus() {}
  virtual void RestoreFocus() {}
  // For words that pass by: they never count as the uppermost dialog, and no other one hides them.
  virtual bool IsPassing() const { return false; }
  // For what cannot wait: it keeps its own order, and later dialogs open below it.
  virtual bool IsUrgent() const { return false; }
  // For a wait that leads somewhere else, and for a run that nothing may cover: as long as it is
  // open, gains wait.
  virtual bool HoldsGains() const { return false; }

  engine::Canvas& GetCanvas() const;
  // What is wrong with its template; empty when all is well.
  std::string FindMistake() const;
  // The context that it must be opened with; null for none.
  virtual const std::type_info* GetContextType() const { return nullptr; }

 protected:
  virtual void TakeContext(DialogContext&) {}
  // On the stack, without background and appearance: for a Show that does without the base's.
  void ShowBase();
  virtual void SetCanvas();
  // Pops the frame in. A dialog without a frame, or with an empty override, is there at once.
  virtual void ShowAppearance();
  // When the appearance has ended, at the latest in the next frame when there is none. Long lists
  // are filled here.
  virtual void OnShowComplete() {}
  // Once, however it was closed, while its views still exist: here a dialog takes back what it has
  // changed elsewhere, and tells who waits for it.
  virtual void OnClosed() {}
  static void ActiveOtherDialog(const Dialog& selfDialog);
  static void InactiveOtherDialog(const Dialog& selfDialog);

  engine::Ref<engine::SceneObject> background;    // dims the scene
  engine::Ref<engine::RectTransform> frameImage;  // the panel that pops in
  bool coversHome = false;                        // the lobby is hidden as long as it stands
  bool closable = true;                           // by the back key
  engine::Tween mainTween;

 private:
  friend Dialog* detail::OpenDialog(std::string_view, DialogShowOption, DialogContext*,
                                    const std::type_info*);
  bool StandsAside() const { return IsPassing() || IsUrgent(); }
  // Of all backgrounds only the uppermost shows, or each dialog would darken the scene further.
  static void DimOnce();
  void Cover(DialogShowOption option);
  void Uncover();

  static inline std::vector<engine::Ref<Dialog>> dialogs;  // the uppermost last
  static inline bool isClosingAll = false;
  std::function<void()> onCloseAction;
  bool isShown = false, isClosed = false;
  bool isQueued = true;        // on the stack while it is shown
  bool isHiddenBelow = false;  // by the one above it
  bool isDimBelow = false;     // its background, by one above it

  BOOST_DESCRIBE_CLASS(Dialog, (Component), (Close, BackBtnClick),
                       (background, frameImage, coversHome, closable), ())
};

template <class Context>
class Dialog : public Dialog<> {
 public:
  const std::type_info* GetContextType() const override { return &typeid(Context); }

 protected:
  void TakeContext(DialogContext& context) override {
    dialogContext = std::move(static_cast<Context&>(context));
  }

  Context dialogContext;

 private:
  BOOST_DESCRIBE_CLASS(Dialog, (Dialog<>), (), (), ())
};

// The uppermost open dialog of the class, or null.
template <class TDialog>
TDialog* FindOpen() {
  return dynamic_cast<TDialog*>(FindOpenNamed(engine::ClassName<TDialog>()));
}

}  // namespace racer::core
