#pragma once

#include "core/dialog/dialog.h"
#include "core/events/auto_refresh.h"
#include "core/events/launch_events.h"
#include "net/push/awaited_answer.h"
#include "progression/player/player_level_slider.h"
#include "progression/stages/stage_display_item.h"
#include "social/clan/player_info_clan_view.h"
#include "social/hub/hub_screens.h"
#include "social/profile/player_view.h"

namespace racer::social {

// A player's card, with buttons to chat, to visit the home, and to add or remove a friend. Updated
// when the server answers.
class PlayerInfoDialog : public core::Dialog<PlayerInfoContext> {
 public:
  void Show() override;
  void OnChatClick();
  void OnDeleteClick();
  void OnClickAddFriend();
  void OnClickVisitHome();
  void OnIdClick();

 private:
  void Query();
  // Asks again after a reconnect, because the answer may be lost.
  void OnStateReceived(const core::EventStateReceived&) { Query(); }
  void UpdateInfoContext();
  void DeleteFriend();
  void SetFriendView();
  void OnUserInfoQuery(const pb::UserInfo& userInfo);

  engine::Ref<PlayerView> playerView;
  engine::Ref<PlayerInfoClanView> clanView;
  engine::Ref<progression::PlayerLevelSlider> levelSlider;
  engine::Ref<progression::StageDisplayItem> stageItem;
  engine::Ref<engine::Text> trophy, playerId, likeNum;
  engine::Ref<engine::SceneObject> strangerGroup, actions, chatBtn, deleteBtn, applyBtn;
  core::AutoRefresh refresh;
  net::AwaitedAnswer removing;

  BOOST_DESCRIBE_CLASS(PlayerInfoDialog, (Dialog<PlayerInfoContext>),
                       (OnChatClick, OnDeleteClick, OnClickAddFriend, OnClickVisitHome, OnIdClick),
                       (),
                       (playerView, clanView, levelSlider, stageItem, trophy, playerId, likeNum,
                        strangerGroup, actions, chatBtn, deleteBtn, applyBtn))
};

}  // namespace racer::social
