#pragma once

#include "core/dialog/dialog.h"
#include "progression/guide/guide_screens.h"

namespace racer::progression {

class PrivacyPolicyDialog : public core::Dialog<PrivacyPolicyDialogCtx> {
 public:
  // Appears without an animation, and stays until the player agrees.
  void Show() override { ShowBase(); }
  void Agree();
  void ServiceButtonClick();
  void PrivacyButtonClick();

 private:
  BOOST_DESCRIBE_CLASS(PrivacyPolicyDialog, (Dialog<PrivacyPolicyDialogCtx>),
                       (Agree, ServiceButtonClick, PrivacyButtonClick), (), ())
};

}  // namespace racer::progression
