#pragma once

#include <optional>

#include "core/dialog/dialog.h"
#include "core/events/auto_refresh.h"
#include "engine/widgets/list_view.h"
#include "social/friends/friend_db.h"
#include "social/groups/group_rec_panel.h"
#include "social/profile/player_view.h"
#include "social/team/team_screens.h"
#include "social/user/user_state_mgr.h"
#include "ui/bubbles/tips_bubble.h"
#include "ui/pools/instantiate_pool.h"
#include "ui/widgets/tab_button_hub.h"

namespace racer::social {

// A member of the team. Template: team/member.
class TeamHallSelfMember : public engine::Component {
 public:
  void Setup(const std::string& userId, bool isLeader);
  const std::string& GetUserId() const { return userHead->GetUserId(); }
  const engine::RectTransform& GetHead() const { return userHead->GetRect(); }

 private:
  engine::Ref<UserHeadFrame> userHead;
  engine::Ref<UserNameText> userName;
  engine::Ref<UserOnlineState> userOnlineState;
  engine::Ref<engine::SceneObject> crown;

  BOOST_DESCRIBE_CLASS(TeamHallSelfMember, (Component), (), (),
                       (userHead, userName, userOnlineState, crown))
};

// The player's team, or only the player if there is none.
class TeamHallSelfPanel : public engine::Component {
 public:
  void UpdateTeamView();
  void OnMemberClick(engine::Ref<TeamHallSelfMember> member);
  void OnBubbleKickOutClick();
  void OnBubblePlayerInfoClick();
  void OnCreateClick();  // creates a team, or leaves the current one
  void OnClickShare();

  void OnCreated() override;

 private:
  engine::Ref<engine::Text> teamIdText, modeNameText;
  engine::Ref<engine::SceneObject> createBtn, leaveBtn, teamMemberParent, teamInviteItem;
  engine::Ref<TeamHallSelfMember> teamMemberPrefab;
  engine::Ref<ui::TipsBubbleBase> bubbleObj;
  std::string bubbleBindUser;
  std::vector<std::string> userIds;
  std::optional<ui::InstantiatePool<TeamHallSelfMember>> memberPool;
  core::AutoRefresh refresh;
  net::AwaitedAnswer leaving, sharing;

  BOOST_DESCRIBE_CLASS(TeamHallSelfPanel, (Component),
                       (OnMemberClick, OnBubbleKickOutClick, OnBubblePlayerInfoClick, OnCreateClick,
                        OnClickShare),
                       (),
                       (teamIdText, modeNameText, createBtn, leaveBtn, teamMemberParent,
                        teamInviteItem, teamMemberPrefab, bubbleObj))
};

// Friends who are online and can be invited to the team.
class TeamHallRecMemberPanel : public engine::Component {
 public:
  void Init();
  void OnInviteClick(engine::Ref<PlayerView> player);

  void OnCreated() override;

 private:
  void ShowRow(engine::SceneObject& row, int index);

  engine::Ref<engine::ListView> container;
  engine::Ref<engine::SceneObject> recFriendGroup, emptyPanel;
  std::vector<std::string> userIds;
  core::AutoRefresh refresh;

  BOOST_DESCRIBE_CLASS(TeamHallRecMemberPanel, (Component), (Init, OnInviteClick), (),
                       (container, recFriendGroup, emptyPanel))
};

// Lists other teams to join.
class TeamHallRecTeamPanel : public GroupRecPanel {
 protected:
  GroupType GetGroupType() const override { return GroupType::Team; }
  engine::Event<const Group::Groups&>& GetRecommendEvent() const override;
  std::string_view GetGroupRecommend() override;
  void OnClickItem(const LocalGroup& group) override;

 private:
  BOOST_DESCRIBE_CLASS(TeamHallRecTeamPanel, (GroupRecPanel), (), (), ())
};

// A setting of the team that is on or off. Template: team/setting_row.
class TeamHallSettingItem : public engine::Component {
 public:
  void UpdateSetting(const LocalGroup& team);
  // Toggles the setting at once, and toggles it back if the server refuses.
  void Flip(const LocalGroup& team);

 private:
  std::int32_t GetValue(const LocalGroup& team) const;
  void SetView();

  engine::Ref<engine::SceneObject> enableMark;
  std::string eventName;  // the request that changes it, such as EventNameConst::GroupMuteSwitch
  std::int32_t SettingValue = 0;
  net::AwaitedAnswer ruling;

  BOOST_DESCRIBE_CLASS(TeamHallSettingItem, (Component), (), (), (enableMark, eventName))
};

// The settings that the team's leader can change.
class TeamHallSettingPanel : public engine::Component {
 public:
  void Show();
  void OnClickEvent(engine::Ref<TeamHallSettingItem> item);

  void OnCreated() override;

 private:
  void SetView();
  void UpdateSettingBtn();
  void UpdateSettingItems(const LocalGroup& team);

  engine::Ref<engine::SceneObject> settingBtn;
  engine::Ref<ui::TipsBubbleBase> settingPanel;
  core::AutoRefresh refresh;

  BOOST_DESCRIBE_CLASS(TeamHallSettingPanel, (Component), (Show, OnClickEvent), (),
                       (settingBtn, settingPanel))
};

class TeamHallDialog : public core::Dialog<> {
 public:
  void Show() override;
  // Opens the tab with friends to invite.
  void ShowFriends() { tabHub->Select(0); }

  void RestoreFocus() override { ShowInvitation(); }

 private:
  // Asks about an invitation, unless another dialog is on top.
  void ShowInvitation();

  engine::Ref<TeamHallSelfPanel> selfPanel;
  engine::Ref<ui::TabButtonHub> tabHub;
  core::AutoRefresh refresh;

  BOOST_DESCRIBE_CLASS(TeamHallDialog, (Dialog<>), (ShowFriends), (), (selfPanel, tabHub))
};

}  // namespace racer::social
