/*
 * Declares a dialog and the claw panel inside it. The dialog holds the panel and a back object,
 * and that object's active state decides whether the dialog can be closed. The panel runs a draw
 * through its private click, completion and failure methods.
 */
#pragma once

#include "athletes/capture/capture_3d_content.h"
#include "athletes/capture/capture_screens.h"
#include "core/dialog/dialog.h"
#include "net/config/athlete_records.h"

namespace racer::athletes {

class CaptureBtns;

// Draws from the capsule machine, shown with a claw.
class CaptureRandomPanel : public ClawPanel {
 public:
  using Rewards = std::vector<core::RewardData>;
  // The flag tells the listener whether a draw is in progress.
  std::function<void(bool isCapturing)> OnCapture;

  void Setup();

  void OnCreated() override;

 private:
  void SetClickView(bool isShown);
  void OnCaptureClick(const net::CaptureCostCfg& costCfg);
  void OnCaptureComplete(const Rewards& resp);
  void OnCaptureFailed();
  void ShowCaptureResult(const core::RewardData& reward);

  engine::Ref<engine::SceneObject> resGroup;
  engine::Ref<CaptureBtns> captureBtn;

  BOOST_DESCRIBE_CLASS(CaptureRandomPanel, (ClawPanel), (), (), (resGroup, captureBtn))
};

class CaptureRandomDialog : public core::Dialog<> {
 public:
  void Show() override;
  void ShowAppearance() override {}
  // Deactivating the back object is therefore enough to block closing.
  bool Closable() const override { return backObj->IsActive(); }

 private:
  engine::Ref<CaptureRandomPanel> capturePanel;
  engine::Ref<engine::SceneObject> backObj;

  BOOST_DESCRIBE_CLASS(CaptureRandomDialog, (Dialog<>), (), (), (capturePanel, backObj))
};

}  // namespace racer::athletes
