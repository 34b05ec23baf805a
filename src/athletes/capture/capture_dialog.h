/*
 * Declares the claw's panel and the dialog around it. The dialog starts the panel when it is
 * shown; from then on, the panel follows the capture events by itself.
 */
#pragma once

#include "athletes/capture/athlete_capture.h"
#include "athletes/capture/capture_3d_content.h"
#include "athletes/capture/capture_screens.h"
#include "core/dialog/dialog.h"

namespace racer::ui {
class WrappedSlider;
}

namespace racer::athletes {

// A claw over visible animals, and the luck that the player collects with each attempt.
class CapturePanel : public ClawPanel {
 public:
  // Call it once: each call creates another 3D scene, and the panel keeps only the last.
  void Setup();
  void OnCaptureClick();
  void OnResetPoolClick();

  void OnCreated() override;

 private:
  void ShowLuck();
  void OnPoolReset(const CapturePoolData& pool);
  void OnCostComplete(bool isPaid);
  void OnCaptureComplete(const roster::AthleteInfo* athlete);
  void ShowCaptureResult(const roster::AthleteInfo& athlete);

  // Hidden while the pool has no maximum luck.
  engine::Ref<ui::WrappedSlider> luckySlider;

  BOOST_DESCRIBE_CLASS(CapturePanel, (ClawPanel), (OnCaptureClick, OnResetPoolClick), (),
                       (luckySlider))
};

class CaptureDialog : public core::Dialog<> {
 public:
  void Show() override;
  // Empty, so the base class's version does not run.
  void ShowAppearance() override {}

 private:
  engine::Ref<CapturePanel> capturePanel;

  BOOST_DESCRIBE_CLASS(CaptureDialog, (Dialog<>), (), (), (capturePanel))
};

}  // namespace racer::athletes
