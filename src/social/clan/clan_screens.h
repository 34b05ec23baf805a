#pragma once

#include <functional>
#include <string>

#include "core/dialog/open.h"
#include "social/groups/local_group.h"

namespace racer::social {

class ClanJoinDetailDialog;    // a clan seen from outside, with the way in
class ClanSearchDialog;        // finds a clan
class ClanCreateDialog;        // founds one
class ClanSettingDialog;       // changes name, badge and rules
class ClanAvatarSelectDialog;  // the badges; takes an AvatarSelectCtx
class ClanApplicationDialog;   // who wants to join
class ClanRoleDialog;          // the roles and what each may do
class ClanRoleGrandDialog;     // gives a member another role
class EditorNameDialog;        // a name for something

// Of a clan that the player is not in, id, name and badge are enough: the server adds the rest.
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
  std::function<bool(const std::string& name)> checkName;  // says by itself what is wrong
  std::function<void(const std::string& name)> onConfirmClick;
};

}  // namespace racer::social
