/*
 * Declares a role editor in three layers: a row for one permission, a panel with the rows of one
 * role, and the dialog that selects the role and sends the changes. Each layer keeps its own
 * state: the row its toggle, the panel the role as it was loaded, the dialog the role list and the
 * selected index. Unsaved changes exist only in the rows, so the dialog asks the panel to compare
 * instead of keeping a flag.
 */
#pragma once

#include <optional>

#include "core/dialog/dialog.h"
#include "core/events/auto_refresh.h"
#include "engine/text/text.h"
#include "engine/ui/canvas_group.h"
#include "engine/widgets/dropdown.h"
#include "net/push/awaited_answer.h"
#include "social/clan/clan_screens.h"
#include "social/groups/group_role_util.h"
#include "social/groups/membership_guard.h"
#include "ui/pools/instantiate_pool.h"
#include "ui/widgets/animated_button.h"

namespace racer::social {

// A permission of a role, with a check mark. Template: clan/permission_row.
class ClanRolePermEditorItem : public engine::Component {
 public:
  void Setup(GroupRolePerm permission, bool editable, bool enable);
  GroupRolePerm GetPermission() const { return Permissions; }
  bool IsEnabled() const { return Enable; }
  void OnToggleClick();
  void OnDescriptionClick();

 private:
  engine::Ref<engine::Text> nameText;
  engine::Ref<ui::AnimatedButton> toggleBtn;
  engine::Ref<engine::CanvasGroup> toggleGround;  // visible if the permission can be changed
  engine::Ref<engine::SceneObject> toggleMark;
  GroupRolePerm Permissions = GroupRolePerm::GroupApplication;
  bool Enable = false;

  BOOST_DESCRIBE_CLASS(ClanRolePermEditorItem, (Component), (OnToggleClick, OnDescriptionClick), (),
                       (nameText, toggleBtn, toggleGround, toggleMark))
};

// The permissions of a role. Changes stay here until they are saved.
class ClanRolePermEditorPanel : public engine::Component {
 public:
  void Init(const LocalGroupRole& role);
  // Builds the merged role on each call, so toggling a permission on and off again counts as no
  // change.
  bool IsPermissionsChange() const { return GetChangeRoleInfo() != roleInfo; }
  LocalGroupRole GetChangeRoleInfo() const;

 private:
  engine::Ref<engine::Text> tipsText;
  engine::Ref<ClanRolePermEditorItem> editorItemPre;
  engine::Ref<engine::SceneObject> editorItemParent;
  std::optional<ui::InstantiatePool<ClanRolePermEditorItem>> editorItemPool;
  // The role as last passed to Init. Toggles never write to it, which makes it the basis for the
  // comparison.
  LocalGroupRole roleInfo;

  BOOST_DESCRIBE_CLASS(ClanRolePermEditorPanel, (Component), (), (),
                       (tipsText, editorItemPre, editorItemParent))
};

// The roles of the player's clan. Only its leader can change them.
class ClanRoleDialog : public core::Dialog<> {
 public:
  void Show() override;
  // Asks for confirmation if there are unsaved changes.
  void BackBtnClick() override;
  void OnDropdownChanged(int index);
  void OnConfirmPermClick();
  void OnEditRoleNameClick();
  void OnAddRoleClick();

 private:
  // Reloads the role list and selects the given role. It draws nothing, so SetView has to follow.
  void InitData(std::int32_t roleId);
  void SetView();
  void EditRoleName(std::string title, std::function<void(const std::string& name)> onConfirm);
  bool CheckRoleName(const std::string& name) const;
  void Save(std::string_view request, const std::function<bool()>& send);
  void OnGroupRoleChanged();
  static void ShowSaveTips(std::function<void()> onConfirm, std::function<void()> onCancel);

  engine::Ref<engine::Dropdown> dropdown;
  engine::Ref<ui::AnimatedButton> confirmPermBtn, editRoleNameBtn, addRoleBtn;
  engine::Ref<ClanRolePermEditorPanel> rolePermEditorPanel;
  std::vector<LocalGroupRole> roleInfoList;
  // Index into roleInfoList and also the dropdown's value, so both must list the roles in the same
  // order.
  int mSelectIndex = 0;
  // The player's role when last checked; OnGroupRoleChanged compares it with the current one.
  std::int32_t ownRoleId = 0;
  MembershipGuard membershipGuard;
  core::AutoRefresh refresh;
  net::AwaitedAnswer saving;

  BOOST_DESCRIBE_CLASS(ClanRoleDialog, (Dialog<>),
                       (OnDropdownChanged, OnConfirmPermClick, OnEditRoleNameClick, OnAddRoleClick),
                       (),
                       (dropdown, confirmPermBtn, editRoleNameBtn, addRoleBtn, rolePermEditorPanel))
};

}  // namespace racer::social
