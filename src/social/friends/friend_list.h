#pragma once

#include "core/events/auto_refresh.h"
#include "engine/text/text_input.h"
#include "engine/widgets/list_view.h"
#include "progression/stages/stage_display_item.h"
#include "social/friends/friend.h"
#include "social/profile/player_view.h"

namespace racer::social {

// Returns a text such as "Friends: 23/100".
std::string GetFriendCountText();

// A friend with trophies and stage. Template: social/friend_row.
class FriendView : public engine::Component {
 public:
  void Setup(const std::string& userId);

 private:
  engine::Ref<PlayerView> content;
  engine::Ref<progression::StageDisplayItem> stage;
  engine::Ref<engine::Text> trophy;

  BOOST_DESCRIBE_CLASS(FriendView, (Component), (), (), (content, stage, trophy))
};

// The player's friends, with a search field. A tap on the title folds the list.
class FriendList : public engine::Component {
 public:
  void LoadFriends();
  void EndSearch();
  void OnClickSearch();
  void OnListTitleClick() { SetListEnable(!listEnable); }

  void OnCreated() override;

 private:
  void ShowFriend(engine::SceneObject& row, int index);
  void SetListEnable(bool enable);

  engine::Ref<engine::ListView> friendList;
  engine::Ref<engine::TextInput> searchInput;
  engine::Ref<engine::Text> countText;
  engine::Ref<engine::SceneObject> arrowClosed, arrowOpen, noResult;
  bool listEnable = true;
  std::vector<LocalFriend> friends;
  std::string keyword;  // of the last search
  core::AutoRefresh refresh;

  BOOST_DESCRIBE_CLASS(FriendList, (Component), (OnClickSearch, OnListTitleClick), (),
                       (friendList, searchInput, countText, arrowClosed, arrowOpen, noResult))
};

// The friends tab of the social hub.
class FriendsPanel : public engine::Component {
 public:
  void Show();  // also called to refresh the tab, for example after a reconnect
  void Hide();
  void OnApplicationClick();
  void OnRecommendClick();
  void OnTeamClick();

  void OnCreated() override;

 private:
  void RefreshView();

  engine::Ref<FriendList> friendListPanel;
  engine::Ref<engine::SceneObject> EmptyContent, redDot;
  engine::Ref<engine::Text> redDotCount;
  core::AutoRefresh refresh;

  BOOST_DESCRIBE_CLASS(FriendsPanel, (Component),
                       (Show, Hide, OnApplicationClick, OnRecommendClick, OnTeamClick), (),
                       (friendListPanel, EmptyContent, redDot, redDotCount))
};

}  // namespace racer::social
