/*
 * Shows the roles of the player's clan in a dropdown and lets the owner change permissions, rename
 * a role or add one. The selected role is copied into the editor panel, whose rows hold the
 * toggles until GetChangeRoleInfo merges them into another copy. The three edits go through Save,
 * which recognises success by comparing the clan's roles with an earlier snapshot, then reloads
 * and redraws. Role and member events lead to OnGroupRoleChanged, which also reloads unless
 * unsaved toggles would be lost. InitData has to run before SetView, which uses the list and index
 * it sets.
 */
#include "social/clan/clan_role_dialog.h"

#include "core/dialog/common_msg_dialog.h"
#include "core/dialog/tips_dialog.h"
#include "engine/data/localisation.h"
#include "engine/text/utf8.h"
#include "net/account/login_helper.h"
#include "net/db/db.h"
#include "social/base/event_name_const.h"
#include "social/base/social_controller.h"
#include "social/clan/clan_handler.h"

namespace racer::social {

using core::TipsDialog;
using engine::Localise;

RACER_COMPONENT(ClanRolePermEditorItem);
RACER_COMPONENT(ClanRolePermEditorPanel);
RACER_COMPONENT(ClanRoleDialog);

namespace {

constexpr int MinLength = 2, MaxLength = 16;

}  // namespace

void ClanRolePermEditorItem::Setup(GroupRolePerm permission, bool editable, bool enable) {
  Permissions = permission;
  Enable = enable;
  nameText->SetText(GroupRoleUtil::GetPermName(permission));
  toggleBtn->SetInteractable(editable);
  // The bool becomes an alpha of 1 or 0, so the toggle's group is either fully shown or invisible.
  toggleGround->SetAlpha(editable);
  toggleMark->SetActive(enable);
}

// Changes only the row. The panel reads the state back through IsEnabled when it compares or
// collects the changes.
void ClanRolePermEditorItem::OnToggleClick() {
  Enable = !Enable;
  toggleMark->SetActive(Enable);
}

void ClanRolePermEditorItem::OnDescriptionClick() {
  TipsDialog::ShowDialog(GroupRoleUtil::GetPermDescription(Permissions));
}

void ClanRolePermEditorPanel::Init(const LocalGroupRole& role) {
  roleInfo = role;
  // Role ids are capped at GroupCustom, so custom roles share one text. If GroupCustom were 10,
  // ids 10 and 14 would both use the key ending in 10, while id 3 keeps its own. Adding 0 makes
  // the constant a plain int, the type std::min gets from RoleId.
  tipsText->SetText(Localise(fmt::format("clan_role_permission_tips_{}",
                                         std::min(role.RoleId, GroupRole::GroupCustom + 0))));
  // The pool is created on the first call and reused for later roles.
  if (!editorItemPool) editorItemPool.emplace(editorItemPre);
  const auto permissions = GroupRoleUtil::GetEditablePermissions();
  const auto items =
      editorItemPool->InstantiateAll(static_cast<int>(permissions.size()), *editorItemParent);
  for (std::size_t i = 0; i < items.size(); ++i) {
    items[i]->Setup(permissions[i], role.NotEditable == 0,
                    GroupRoleUtil::QueryPermission(role, permissions[i]));
  }
}

LocalGroupRole ClanRolePermEditorPanel::GetChangeRoleInfo() const {
  LocalGroupRole changed = roleInfo;
  // Before the first Init there are no rows, so the role comes back untouched and counts as
  // unchanged.
  if (!editorItemPool) return changed;
  for (const ClanRolePermEditorItem* item : editorItemPool->GetAllActivationItem()) {
    GroupRoleUtil::ModifyPermission(changed, item->GetPermission(), item->IsEnabled());
  }
  return changed;
}

void ClanRoleDialog::Show() {
  Dialog::Show();
  auto& listener = core::Context::Services<SocialController>().group.listener;
  refresh.Follow(*this, [this] { OnGroupRoleChanged(); });
  refresh.Follow(listener.OnGroupRoleAdded);
  refresh.Follow(listener.OnGroupRoleUpdate);
  refresh.Follow(listener.OnGroupMemberChanged);
  if (const auto clan = ClanHandler::GetLocalClan()) {
    membershipGuard.Begin(clan->GroupID, [this] { Close(); });
  }
  // Has to be known before SetView, which shows the edit buttons only to the owner. It also makes
  // the player's own role the first selection.
  ownRoleId = ClanHandler::GetMemberRole(net::LoginHelper::GetUserId());
  InitData(ownRoleId);
  SetView();
}

void ClanRoleDialog::BackBtnClick() {
  if (!rolePermEditorPanel->IsPermissionsChange()) return Dialog::BackBtnClick();
  ShowSaveTips(
      [dialog = engine::Ref<ClanRoleDialog>(this)] {
        // The dialog may be gone by the time the player answers, so the Ref is tested first.
        if (dialog) dialog->Close();
      },
      {});
}

void ClanRoleDialog::InitData(std::int32_t roleId) {
  roleInfoList = ClanHandler::GetGroupRoles();
  const auto role = std::ranges::find(roleInfoList, roleId, &LocalGroupRole::RoleId);
  // With ids 1, 2 and 10, a roleId of 10 gives index 2. An id that is not in the list, such as
  // that of a deleted role, gives 0.
  mSelectIndex = role == roleInfoList.end() ? 0 : static_cast<int>(role - roleInfoList.begin());
}

void ClanRoleDialog::SetView() {
  const bool isOwner = ownRoleId == GroupRole::GroupOwner;
  for (const auto& button : {confirmPermBtn, editRoleNameBtn, addRoleBtn}) {
    button->GetObject().SetActive(isOwner);
  }
  // With a limit of 5 the button works at 4 roles and is disabled at 5.
  addRoleBtn->SetInteractable(std::ssize(roleInfoList) < ClanManager::GetConfig().ClanRoleLimit);
  std::vector<std::string> names;
  for (const LocalGroupRole& role : roleInfoList) names.push_back(GroupRoleUtil::GetRoleName(role));
  dropdown->SetOptions(std::move(names));
  // Set without notifying, because OnDropdownChanged could otherwise ask about unsaved changes
  // during a redraw.
  dropdown->SetValueWithoutNotify(mSelectIndex);
  if (!roleInfoList.empty()) rolePermEditorPanel->Init(roleInfoList[mSelectIndex]);
}

void ClanRoleDialog::OnDropdownChanged(int index) {
  // The dropdown already shows the new entry at this point, but mSelectIndex moves only when the
  // switch goes ahead. A cancelled question can therefore put the old entry back.
  const auto select = [dialog = engine::Ref<ClanRoleDialog>(this), index] {
    if (!dialog) return;
    dialog->mSelectIndex = index;
    dialog->rolePermEditorPanel->Init(dialog->roleInfoList.at(index));
  };
  if (!rolePermEditorPanel->IsPermissionsChange()) return select();
  ShowSaveTips(select, [dialog = engine::Ref<ClanRoleDialog>(this)] {
    if (dialog) dialog->dropdown->SetValueWithoutNotify(dialog->mSelectIndex);
  });
}

void ClanRoleDialog::ShowSaveTips(std::function<void()> onConfirm, std::function<void()> onCancel) {
  core::CommonMsgDialogCtx question;
  question.Title = Localise("notice");
  question.Msg = Localise("save_tip");
  question.BtnTxtPositive = Localise("confirm");
  question.BtnTxtNegative = Localise("cancel");
  question.PositiveAction = std::move(onConfirm);
  question.NegativeAction = std::move(onCancel);
  core::Open<core::CommonMsgDialog>(std::move(question));
}

void ClanRoleDialog::OnConfirmPermClick() {
  if (!rolePermEditorPanel->IsPermissionsChange()) {
    return TipsDialog::ShowDialog(Localise("no_change"));
  }
  const LocalGroupRole wanted = rolePermEditorPanel->GetChangeRoleInfo();
  // The callback refers to the local role, so it must be called before this method returns.
  Save(EventNameConst::GroupRoleUpdate,
       [&] { return core::Context::Services<SocialController>().group.UpdateGroupRole(wanted); });
}

// Any change to the roles counts as success. The new name may differ from the requested one,
// because the server masks forbidden words.
void ClanRoleDialog::Save(std::string_view request, const std::function<bool()>& send) {
  // The snapshot is taken before the request is sent, and find returns the first role that has no
  // identical copy in it. If role 2 was "B" and is now "C", the result is 2; a new role 11 gives
  // 11. A role that was only deleted gives nullopt.
  const auto find = [before = ClanHandler::GetGroupRoles()]() -> std::optional<std::int32_t> {
    for (const LocalGroupRole& role : ClanHandler::GetGroupRoles()) {
      if (std::ranges::count(before, role) == 0) return role.RoleId;
    }
    return std::nullopt;
  };
  const auto isChanged = [find] { return find().has_value(); };
  saving.Order(*this, request, send, net::DB::Watch(isChanged), [this, find](bool isSaved) {
    if (!isSaved) return;
    // Selects the role that was changed or added, or keeps the current selection if none is found.
    InitData(find().value_or(roleInfoList.at(mSelectIndex).RoleId));
    SetView();
    TipsDialog::ShowDialog(Localise("guild_modify_success"));
  });
}

void ClanRoleDialog::EditRoleName(std::string title,
                                  std::function<void(const std::string& name)> onConfirm) {
  EditorNameContext context;
  context.title = std::move(title);
  context.tips = Localise("rename_check_error");
  context.checkName = [dialog = engine::Ref<ClanRoleDialog>(this)](const std::string& name) {
    return dialog && dialog->CheckRoleName(name);
  };
  context.onConfirmClick = std::move(onConfirm);
  core::Open<EditorNameDialog>(std::move(context));
}

void ClanRoleDialog::OnEditRoleNameClick() {
  if (roleInfoList.empty()) return;
  // The role is copied now, because the list and the selection may change while the name is being
  // typed.
  EditRoleName(Localise("edit"), [dialog = engine::Ref<ClanRoleDialog>(this),
                                  role = roleInfoList[mSelectIndex]](const std::string& name) {
    LocalGroupRole renamed = role;
    renamed.RoleName = name;
    if (!dialog) return;
    dialog->Save(EventNameConst::GroupRoleUpdate, [&] {
      return core::Context::Services<SocialController>().group.UpdateGroupRole(renamed);
    });
  });
}

void ClanRoleDialog::OnAddRoleClick() {
  const auto add = [dialog = engine::Ref<ClanRoleDialog>(this)](const std::string& name) {
    // Looked up only when the name is confirmed, since the player may have left the clan in the
    // meantime.
    const auto clan = ClanHandler::GetLocalClan();
    if (!clan || !dialog) return;
    dialog->Save(EventNameConst::GroupRoleAdd, [&] {
      return core::Context::Services<SocialController>().group.AddGroupRole(clan->GroupID, name);
    });
  };
  EditRoleName(Localise("role"), add);
}

bool ClanRoleDialog::CheckRoleName(const std::string& name) const {
  const int length = engine::CountUtf16(name);
  // A role being renamed is in this list as well, so its present name also counts as taken.
  const bool isTaken = std::ranges::any_of(roleInfoList, [&](const LocalGroupRole& role) {
    return GroupRoleUtil::GetRoleName(role) == name;
  });
  // The order decides the message: an empty name is too short as well but gets its own text.
  // Lengths 2 and 16 pass, 1 and 17 fail.
  const char* fault = name.empty()                               ? "rename_null_error"
                      : length < MinLength || length > MaxLength ? "rename_check_error"
                      : isTaken                                  ? "rename_exist_error"
                                                                 : nullptr;
  if (fault) TipsDialog::ShowDialog(Localise(fault));
  return !fault;
}

// Keeps unsaved changes, unless the player's own role has changed.
void ClanRoleDialog::OnGroupRoleChanged() {
  const std::int32_t role = ClanHandler::GetMemberRole(net::LoginHelper::GetUserId());
  // The exchange stores the new role and yields the old one, so a change of role is noticed once
  // and not again at the next event.
  const bool hasOtherRole = std::exchange(ownRoleId, role) != role;
  const LocalGroupRole shown = rolePermEditorPanel->GetChangeRoleInfo();
  // If the clan already has the role exactly as shown, the toggles have been saved and a reload
  // loses nothing.
  const bool isSaved = std::ranges::count(ClanHandler::GetGroupRoles(), shown) > 0;
  if (rolePermEditorPanel->IsPermissionsChange() && !isSaved && !hasOtherRole) return;
  // Selecting by id keeps the same role on screen even if its position in the list has moved.
  InitData(shown.RoleId);
  SetView();
}

}  // namespace racer::social
