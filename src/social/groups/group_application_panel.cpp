/*
 * Lists the open applications of one group and sends the player's answers. RefreshView reads the
 * unanswered ones from GroupDB into `applicants`, and the list view then asks ShowRow for rows by
 * their index in that vector, so the vector and the row count have to change together. An answer
 * takes its rows away at once, and `answering` and `answeringAll` keep them hidden through later
 * refreshes while the answer is under way. Init has to set the group ID before there is anything
 * to show.
 */
#include "social/groups/group_application_panel.h"

#include "core/kits/text_kit.h"
#include "engine/data/localisation.h"
#include "net/db/db.h"
#include "social/base/constant.h"
#include "social/base/event_name_const.h"
#include "social/base/social_controller.h"
#include "social/groups/group_db.h"
#include "social/user/user_db.h"

namespace racer::social {

using engine::Bind;
using net::DB;

RACER_COMPONENT(GroupApplicationPanel);

void GroupApplicationPanel::OnCreated() {
  contentRect->bind = Bind<&GroupApplicationPanel::ShowRow>(this);
  auto& listener = core::Context::Services<SocialController>().group.listener;
  // Each of these events leads to the same full rebuild. Changes to the group itself count too,
  // because the member count is read from the stored group.
  refresh.Follow(*this, [this] { RefreshView(); });
  refresh.Follow(listener.OnGroupApplicationAdded);
  refresh.Follow(listener.OnGroupApplicationDeleted);
  refresh.Follow(listener.OnGroupApplicationAccepted);
  refresh.Follow(listener.OnGroupApplicationRejected);
  refresh.Follow(listener.OnGroupApplicationsReplaced);
  refresh.Follow(listener.OnGroupInfoChanged);
}

void GroupApplicationPanel::Init(const std::string& groupId) {
  clanId = groupId;
  RefreshView();
}

void GroupApplicationPanel::RefreshView() {
  applicants.clear();
  for (const auto& request : GroupDB::GetAdminGroupApplicationByGroupID(clanId, true)) {
    // While an answer to all is under way, this hides even an application that arrives in the
    // meantime. For a user without an answer so far, the lookup adds an idle entry to `answering`.
    const bool isAnswered = answeringAll.IsUnderWay() || answering[request.UserID].IsUnderWay();
    if (!isAnswered) applicants.push_back(request.UserID);
  }
  contentRect->SetCount(static_cast<int>(applicants.size()), true);
  ShowCount();
}

void GroupApplicationPanel::ShowCount() {
  const auto group = GroupDB::GetJoinedGroup(clanId);
  memberCountText->SetText(group ? core::TextKit::FormatWithLabel(
                                       "label_club_member", std::to_string(group->MemberCount))
                                 : "");
  emptyPanel->SetActive(applicants.empty());
  answers->SetActive(!applicants.empty());
}

void GroupApplicationPanel::ShowRow(engine::SceneObject& row, int index) {
  // `at` throws if the list asks for a row beyond the end of `applicants`.
  row.Require<ApplicationPlayerView>().Setup(UserDB::GetUserInfo(applicants.at(index)));
}

// Removes the row at once. Puts it back if the server refuses.
void GroupApplicationPanel::OnOptMemberApplication(engine::Ref<ApplicationPlayerView> view,
                                                   int handleResult) {
  const std::string userId = view->GetUserId();
  const bool isAsked = answering[userId].Order(
      *this, EventNameConst::GroupApplicationResponse,
      [&] {
        return core::Context::Services<SocialController>().group.ProcessGroupApplication(
            clanId, userId, handleResult);
      },
      DB::Watch([clan = clanId, userId] { return !GroupDB::IsApplicant(clan, userId); }),
      [this, userId](bool) {
        RefreshView();
        // A user who is listed again still has an open application in the database, so the stored
        // list may be out of date.
        if (std::ranges::count(applicants, userId) > 0) RequestApplications();
      });
  const auto place = std::ranges::find(applicants, userId);
  if (!isAsked || place == applicants.end()) return;
  // Taken before the erase, which invalidates `place`. If B is answered in A, B, C, the index is
  // 1.
  const auto index = static_cast<int>(place - applicants.begin());
  applicants.erase(place);
  contentRect->Remove(index, 1);
  ShowCount();
}

// Requests the list, because the server may accept an answer without pushing the change.
void GroupApplicationPanel::RequestApplications() {
  core::Context::Services<SocialController>().group.SyncGroupAdminApplicationList();
}

void GroupApplicationPanel::OnAcceptAllClick() { OnOptAllApplication(Constant::AcceptApplication); }
void GroupApplicationPanel::OnRejectAllClick() { OnOptAllApplication(Constant::RejectApplication); }

// Counts as done when any application is closed. The others may stay open, for example if the clan
// is full.
void GroupApplicationPanel::OnOptAllApplication(std::int32_t handleResult) {
  const bool isAsked = answeringAll.Order(
      *this, EventNameConst::GroupAllApplicationResponse,
      [&] {
        return core::Context::Services<SocialController>().group.ProcessGroupAllApplication(
            clanId, handleResult);
      },
      DB::Watch([clan = clanId, all = applicants] {
        return !std::ranges::all_of(
            all, [&](const std::string& userId) { return GroupDB::IsApplicant(clan, userId); });
      }),
      [this](bool) {
        RefreshView();
        if (!applicants.empty()) RequestApplications();
      });
  if (!isAsked) return;
  applicants.clear();
  contentRect->SetCount(0);
  ShowCount();
}

}  // namespace racer::social
