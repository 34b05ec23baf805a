#pragma once

#include <map>

#include "core/events/auto_refresh.h"
#include "engine/text/text.h"
#include "engine/widgets/list_view.h"
#include "net/push/awaited_answer.h"
#include "social/groups/group.h"
#include "social/profile/player_view.h"

namespace racer::social {

// Lists applications to join a group, the oldest first. The player can answer each one, or all of
// them at once. Template: social/applications.
class GroupApplicationPanel : public engine::Component {
 public:
  void Init(const std::string& groupId);
  void OnOptMemberApplication(engine::Ref<ApplicationPlayerView> view, int handleResult);
  void OnAcceptAllClick();
  void OnRejectAllClick();

  void OnCreated() override;

 private:
  void OnOptAllApplication(std::int32_t handleResult);
  void RequestApplications();
  void RefreshView();
  void ShowCount();
  void ShowRow(engine::SceneObject& row, int index);

  engine::Ref<engine::ListView> contentRect;
  engine::Ref<engine::Text> memberCountText;
  engine::Ref<engine::SceneObject> emptyPanel, answers;
  std::string clanId;
  std::vector<std::string> applicants;
  core::AutoRefresh refresh;
  // Pending answers by user ID. These users are hidden in the meantime.
  std::map<std::string, net::AwaitedAnswer> answering;
  net::AwaitedAnswer answeringAll;

  BOOST_DESCRIBE_CLASS(GroupApplicationPanel, (Component),
                       (OnOptMemberApplication, OnAcceptAllClick, OnRejectAllClick), (),
                       (contentRect, memberCountText, emptyPanel, answers))
};

}  // namespace racer::social
