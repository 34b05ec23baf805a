#pragma once

#include "core/dialog/dialog.h"
#include "core/events/launch_events.h"
#include "engine/text/text.h"
#include "engine/widgets/list_view.h"
#include "social/friends/friend.h"
#include "social/profile/player_view.h"

namespace racer::social {

// Who wants to be the player's friend, with an answer for each and for all.
class FriendApplicationDialog : public core::Dialog<> {
 public:
  void Show() override;
  void OnOptFriendApplication(engine::Ref<ApplicationPlayerView> view, int result);
  void OnAcceptAllClick();
  void OnRejectAllClick();

 private:
  void OptAll(std::int32_t result);
  void LoadApplicants();
  void ShowRow(engine::SceneObject& row, int index);
  void Remove(const std::string& userId);
  void RefreshNum();
  void OnApplicationAdded(const LocalFriendRequest& request);
  void OnApplicationGone(const LocalFriendRequest& request) { Remove(request.FromUserID); }
  void OnFriendsChanged(const LocalFriend&) { RefreshNum(); }
  void OnRefused(const net::EventPushRefused&) { LoadApplicants(); }
  void OnStateTold(const core::EventStateTold&) { LoadApplicants(); }

  engine::Ref<engine::ListView> content;
  engine::Ref<engine::Text> numText;
  engine::Ref<engine::SceneObject> empty, answers;
  std::vector<std::string> applicants;

  BOOST_DESCRIBE_CLASS(FriendApplicationDialog, (Dialog<>),
                       (OnOptFriendApplication, OnAcceptAllClick, OnRejectAllClick), (),
                       (content, numText, empty, answers))
};

}  // namespace racer::social
