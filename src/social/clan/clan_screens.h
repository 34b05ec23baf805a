#pragma once

#include <functional>
#include <string>

#include "core/dialog/open.h"
#include "social/groups/local_group.h"

namespace racer::social {

class ClanJoinDetailDialog;    // details of a clan, with a button to join
class ClanSearchDialog;        // finds a clan
class ClanCreateDialog;        // founds a clan
class ClanSettingDialog;       // changes name, badge and rules
class ClanAvatarSelectDialog;  // chooses a badge; uses an AvatarSelectCtx
class ClanApplicationDialog;   // players who want to join
class ClanRoleDialog;          // the roles and their permissions
class ClanRoleGrandDialog;     // gives a member another role
class EditorNameDialog;        // asks for a name

// For a clan that the player is not in, ID, name and badge are enough. The server sends the rest.
struct ClanJoinDetailDialogCtx : core::DialogContext {
  LocalGroup Group;
};

struct ClanSettingCtx : core::DialogContext {
  LocalGroup GroupInfo;
};

struct ClanApplicationCtx : core::DialogContext {
  std::string ClanId;
};

struct ClanRoleGrandDialogContext : core::DialogContext {
  LocalGroupMember MemberInfo;
};

struct EditorNameContext : core::DialogContext {
  std::string title, tips, content;
  // Returns false for an invalid name, and tells the player why.
  std::function<bool(const std::string& name)> checkName;
  std::function<void(const std::string& name)> onConfirmClick;
};

}  // namespace racer::social
