#include "social/groups/group_application_panel.h"

#include "core/events/event_bus.h"
#include "core/kits/text_kit.h"
#include "engine/data/localisation.h"
#include "social/base/constant.h"
#include "social/base/social_controller.h"
#include "social/groups/group_db.h"
#include "social/user/user_db.h"

namespace racer::social {

using engine::Bind;

RACER_COMPONENT(GroupApplicationPanel);

void GroupApplicationPanel::OnCreated() {
  contentRect->bind = Bind<&GroupApplicationPanel::ShowRow>(this);
  auto& listener = core::Context::Services<SocialController>().group.listener;
  const auto refresh = Bind<&GroupApplicationPanel::OnApplicationsChanged>(this);
  listener.OnGroupApplicationAdded += refresh;
  listener.OnGroupApplicationDeleted += refresh;
  listener.OnGroupApplicationAccepted += refresh;
  listener.OnGroupApplicationRejected += refresh;
  listener.OnGroupApplicationsReplaced += Bind<&GroupApplicationPanel::RefreshView>(this);
  core::Bus().Subscribe(Bind<&GroupApplicationPanel::OnRefused>(this));
  listener.OnGroupInfoChanged += Bind<&GroupApplicationPanel::OnGroupInfoChanged>(this);
}

void GroupApplicationPanel::Init(const std::string& groupId) {
  clanId = groupId;
  RefreshView();
}

void GroupApplicationPanel::OnGroupInfoChanged(const LocalGroup& group) {
  if (group.GroupID == clanId) RefreshView();
}

void GroupApplicationPanel::RefreshView() {
  applicants.clear();
  for (const auto& request : GroupDB::GetAdminGroupApplicationByGroupID(clanId, true)) {
    applicants.push_back(request.UserID);
  }
  contentRect->SetCount(static_cast<int>(applicants.size()), true);
  ShowCount();
}

void GroupApplicationPanel::ShowCount() {
  const auto group = GroupDB::GetJoinedGroup(clanId);
  memberCountText->SetText(
      group ? core::TextKit::GetLabelled("label_club_member", std::to_string(group->MemberCount))
            : "");
  emptyPanel->SetActive(applicants.empty());
  answers->SetActive(!applicants.empty());
}

void GroupApplicationPanel::ShowRow(engine::SceneObject& row, int index) {
  row.GetComponent<ApplicationPlayerView>()->Setup(UserDB::GetUserInfo(applicants.at(index)));
}

// The row leaves at once; it returns when the server decides otherwise.
void GroupApplicationPanel::OnOptMemberApplication(engine::Ref<ApplicationPlayerView> view,
                                                   int handleResult) {
  const std::string userId = view->GetUserId();
  core::Context::Services<SocialController>().group.ProcessGroupApplication(clanId, userId,
                                                                            handleResult);
  const auto place = std::find(applicants.begin(), applicants.end(), userId);
  if (place == applicants.end()) return;
  const auto index = static_cast<int>(place - applicants.begin());
  applicants.erase(place);
  contentRect->Remove(index, 1);
  ShowCount();
}

void GroupApplicationPanel::OnAcceptAllClick() { OnOptAllApplication(Constant::AcceptApplication); }
void GroupApplicationPanel::OnRejectAllClick() { OnOptAllApplication(Constant::RejectApplication); }

void GroupApplicationPanel::OnOptAllApplication(std::int32_t handleResult) {
  core::Context::Services<SocialController>().group.ProcessGroupAllApplication(clanId,
                                                                               handleResult);
  applicants.clear();
  contentRect->SetCount(0);
  ShowCount();
}

}  // namespace racer::social
