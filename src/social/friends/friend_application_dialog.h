#pragma once

#include <map>

#include "core/dialog/dialog.h"
#include "core/events/auto_refresh.h"
#include "engine/text/text.h"
#include "engine/widgets/list_view.h"
#include "net/push/awaited_answer.h"
#include "social/friends/friend.h"
#include "social/profile/player_view.h"

namespace racer::social {

// Lists friend requests. The player can answer each one, or all of them at once.
class FriendApplicationDialog : public core::Dialog<> {
 public:
  void Show() override;
  void OnOptFriendApplication(engine::Ref<ApplicationPlayerView> view, int result);
  void OnAcceptAllClick();
  void OnRejectAllClick();

 private:
  void OptAll(std::int32_t result);
  void OnAnswered(bool isDone, const std::vector<std::string>& userIds, std::int32_t result);
  void LoadApplicants();
  void ShowRow(engine::SceneObject& row, int index);
  void RefreshNum();

  engine::Ref<engine::ListView> content;
  engine::Ref<engine::Text> numText;
  engine::Ref<engine::SceneObject> empty, answers;
  std::vector<std::string> applicants;
  core::AutoRefresh refresh;
  // Pending answers by user ID. These users are hidden in the meantime.
  std::map<std::string, net::AwaitedAnswer> answering;
  net::AwaitedAnswer answeringAll;

  BOOST_DESCRIBE_CLASS(FriendApplicationDialog, (Dialog<>),
                       (OnOptFriendApplication, OnAcceptAllClick, OnRejectAllClick), (),
                       (content, numText, empty, answers))
};

}  // namespace racer::social
