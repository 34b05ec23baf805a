#pragma once

#include <functional>
#include <string_view>
#include <type_traits>
#include <typeinfo>
#include <vector>

#include "engine/base/class_name.h"

namespace racer::core {

template <class Context>
class Dialog;

// The parameters of a dialog: texts, numbers, actions. Each dialog with parameters derives its own
// context from this.
struct DialogContext {
  std::function<void()> onCloseAction;  // called after the dialog has closed, however it was closed
};

// What happens to the dialog on top when a new dialog opens.
enum class DialogShowOption {
  kStack = 0,           // hidden until the new dialog closes
  kReplaceCurrent = 1,  // closed
  kToast = 2,           // stays visible below the new dialog
  ignoreQueue = 3       // the new dialog is not on the stack, and has to close itself
};

// A dialog and the context that some code opens it with. A test checks them against the templates.
struct DialogOpener {
  std::string_view dialog;
  const std::type_info* context;  // null for none
};
const std::vector<DialogOpener>& GetDialogOpeners();

namespace detail {
bool AddDialogOpener(DialogOpener opener);
template <class TDialog, class Context>
inline const bool isOpenerKnown = AddDialogOpener({engine::ClassName<TDialog>(),
                                                   std::is_void_v<Context> ? nullptr
                                                                           : &typeid(Context)});
Dialog<void>* OpenDialog(std::string_view name, DialogShowOption option, DialogContext* context,
                         const std::type_info* type);
}  // namespace detail

// Opens a dialog over the scene. The template is named after the class, here
// Dialogs/ShopConfirmDialog. A forward declaration of the class is enough:
//
//   core::Open<ShopConfirmDialog>(ShopConfirmCtx{{}, goods});
//
// Returns null and logs an error if there is no such template or it needs another context. Also
// returns null while all dialogs are being closed.
template <class TDialog>
Dialog<void>* Open(DialogShowOption option = DialogShowOption::kToast) {
  (void)detail::isOpenerKnown<TDialog, void>;
  return detail::OpenDialog(engine::ClassName<TDialog>(), option, nullptr, nullptr);
}
template <class TDialog, class Context>
requires std::is_base_of_v<DialogContext, Context> Dialog<void>
*Open(Context context, DialogShowOption option = DialogShowOption::kToast) {
  (void)detail::isOpenerKnown<TDialog, Context>;
  return detail::OpenDialog(engine::ClassName<TDialog>(), option, &context, &typeid(Context));
}

// Returns the topmost dialog of exactly that name, or null.
Dialog<void>* FindOpenNamed(std::string_view name);
void CloseNamed(std::string_view name);  // closes all dialogs of that name
template <class TDialog>
bool IsOpen() {
  return FindOpenNamed(engine::ClassName<TDialog>()) != nullptr;
}
template <class TDialog>
void Close() {
  CloseNamed(engine::ClassName<TDialog>());
}

// Opens the dialog unless one of its class is already open.
template <class TDialog>
void OpenOnce() {
  if (!IsOpen<TDialog>()) Open<TDialog>();
}
template <class TDialog, class Context>
void OpenOnce(Context context) {
  if (!IsOpen<TDialog>()) Open<TDialog>(std::move(context));
}

// Opens a dialog by name. Only for names that come from data, such as panels of the lobby or offers
// from the server.
Dialog<void>* OpenNamed(std::string_view name, DialogShowOption option = DialogShowOption::kToast);
template <class Context>
requires std::is_base_of_v<DialogContext, Context> Dialog<void>
*OpenNamed(std::string_view name, Context context,
           DialogShowOption option = DialogShowOption::kToast) {
  return detail::OpenDialog(name, option, &context, &typeid(Context));
}

}  // namespace racer::core
