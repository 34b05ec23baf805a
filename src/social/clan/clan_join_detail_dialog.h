#pragma once

#include "core/dialog/dialog.h"
#include "core/events/launch_events.h"
#include "core/events/news.h"
#include "social/clan/clan_members.h"
#include "social/clan/clan_screens.h"
#include "ui/widgets/animated_button.h"
#include "ui/widgets/tab_button_hub.h"

namespace racer::social {

// What a clan tells about itself.
class ClanTabJoinDetailView : public engine::Component {
 public:
  void SetUp(const LocalGroup& group);

 private:
  engine::Ref<engine::Text> member, language, condition, desc;

  BOOST_DESCRIBE_CLASS(ClanTabJoinDetailView, (Component), (), (),
                       (member, language, condition, desc))
};

// A clan seen from outside: what it is like, who is in it, and the way in. It shows what is known
// at once, and then what the server adds. Who has joined sees the clan from inside.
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
  void OnStateTold(const core::EventStateTold&) { Ask(); }  // the answer may have been lost
  void Ask();

  engine::Ref<ClanTabJoinDetailView> detailPanel;
  engine::Ref<ClanMemberViewPanel> memberPanel;
  engine::Ref<ui::AnimatedButton> joinBtn;
  engine::Ref<engine::Text> nameText, idText;
  engine::Ref<ClanAvatarFrame> clanAvatar;
  engine::Ref<ui::TabButtonHub> tabPanel;
  LocalGroupFull groupFull;
  core::News news;

  BOOST_DESCRIBE_CLASS(ClanJoinDetailDialog, (Dialog<ClanJoinDetailDialogCtx>), (OnClickJoin), (),
                       (detailPanel, memberPanel, joinBtn, nameText, idText, clanAvatar, tabPanel))
};

}  // namespace racer::social
