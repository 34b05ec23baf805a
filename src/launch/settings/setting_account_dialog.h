#pragma once

#include "core/dialog/dialog.h"
#include "launch/account/account_panel.h"

namespace racer::launch {

// Shows which platforms are linked to the player's account.
class SettingAccountDialog : public core::Dialog<> {
 public:
  void Show() override;

 private:
  engine::Ref<AccountPanel> accountPanel;

  BOOST_DESCRIBE_CLASS(SettingAccountDialog, (Dialog<>), (), (), (accountPanel))
};

}  // namespace racer::launch
