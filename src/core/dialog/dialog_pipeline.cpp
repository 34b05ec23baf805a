/*
 * Creates dialogs from their templates, prepares their canvases and destroys them. The default
 * pipeline installs itself at startup through DialogUtil::Startup. A later call swaps in another
 * and hands back the previous one, so that the caller can restore it.
 */
#include "core/dialog/dialog_pipeline.h"

#include "core/dialog/dialog.h"
#include "core/screen/ui_camera.h"
#include "engine/data/templates.h"
#include "engine/loop/engine.h"
#include "engine/scene/copy.h"

namespace racer::core {
namespace {

class TemplateDialogPipeline : public IDialogPipeline {
 public:
  engine::Camera* GetRenderCamera() const override {
    return UICamera::Current ? UICamera::Current->UiCam.Get() : nullptr;
  }
  Dialog<>* LoadDialog(std::string_view name) override {
    const auto* const found = engine::FindTemplate<Dialog<>>(fmt::format("Dialogs/{}", name));
    return found ? &engine::Instantiate(*found) : nullptr;
  }
  void OpenDialog(Dialog<>& dialog) override {
    // Looked up anew for each dialog, so the canvas gets the camera of the UICamera that is
    // current now, or null without one.
    dialog.GetCanvas().camera = GetRenderCamera();
    dialog.GetCanvas().SetSortingLayer("UI");
  }
  void CloseDialog(Dialog<>& dialog) override { engine::Destroy(&dialog.GetObject()); }
};

std::shared_ptr<IDialogPipeline> installed;

[[maybe_unused]] const bool isInstalled =
    engine::RunAtStartup([] { DialogUtil::Startup(std::make_shared<TemplateDialogPipeline>()); });

}  // namespace

std::shared_ptr<IDialogPipeline> DialogUtil::Startup(std::shared_ptr<IDialogPipeline> pipeline) {
  return std::exchange(installed, std::move(pipeline));
}

// Dereferences without a check: a pipeline must be installed before the first call.
IDialogPipeline& DialogUtil::GetPipeline() { return *installed; }

}  // namespace racer::core
