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

// What the opener hands to a dialog: texts, numbers, actions. Each dialog that is told something
// has a context of its own.
struct DialogContext {
  std::function<void()> onCloseAction;  // when the dialog has closed, however it was closed
};

// What becomes of the dialog that was on top.
enum class DialogShowOption {
  kStack = 0,           // hidden until the new one closes
  kReplaceCurrent = 1,  // closed
  kToast = 2,           // stays visible below the new one
  ignoreQueue = 3       // the new one does not stand on the stack: nothing but itself closes it
};

// Somebody opens a dialog with that context. A test compares all of them with the templates.
struct DialogOpener {
  std::string_view dialog;
  const std::type_info* context;  // null when it is told nothing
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

// Opens a screen over the scene. The class is the name: its template is Dialogs/ShopConfirmDialog.
// A forward declaration of the dialog is enough:
//
//   core::Open<ShopConfirmDialog>(ShopConfirmCtx{{}, goods});
//
// Null, with an error line, when there is no such template or it takes another context; null also
// while all dialogs are being closed.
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

// The uppermost one of exactly that name, or null.
Dialog<void>* FindOpenNamed(std::string_view name);
void CloseNamed(std::string_view name);  // all of them
template <class TDialog>
bool IsOpen() {
  return FindOpenNamed(engine::ClassName<TDialog>()) != nullptr;
}
template <class TDialog>
void Close() {
  CloseNamed(engine::ClassName<TDialog>());
}

// Unless one is open already.
template <class TDialog>
void OpenOnce() {
  if (!IsOpen<TDialog>()) Open<TDialog>();
}
template <class TDialog, class Context>
void OpenOnce(Context context) {
  if (!IsOpen<TDialog>()) Open<TDialog>(std::move(context));
}

// Only for names that come as data: panels of the lobby, offers that the server names.
Dialog<void>* OpenNamed(std::string_view name, DialogShowOption option = DialogShowOption::kToast);
template <class Context>
requires std::is_base_of_v<DialogContext, Context> Dialog<void>
*OpenNamed(std::string_view name, Context context,
           DialogShowOption option = DialogShowOption::kToast) {
  return detail::OpenDialog(name, option, &context, &typeid(Context));
}

}  // namespace racer::core
