/*
 * Declares the dialog for finding new friends and the row it shows for each player found. The
 * dialog keeps the IDs of the players, and a row looks up the profile and the state of its buttons
 * when it is set up, so a refresh is enough to bring the rows up to date.
 */
#pragma once

#include "core/dialog/dialog.h"
#include "core/events/auto_refresh.h"
#include "engine/data/localised_text.h"
#include "engine/text/text_input.h"
#include "engine/widgets/list_view.h"
#include "net/push/awaited_answer.h"
#include "social/friends/friend_db.h"
#include "social/profile/player_view.h"
#include "social/user/user_mgr.h"

namespace racer::social {

// A player who can be added as a friend. Template: social/recommend_row.
class RecommendFriendView : public engine::Component {
 public:
  // Can be called again on the same row, for another user or after a change, as it sets every part
  // anew.
  void Setup(const std::string& userId);
  void OnClickAddFriend();

 private:
  engine::Ref<PlayerView> content;
  engine::Ref<engine::CanvasGroup> canvasGroup;
  engine::Ref<engine::SceneObject> applyBtn, applyEd;

  BOOST_DESCRIBE_CLASS(RecommendFriendView, (Component), (OnClickAddFriend), (),
                       (content, canvasGroup, applyBtn, applyEd))
};

// Finds new friends, from the server's suggestions or by a search for a name or an ID.
class FriendRecDialog : public core::Dialog<> {
 public:
  void Show() override;
  void OnClickSearch();
  void OnCancelSearchClick();
  void OnValueChanged(const std::string& text) { cancelSearchButton->SetActive(!text.empty()); }

 protected:
  // Show hides the panel, and it appears here, once the dialog has finished opening.
  void OnShowComplete() override { panel->SetActive(true); }

 private:
  void Ask();
  void SetView();
  void ShowRow(engine::SceneObject& row, int index);
  void OnUserRecommend(const CmsUsers& players);
  void OnUserInfos(const CmsUsers& players, bool isLookUp);
  void LoadRecommendPlayers(const CmsUsers& players);

  engine::Ref<engine::SceneObject> panel;
  engine::Ref<engine::TextInput> inputField;
  engine::Ref<engine::SceneObject> cancelSearchButton, noSearchResult, loadingObj;
  engine::Ref<engine::LocalisedText> title;
  engine::Ref<engine::Text> countText;
  engine::Ref<engine::ListView> content;
  // The players of the last accepted answer, in the server's order. The index of a row is an index
  // into this list.
  std::vector<std::string> userIds;
  // What the last Ask requested. It decides which of the two kinds of answer may fill the list.
  bool isSearch = false;
  core::AutoRefresh refresh;
  net::AwaitedAnswer awaited;

  BOOST_DESCRIBE_CLASS(FriendRecDialog, (Dialog<>),
                       (OnClickSearch, OnCancelSearchClick, OnValueChanged), (),
                       (panel, inputField, title, cancelSearchButton, noSearchResult, loadingObj,
                        countText, content))
};

}  // namespace racer::social
