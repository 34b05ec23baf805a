/*
 * Keeps the stack of open dialogs and decides which one is visible, has the focus and dims what is
 * behind it. OpenDialog creates a dialog, passes on its context, covers the current top and calls
 * Show, which puts the dialog on the stack by canvas order. CloseWith takes it off again, uncovers
 * the one below and returns it to the pipeline. The end of the vector is the top, so searches run
 * backwards. Entries can become null, and loops that close dialogs work on a copy.
 */
#include "core/dialog/dialog.h"

#include "core/audio/audio_controller.h"
#include "core/dialog/dialog_pipeline.h"
#include "core/dialog/tips_dialog.h"
#include "engine/base/failure.h"
#include "engine/base/log.h"
#include "engine/data/localisation.h"
#include "engine/data/templates.h"
#include "engine/ui/canvas_group.h"
#include "engine/ui/popup.h"
#include "engine/ui/shape.h"

namespace racer::core {

using engine::Ref;

namespace {

// Matches part of a name: "Shop" also finds "ShopOffer(Clone)". FindNamed compares whole names.
bool IsNamed(const Ref<Dialog<>>& dialog, std::string_view name) {
  return dialog && dialog->GetName().find(name) != std::string::npos;
}

// Whether the dialog has a backdrop, which hides everything behind it.
bool FillsScreen(const engine::SceneObject& dialog) {
  const auto& backdrops = engine::StyleGuide::Get().backdrop;
  return std::ranges::any_of(dialog.GetChildren(), [&](const engine::SceneObject* child) {
    const auto* const shape = child->GetComponent<engine::Shape>();
    return shape && backdrops.contains(shape->GetFill());
  });
}

}  // namespace

// An empty result means that the template is valid. The second check matters because IsHomeCovered
// looks only at the flag, not at the backdrop.
std::string Dialog<>::FindTemplateError() const {
  if (!GetComponent<engine::Canvas>()) return "a dialog needs a Canvas beside it";
  if (!coversHome && FillsScreen(GetObject()))
    return "a full-screen dialog needs coversHome=\"true\"";
  return {};
}

using AnyDialog = Dialog<>;
RACER_TEMPLATE_CHECK(AnyDialog, std::mem_fn(&AnyDialog::FindTemplateError));

bool Dialog<>::CheckDialogShowing(std::string_view dialogName) {
  return GetShowingDialog(dialogName) != nullptr;
}

Dialog<>* Dialog<>::GetShowingDialog(std::string_view dialogName) {
  const auto found = std::find_if(dialogs.rbegin(), dialogs.rend(), [&](const Ref<Dialog>& dialog) {
    return IsNamed(dialog, dialogName);
  });
  return found == dialogs.rend() ? nullptr : found->Get();
}

Dialog<>* Dialog<>::FindNamed(std::string_view name) {
  const std::string copy = std::string(name) + "(Clone)";
  const auto found = std::find_if(dialogs.rbegin(), dialogs.rend(), [&](const Ref<Dialog>& dialog) {
    return dialog && (dialog->GetName() == copy || dialog->GetName() == name);
  });
  return found == dialogs.rend() ? nullptr : found->Get();
}

void Dialog<>::CloseDialog(std::string_view dialogName) {
  // The matches are collected first, because closing a dialog changes the stack under a running
  // iterator. Each is tested again below, since closing one may also have removed another.
  std::vector<Ref<Dialog>> named;
  std::copy_if(dialogs.rbegin(), dialogs.rend(), std::back_inserter(named),
               [&](const Ref<Dialog>& dialog) { return IsNamed(dialog, dialogName); });
  for (const Ref<Dialog>& dialog : named) {
    if (dialog) dialog->Close();
  }
}

void Dialog<>::CloseAllDialogs() {
  // While this object lives, OpenDialog returns null, so callbacks of closing dialogs cannot open
  // new ones. The destructor restores the earlier value, so a nested call does not end the block
  // too soon, and an exception does not leave it on.
  struct Closing {
    ~Closing() { isClosingAll = before; }
    const bool before = std::exchange(isClosingAll, true);
  } closing;
  const std::vector<Ref<Dialog>> all = dialogs;
  std::for_each(all.rbegin(), all.rend(), [](const Ref<Dialog>& dialog) {
    if (dialog) dialog->Close();
  });
  ClearAllDialogs();
}

void Dialog<>::CloseAbove() {
  const std::vector<Ref<Dialog>> all = dialogs;
  // The range from the top to this point holds the dialogs above this one: in a stack A, B, C, a
  // call on A closes C, then B. If this dialog is not on the stack, the range is the whole stack.
  const auto self = std::find(all.rbegin(), all.rend(), Ref<Dialog>(this));
  std::for_each(all.rbegin(), self, [](const Ref<Dialog>& dialog) {
    if (dialog && !dialog->IsOutsideOrder()) dialog->Close();
  });
}

bool Dialog<>::IsAnyOpen() {
  return std::ranges::any_of(dialogs, [](const auto& dialog) { return bool(dialog); });
}

bool Dialog<>::IsHomeCovered() {
  return std::ranges::any_of(dialogs,
                             [](const auto& dialog) { return dialog && dialog->coversHome; });
}

bool Dialog<>::AreRewardsDelayed() {
  return std::ranges::any_of(dialogs,
                             [](const auto& dialog) { return dialog && dialog->DelaysRewards(); });
}

// Leaves a dialog hidden if the one above it was opened with kStack.
void Dialog<>::ActiveOtherDialog(const Dialog& selfDialog) {
  const std::vector<Ref<Dialog>> all = dialogs;
  std::for_each(all.rbegin(), all.rend(), [&](const Ref<Dialog>& other) {
    if (!other || other == &selfDialog || other->IsOutsideOrder()) return;
    if (!other->isHiddenBelow) other->ActiveDialog();
  });
}

void Dialog<>::InactiveOtherDialog(const Dialog& selfDialog) {
  const std::vector<Ref<Dialog>> all = dialogs;
  std::for_each(all.rbegin(), all.rend(), [&](const Ref<Dialog>& other) {
    if (other && other != &selfDialog && !other->IsOutsideOrder()) other->InactiveDialog();
  });
}

engine::Canvas& Dialog<>::GetCanvas() const { return Require<engine::Canvas>(); }

void Dialog<>::Show() {
  ShowBase();
  // ShowAppearance puts its own sequence here if the dialog has a frame. Without a frame this
  // empty one remains, so OnShowComplete still has a tween to follow.
  mainTween = engine::Sequence(*this);
  if (background) background->SetActive(true);
  ShowTopBackground();
  ShowAppearance();
  mainTween.OnComplete([this] { OnShowComplete(); });
}

void Dialog<>::ShowBase() {
  isShown = true;
  DialogUtil::GetPipeline().OpenDialog(*this);
  SetCanvas();
  // A dialog opened with ignoreQueue stays off the stack, so GetTop and the back key pass it by.
  if (!isQueued) return;
  // Needs the order that SetCanvas has just settled. The dialog goes directly above the highest
  // entry whose order is not greater: 3 inserted into 1, 2, 32766 gives 1, 2, 3, 32766. Among
  // equal orders the newest is on top.
  const auto below = std::find_if(dialogs.rbegin(), dialogs.rend(), [&](const auto& other) {
    return !other || other->GetCanvas().GetOrder() <= GetCanvas().GetOrder();
  });
  dialogs.insert(below.base(), this);
}

// Raises the canvas above the other ordered dialogs but never lowers it. With others at 3 and 5, a
// canvas at 0 goes to 4 and then 6, while one at 10 stays at 10.
void Dialog<>::SetCanvas() {
  if (IsOutsideOrder()) return;
  engine::Canvas& canvas = GetCanvas();
  for (const Ref<Dialog>& other : dialogs) {
    if (!other || other->IsOutsideOrder()) continue;
    canvas.SetOrder(std::max(canvas.GetOrder(), other->GetCanvas().GetOrder() + 1));
  }
}

void Dialog<>::ShowAppearance() {
  if (!frameImage) return;
  auto* group = GetComponent<engine::CanvasGroup>();
  // Only a group found on the frame starts transparent. A group on the dialog itself fades from
  // the alpha it already has.
  if (!group && (group = frameImage->GetComponent<engine::CanvasGroup>())) group->SetAlpha(0);
  frameImage->SetLocalScale({0, 0, 1});
  mainTween = engine::Sequence(*this).SetUnscaled().Append(
      engine::Tween::Scale(*frameImage, 1, 0.2f).SetEase(engine::Ease::OutBack, 0.5f));
  if (group) mainTween.Join(engine::Tween::Fade(*group, 1, 0.15f));
}

void Dialog<>::BackBtnClick() {
  AudioController::PlayShotWithLoad(AudioConstant::SfxBack);
  Close();
}

void Dialog<>::CloseWith(std::function<void()> onComplete) {
  // Later calls end here, so a callback that closes the dialog again does no harm to the stack and
  // runs nothing twice.
  if (std::exchange(isClosed, true)) return;
  // Read before the dialog leaves the stack. If another dialog was above this one, the one below
  // stays covered.
  const bool isUrgent = IsUrgent(), wasOnTop = GetTop(isUrgent) == this;
  const auto place = std::find(dialogs.rbegin(), dialogs.rend(), Ref<Dialog>(this));
  // The base of a reverse iterator is one place past its element, so the iterator moves on by one
  // first to erase the right entry.
  if (place != dialogs.rend()) dialogs.erase(std::next(place).base());
  if (onComplete) onComplete();
  while (!dialogs.empty() && !dialogs.back()) dialogs.pop_back();
  if (Dialog* below = GetTop(isUrgent); below && wasOnTop) below->Uncover();
  engine::Guard(GetName(), [this] { OnClosed(); });
  DialogUtil::GetPipeline().CloseDialog(*this);
  ShowTopBackground();
  // The callback runs last, when the stack is settled, and lives in a local variable, so it does
  // not depend on this dialog's member during the call.
  if (const auto closed = std::move(onCloseAction)) closed();
}

// Transient dialogs never count, and urgent ones only on request. With an urgent B above a normal
// A, false gives A and true gives B.
Dialog<>* Dialog<>::GetTop(bool isUrgentMeant) {
  const auto top = std::find_if(dialogs.rbegin(), dialogs.rend(), [&](const auto& dialog) {
    return dialog && !dialog->IsTransient() && (isUrgentMeant || !dialog->IsUrgent());
  });
  return top == dialogs.rend() ? nullptr : top->Get();
}

// Leaves only the topmost active background on, so that several do not add up to a darker screen.
// isDimBelow marks those switched off here, so one that was off for another reason stays off. In a
// stack A, B, C, only C dims; when C closes, B dims again and A stays off.
void Dialog<>::ShowTopBackground() {
  bool isDim = false;
  std::for_each(dialogs.rbegin(), dialogs.rend(), [&](const Ref<Dialog>& dialog) {
    if (!dialog || !dialog->background || !dialog->GetObject().IsActive()) return;
    engine::SceneObject& background = *dialog->background;
    if (isDim && background.IsActive()) {
      background.SetActive(false);
      dialog->isDimBelow = true;
    } else if (!isDim && std::exchange(dialog->isDimBelow, false)) {
      background.SetActive(true);
    }
    isDim = isDim || background.IsActive();
  });
}

void Dialog<>::Cover(DialogShowOption option) {
  LoseFocus();
  if (option == DialogShowOption::kReplaceCurrent) return Close();
  if (option != DialogShowOption::kStack) return;
  // The mark keeps ActiveOtherDialog from showing this dialog too early and tells Uncover to show
  // it again.
  isHiddenBelow = true;
  InactiveDialog();
}

void Dialog<>::Uncover() {
  if (std::exchange(isHiddenBelow, false)) ActiveDialog();
  RestoreFocus();
}

// Tries an open popup first, then the top dialog's own handler, then its back button if it may be
// closed. Returns false only if there was neither a popup to close nor a dialog to ask.
bool Dialog<>::ProcessEscapeRequest() {
  const Ref<Dialog> top = GetTop();
  if (engine::Popup::CloseTop(top ? &top->GetCanvas() : nullptr)) return true;
  if (!top) return false;
  const int soundsBefore = AudioController::GetShotCount();
  if (!top->HandleBackEvent() && top->Closable()) top->BackBtnClick();
  // If the dialog has closed or asks a question, it sounds as if its back button had been clicked.
  const bool hasReacted = !top || GetTop() != top.Get();
  if (hasReacted && AudioController::GetShotCount() == soundsBefore) {
    AudioController::PlayShotWithLoad(AudioConstant::SfxBack);
  }
  return true;
}

namespace {

// A static inside a function is created on first use, so openers can be added during static
// initialisation, whatever the order of the source files.
std::vector<DialogOpener>& Openers() {
  static std::vector<DialogOpener> openers;
  return openers;
}

Dialog<>* CreateDialog(std::string_view name, const std::type_info* context) {
  IDialogPipeline& pipeline = DialogUtil::GetPipeline();
  Dialog<>* const dialog = pipeline.LoadDialog(name);
  if (!dialog) {
    engine::LogError(fmt::format("There is no dialog \"{}\"", name));
    return nullptr;
  }
  const std::type_info* wanted = dialog->GetContextType();
  // A dialog without a context type accepts any caller. One with a type needs exactly that type,
  // so OpenNamed, which passes null, cannot open it. OpenDialog relies on this when it
  // dereferences the context.
  if (!wanted || (context && *wanted == *context)) return dialog;
  engine::LogError(
      fmt::format("The dialog \"{}\" was opened with a context of another type", name));
  pipeline.CloseDialog(*dialog);
  return nullptr;
}

}  // namespace

const std::vector<DialogOpener>& GetDialogOpeners() { return Openers(); }

bool detail::AddDialogOpener(DialogOpener opener) {
  Openers().push_back(opener);
  return true;
}

Dialog<>* detail::OpenDialog(std::string_view name, DialogShowOption option, DialogContext* context,
                             const std::type_info* type) {
  Dialog<>* dialog = Dialog<>::IsClosingAll() ? nullptr : CreateDialog(name, type);
  if (!dialog) return nullptr;
  // Such a dialog leaves the current top as it is. A transient one still joins the stack unless it
  // was opened with ignoreQueue.
  const bool isAside = option == DialogShowOption::ignoreQueue || dialog->IsTransient();
  if (dialog->GetContextType()) {
    dialog->onCloseAction = std::move(context->onCloseAction);
    dialog->ReceiveContext(*context);
  }
  // A normal dialog opens below the urgent dialogs, so it does not cover them.
  Dialog<>* const top = Dialog<>::GetTop(dialog->IsUrgent());
  // Comes before Show, so that a replaced dialog is closed before the new one works out its canvas
  // order.
  if (top && !isAside) top->Cover(option);
  dialog->isQueued = option != DialogShowOption::ignoreQueue;
  try {
    dialog->Show();
  } catch (...) {
    dialog->Close();
    // If Show failed before this dialog was on the stack, Close has not uncovered the dialog below.
    if (top && top->isHiddenBelow) top->Uncover();
    if (!dialog->IsTransient()) TipsDialog::ShowDialog(engine::Localise("unknown_error"));
    throw;
  }
  // ShowBase sets isShown, so an override that skips the base class is reported here. A dialog
  // that closed itself during Show is not.
  if (!dialog->isShown && !dialog->isClosed) {
    engine::LogError(fmt::format("The Show of {} does not call Dialog::Show", name));
  }
  return dialog;
}

Dialog<>* OpenNamed(std::string_view name, DialogShowOption option) {
  return detail::OpenDialog(name, option, nullptr, nullptr);
}

Dialog<>* FindOpenNamed(std::string_view name) { return Dialog<>::FindNamed(name); }

// Searches again after each Close, so it also ends several dialogs of the same name, from the top
// down.
void CloseNamed(std::string_view name) {
  while (Dialog<>* dialog = FindOpenNamed(name)) dialog->Close();
}

}  // namespace racer::core
