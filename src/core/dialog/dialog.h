#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/tween/tween.h"
#include "engine/ui/canvas.h"

namespace racer::core {

class AppEvent;

// Base of what the opener hands to a dialog: texts, numbers, actions.
struct DialogContext {};

// Every window over the scene: a component on the root of a template under
// assets/templates/Dialogs, beside its Canvas. Those that are told nothing derive from Dialog<>,
// the others from Dialog<TheirContext>. Each opens itself in a static ShowDialog:
//
//   struct HelloDialogCtx : DialogContext { std::string Name; };
//
//   class HelloDialog : public Dialog<HelloDialogCtx> {
//    public:
//     static void ShowDialog(HelloDialogCtx ctx) {
//       DialogUtil::ShowDialogWithContext("HelloDialog", std::move(ctx));
//     }
//     void Show() override {
//       Dialog::Show();
//       nameTxt->SetText(dialogContext.Name);
//     }
//
//    private:
//     engine::Ref<engine::Text> nameTxt;
//     BOOST_DESCRIBE_CLASS(HelloDialog, (Dialog<HelloDialogCtx>), (), (), (nameTxt))
//   };
template <class Context = void>
class Dialog;

// What all dialogs share, and the stack on which they stand from Show to Close. Lookups by name
// test whether the object's name contains it: "TipsDialog" also finds "TraitTipsDialog".
template <>
class Dialog<void> : public engine::Component {
 public:
  static bool CheckDialogShowing(std::string_view dialogName);
  // With those that a change of scene has destroyed, until they leave the stack.
  static int CheckDialogShowingCount() { return static_cast<int>(dialogs.size()); }
  static Dialog* GetShowingDialog(std::string_view dialogName);  // the uppermost, or null
  // Closes those that are open now, the uppermost first.
  static void CloseDialog(std::string_view dialogName);
  static void CloseAllDialogs();
  // Empties the stack and leaves the dialogs as they are.
  static void ClearAllDialogs() { dialogs.clear(); }

  // Overrides call it first, then fill their views.
  virtual void Show();
  // Takes the dialog off the stack and destroys it at once.
  virtual void Close();
  // The action runs when the dialog is off the stack and still exists. Close() comes here too.
  virtual void CloseWith(std::function<void()> onComplete);
  void CloseOnEvent(AppEvent&) { Close(); }

  // Hides the dialog while another one covers it; it stays on the stack.
  virtual void ActiveDialog() { GetObject().SetActive(true); }
  virtual void InactiveDialog() { GetObject().SetActive(false); }

  engine::Canvas& GetCanvas() const;

 protected:
  // On the stack, without background and appearance: for a Show that does without the base's.
  void ShowBase();
  virtual void SetCanvas();
  // Pops the frame in. A dialog without a frame, or with an empty override, is there at once.
  virtual void ShowAppearance();
  // When the appearance has ended, at the latest in the next frame when there is none. Long lists
  // are filled here.
  virtual void OnShowComplete() {}
  static void ActiveOtherDialog(const Dialog& selfDialog);
  static void InactiveOtherDialog(const Dialog& selfDialog);

  engine::Ref<engine::SceneObject> background;    // dims the scene
  engine::Ref<engine::RectTransform> frameImage;  // the panel that pops in
  bool autoAddLayer = false;  // stands one above the dialog that was on top, else by its own order
  engine::Tween mainTween;

 private:
  static inline std::vector<engine::Ref<Dialog>> dialogs;  // the uppermost last

  BOOST_DESCRIBE_CLASS(Dialog, (Component), (Close), (background, frameImage, autoAddLayer), ())
};

template <class Context>
class Dialog : public Dialog<> {
 public:
  void ShowWithContext(Context context) {
    SetContext(std::move(context));
    Show();
  }

 protected:
  void SetContext(Context context) { dialogContext = std::move(context); }

  Context dialogContext;

 private:
  BOOST_DESCRIBE_CLASS(Dialog, (Dialog<>), (), (), ())
};

class DialogUtil {
 public:
  // All three give null and show nothing when there is no such template, or none for that context.
  static Dialog<>* ShowDialog(std::string_view dialogName);
  template <class Context>
  static Dialog<Context>* ShowDialogWithContext(std::string_view dialogName, Context context) {
    Dialog<>* created = CreateDialog(dialogName);
    auto* dialog = dynamic_cast<Dialog<Context>*>(created);
    if (dialog) {
      dialog->ShowWithContext(std::move(context));
    } else if (created) {
      engine::Destroy(&created->GetObject());
    }
    return dialog;
  }
  // Not shown yet.
  static Dialog<>* CreateDialog(std::string_view dialogName);

  // For limits of names: characters beyond ASCII, and "?", count twice.
  static int GetStrLength(std::string_view str);
};

}  // namespace racer::core
