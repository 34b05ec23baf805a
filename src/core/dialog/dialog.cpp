#include "core/dialog/dialog.h"

#include "core/kits/string_kit.h"
#include "core/screen/ui_camera.h"
#include "engine/data/templates.h"
#include "engine/scene/copy.h"
#include "engine/ui/canvas_group.h"

namespace racer::core {

using engine::Ref;

namespace {

bool IsNamed(const Ref<Dialog<>>& dialog, std::string_view name) {
  return dialog && dialog->GetName().find(name) != std::string::npos;
}

[[maybe_unused]] const bool isChecked = engine::AddTemplateCheck([](const engine::Component& c) {
  const bool isComplete = !dynamic_cast<const Dialog<>*>(&c) || c.GetComponent<engine::Canvas>();
  return std::string(isComplete ? "" : "a dialog needs a Canvas beside it");
});

}  // namespace

bool Dialog<>::CheckDialogShowing(std::string_view dialogName) {
  return GetShowingDialog(dialogName) != nullptr;
}

Dialog<>* Dialog<>::GetShowingDialog(std::string_view dialogName) {
  const auto found = std::find_if(dialogs.rbegin(), dialogs.rend(), [&](const Ref<Dialog>& dialog) {
    return IsNamed(dialog, dialogName);
  });
  return found == dialogs.rend() ? nullptr : found->Get();
}

void Dialog<>::CloseDialog(std::string_view dialogName) {
  std::vector<Ref<Dialog>> named;
  std::copy_if(dialogs.rbegin(), dialogs.rend(), std::back_inserter(named),
               [&](const Ref<Dialog>& dialog) { return IsNamed(dialog, dialogName); });
  for (const Ref<Dialog>& dialog : named) {
    if (dialog) dialog->Close();
  }
}

void Dialog<>::CloseAllDialogs() {
  while (!dialogs.empty() && dialogs.back()) {
    const Ref<Dialog> top = dialogs.back();
    top->Close();
    // A Close that keeps its dialog would hold up the change of scene for ever.
    if (!dialogs.empty() && dialogs.back() == top) dialogs.pop_back();
  }
  ClearAllDialogs();
}

void Dialog<>::ActiveOtherDialog(const Dialog& selfDialog) {
  const std::vector<Ref<Dialog>> all = dialogs;
  std::for_each(all.rbegin(), all.rend(), [&](const Ref<Dialog>& other) {
    if (other && other != &selfDialog) other->ActiveDialog();
  });
}

void Dialog<>::InactiveOtherDialog(const Dialog& selfDialog) {
  const std::vector<Ref<Dialog>> all = dialogs;
  std::for_each(all.rbegin(), all.rend(), [&](const Ref<Dialog>& other) {
    if (other && other != &selfDialog) other->InactiveDialog();
  });
}

engine::Canvas& Dialog<>::GetCanvas() const { return *Ref(GetComponent<engine::Canvas>()); }

void Dialog<>::Show() {
  ShowBase();
  mainTween = engine::Sequence(*this);
  if (background) background->SetActive(true);
  ShowAppearance();
  mainTween.OnComplete([this] { OnShowComplete(); });
}

void Dialog<>::ShowBase() {
  SetCanvas();
  dialogs.push_back(this);
}

void Dialog<>::SetCanvas() {
  engine::Canvas& canvas = GetCanvas();
  canvas.camera = UICamera::Current ? UICamera::Current->UiCam : nullptr;
  canvas.SetSortingLayer("UI");
  if (!autoAddLayer) return;
  const auto top =
      std::find_if(dialogs.rbegin(), dialogs.rend(), [](const auto& d) { return !!d; });
  if (top != dialogs.rend()) canvas.SetOrder((*top)->GetCanvas().GetOrder() + 1);
}

void Dialog<>::ShowAppearance() {
  if (!frameImage) return;
  auto* group = GetComponent<engine::CanvasGroup>();
  if (!group && (group = frameImage->GetComponent<engine::CanvasGroup>())) group->SetAlpha(0);
  frameImage->SetLocalScale({0, 0, 1});
  mainTween = engine::Sequence(*this).SetUnscaled().Append(
      engine::Tween::Scale(*frameImage, 1, 0.2f).SetEase(engine::Ease::OutBack, 0.5f));
  if (group) mainTween.Join(engine::Tween::Fade(*group, 1, 0.15f));
}

void Dialog<>::Close() { CloseWith({}); }

void Dialog<>::CloseWith(std::function<void()> onComplete) {
  const auto place = std::find(dialogs.rbegin(), dialogs.rend(), Ref<Dialog>(this));
  if (place != dialogs.rend()) dialogs.erase(std::next(place).base());
  if (onComplete) onComplete();
  while (!dialogs.empty() && !dialogs.back()) dialogs.pop_back();
  engine::Destroy(&GetObject());
}

Dialog<>* DialogUtil::ShowDialog(std::string_view dialogName) {
  Dialog<>* dialog = CreateDialog(dialogName);
  if (dialog) dialog->Show();
  return dialog;
}

Dialog<>* DialogUtil::CreateDialog(std::string_view dialogName) {
  if (dialogName.empty()) return nullptr;
  const auto* found = engine::FindTemplate<Dialog<>>("Dialogs/" + std::string(dialogName));
  return found ? &engine::Instantiate(*found) : nullptr;
}

int DialogUtil::GetStrLength(std::string_view str) { return StringKit::StrLength(str); }

}  // namespace racer::core
