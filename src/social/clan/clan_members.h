#pragma once

#include <map>

#include "core/events/auto_refresh.h"
#include "engine/text/text.h"
#include "engine/ui/shape.h"
#include "engine/widgets/list_view.h"
#include "progression/stages/stage_display_item.h"
#include "social/base/view_base.h"
#include "social/groups/group.h"
#include "social/profile/player_view.h"
#include "ui/bubbles/tips_bubble.h"

namespace racer::social {

// A member of a clan with role, trophies and stage. Template: clan/member_row.
class ClanMemberItem : public engine::Component {
 public:
  void Setup(const LocalGroupMember& member, const std::optional<LocalGroupRole>& role);
  const net::LocalUser& GetUser() const { return content->GetViewModel(); }
  const engine::RectTransform& GetHead() const { return userHead->GetRect(); }
  void OnClickEvent() { content->OnClickEvent(); }

 private:
  engine::Ref<PlayerView> content;
  engine::Ref<UserHeadFrame> userHead;
  engine::Ref<engine::Shape> ground;
  engine::Ref<engine::SceneObject> roleTag;  // hidden if the role has no name
  engine::Ref<engine::Text> roleText, trophyText;
  engine::Ref<progression::StageDisplayItem> stage;

  BOOST_DESCRIBE_CLASS(ClanMemberItem, (Component), (), (),
                       (content, userHead, ground, roleTag, roleText, trophyText, stage))
};

// Base class of lists of clan members.
class ClanMemberList : public ViewBase {
 public:
  std::string GroupId;

  void OnCreated() override;

 protected:
  void ShowMembers(std::vector<LocalGroupMember> list, std::map<std::int32_t, LocalGroupRole> dict);
  int GetMemberCount() const { return static_cast<int>(members.size()); }

 private:
  void ShowRow(engine::SceneObject& row, int index);

  engine::Ref<engine::ListView> memberParent;
  std::vector<LocalGroupMember> members;
  std::map<std::int32_t, LocalGroupRole> roles;
  core::AutoRefresh refresh;

  BOOST_DESCRIBE_CLASS(ClanMemberList, (ViewBase), (), (), (memberParent))
};

// The menu of a member of the player's own clan.
class ClanMemberBubble : public ui::TipsBubbleBase {
 public:
  void SetData(const engine::RectTransform& head, const LocalGroup& group,
               const net::LocalUser& user);
  // Updates the menu, or closes it if the player is no longer a member.
  void SetView();
  void OnPlayerInfoClick();
  void OnTransferClick();
  void OnKickOutClick();

 private:
  engine::Ref<engine::SceneObject> transferBtn, kickOutBtn;
  std::string groupId;
  net::LocalUser PlayerViewModel;

  BOOST_DESCRIBE_CLASS(ClanMemberBubble, (TipsBubbleBase),
                       (OnPlayerInfoClick, OnTransferClick, OnKickOutClick), (),
                       (transferBtn, kickOutBtn))
};

// The members of the player's own clan. A tap on another member opens a menu.
class ClanMemberPanel : public ClanMemberList {
 public:
  void OnClickBubbleEvent(engine::Ref<ClanMemberItem> item);

 protected:
  void ViewShowInternal() override;

 private:
  engine::Ref<ClanMemberBubble> memberBubble;

  BOOST_DESCRIBE_CLASS(ClanMemberPanel, (ClanMemberList), (OnClickBubbleEvent), (), (memberBubble))
};

// The members of any clan, shown once the server has sent them.
class ClanMemberViewPanel : public ClanMemberList {
 public:
  void OnCreated() override;

 protected:
  void ViewShowInternal() override;

 private:
  void OnGroupInfoReq(const std::optional<LocalGroupFull>& group, const Group::Members& members);
  void UpdateMemberPanel(const LocalGroupFull& group, const Group::Members& members);

  engine::Ref<engine::Text> memberNum;
  engine::Ref<engine::SceneObject> loadingPanel;

  BOOST_DESCRIBE_CLASS(ClanMemberViewPanel, (ClanMemberList), (), (), (memberNum, loadingPanel))
};

}  // namespace racer::social
