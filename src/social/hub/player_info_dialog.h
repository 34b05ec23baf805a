#pragma once

#include "core/dialog/dialog.h"
#include "core/events/launch_events.h"
#include "core/events/news.h"
#include "net/push/awaited_answer.h"
#include "progression/player/player_level_slider.h"
#include "progression/stages/stage_display_item.h"
#include "social/clan/player_info_clan_view.h"
#include "social/hub/hub_screens.h"
#include "social/profile/player_view.h"

namespace racer::social {

// A player's card: who he is, and what one can do with him. It shows what is known at once, and
// then what the server adds.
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
  void OnStateTold(const core::EventStateTold&) { Query(); }  // the answer may have been lost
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
  core::News news;
  net::AwaitedAnswer removing;

  BOOST_DESCRIBE_CLASS(PlayerInfoDialog, (Dialog<PlayerInfoContext>),
                       (OnChatClick, OnDeleteClick, OnClickAddFriend, OnClickVisitHome, OnIdClick),
                       (),
                       (playerView, clanView, levelSlider, stageItem, trophy, playerId, likeNum,
                        strangerGroup, actions, chatBtn, deleteBtn, applyBtn))
};

}  // namespace racer::social
