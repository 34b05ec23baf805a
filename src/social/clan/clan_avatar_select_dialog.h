/*
 * Reuses the general avatar picker for clan badges: a static method fills the context and opens
 * the dialog, and the class adds no fields.
 */
#pragma once

#include "social/clan/clan_screens.h"
#include "social/user/avatar_select_dialog.h"

namespace racer::social {

class ClanAvatarSelectDialog : public AvatarSelectDialog {
 public:
  // Offers all badges in the configuration.
  static void ShowDialog(std::string badgeUrl,
                         std::function<void(const std::string& badge)> onConfirm);

 private:
  BOOST_DESCRIBE_CLASS(ClanAvatarSelectDialog, (AvatarSelectDialog), (), (), ())
};

}  // namespace racer::social
