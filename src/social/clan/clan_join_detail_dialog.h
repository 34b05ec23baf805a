#pragma once

#include "core/dialog/dialog.h"
#include "core/events/auto_refresh.h"
#include "core/events/launch_events.h"
#include "social/clan/clan_members.h"
#include "social/clan/clan_screens.h"
#include "ui/widgets/animated_button.h"
#include "ui/widgets/tab_button_hub.h"

namespace racer::social {

// Shows a clan's size, language, rule for joining and introduction.
class ClanTabJoinDetailView : public engine::Component {
 public:
  void SetUp(const LocalGroup& group);

 private:
  engine::Ref<engine::Text> member, language, condition, desc;

  BOOST_DESCRIBE_CLASS(ClanTabJoinDetailView, (Component), (), (),
                       (member, language, condition, desc))
};

// A clan as seen by players who are not in it: its details, its members, and a button to join.
// Shows the data that the client already has, and updates it when the server answers. Closes when
// the player has joined.
class ClanJoinDetailDialog : public core::Dialog<ClanJoinDetailDialogCtx> {
 public:
  void Show() override;
  void OnClickJoin();

 protected:
  void OnShowComplete() override { UpdateView(); }

 private:
  void UpdateView();
  void OnGroupInfoReq(const std::optional<LocalGroupFull>& group, const Group::Members&);
  void OnJoinedGroupAdded(const LocalGroup& group);
  // Asks again after a reconnect, because the answer may be lost.
  void OnStateReceived(const core::EventStateReceived&) { Ask(); }
  void Ask();

  engine::Ref<ClanTabJoinDetailView> detailPanel;
  engine::Ref<ClanMemberViewPanel> memberPanel;
  engine::Ref<ui::AnimatedButton> joinBtn;
  engine::Ref<engine::Text> nameText, idText;
  engine::Ref<ClanAvatarFrame> clanAvatar;
  engine::Ref<ui::TabButtonHub> tabPanel;
  LocalGroupFull groupFull;
  core::AutoRefresh refresh;

  BOOST_DESCRIBE_CLASS(ClanJoinDetailDialog, (Dialog<ClanJoinDetailDialogCtx>), (OnClickJoin), (),
                       (detailPanel, memberPanel, joinBtn, nameText, idText, clanAvatar, tabPanel))
};

}  // namespace racer::social
