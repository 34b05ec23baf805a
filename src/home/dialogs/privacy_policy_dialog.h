#pragma once

#include "core/dialog/dialog.h"
#include "home/dialogs/dialogs_screens.h"

namespace racer::home {

class PrivacyPolicyDialog : public core::Dialog<PrivacyPolicyDialogCtx> {
 public:
  // It is there at once, and stays until the player agrees.
  void Show() override { ShowBase(); }
  void Agree();
  void ServiceButtonClick();
  void PrivacyButtonClick();

 private:
  BOOST_DESCRIBE_CLASS(PrivacyPolicyDialog, (Dialog<PrivacyPolicyDialogCtx>),
                       (Agree, ServiceButtonClick, PrivacyButtonClick), (), ())
};

}  // namespace racer::home
