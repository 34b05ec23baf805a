/*
 * Fills a list of groups from either suggestions or a search, with isSearch deciding which answers
 * may change it. Ask() and OnSearch() set that flag, send a request and go through Await(), which
 * shows the loading object. A matching answer reaches UpdateView(), which ends the wait and
 * rebuilds `shown`; the list view then fills its rows by index through ShowRow(). Answers come as
 * events, so the handlers must be registered to receive them.
 */
#include "social/groups/group_rec_panel.h"

#include "social/base/event_name_const.h"
#include "social/base/social_controller.h"
#include "social/team/team_handler.h"

namespace racer::social {

using engine::Bind;

RACER_COMPONENT(GroupRecItem);

// Teams without an avatar keep the one in the template.
void GroupRecItem::Setup(const LocalGroup& group) {
  viewModel = group;
  if (group.Is(GroupType::Clan) || !group.FaceURL.empty()) icon->Setup(group.FaceURL);
  nameText->SetText(group.GroupName.empty() ? "ID: " + group.GroupID : group.GroupName);
  // With 12 members, a MemberMax of 50 gives "12/50" and a MemberMax of 0 gives "12".
  memberCountText->SetText(group.MemberMax < 1
                               ? std::to_string(group.MemberCount)
                               : fmt::format("{}/{}", group.MemberCount, group.MemberMax));
}

void GroupRecPanel::OnCreated() {
  recTeamParent->bind = Bind<&GroupRecPanel::ShowRow>(this);
  searchBar->Init();
  searchBar->onSearchAction = [this](const std::string& keyword) { OnSearch(keyword); };
  searchBar->onCancelAction = [this] { OnClickRefresh(); };
}

void GroupRecPanel::AddListenerInternal() {
  core::Context::Services<SocialController>().group.listener.OnGroupSearchResp +=
      Bind<&GroupRecPanel::OnSearchResp>(this);
  GetRecommendEvent() += Bind<&GroupRecPanel::OnRecommendResp>(this);
}

// Each removal must name the same event, method and object as its registration, so
// GetRecommendEvent() has to return the same event both times.
void GroupRecPanel::RemoveListenerInternal() {
  core::Context::Services<SocialController>().group.listener.OnGroupSearchResp -=
      Bind<&GroupRecPanel::OnSearchResp>(this);
  GetRecommendEvent() -= Bind<&GroupRecPanel::OnRecommendResp>(this);
}

// Keeps what the player is searching for, because the lobby shows its open tab again after each
// reconnect.
void GroupRecPanel::ViewShowInternal() {
  if (!searchBar->IsEmpty()) return;
  // Must come before Ask(): UpdateView() ends the current wait and hides the loading object, which
  // would undo what Ask() starts.
  UpdateView({});
  Ask();
}

void GroupRecPanel::ViewHideInternal() {
  searchBar->Clear();
  awaited.End();  // the answer will not be received
}

void GroupRecPanel::OnClickRefresh() {
  searchBar->Clear();
  Ask();
}

void GroupRecPanel::Ask() {
  isSearch = false;
  if (title) title->SetTerm("ui_suggestions");
  Await(GetGroupRecommend(), [this] { Ask(); });
}

void GroupRecPanel::OnSearch(const std::string& keyword) {
  isSearch = true;
  if (title) title->SetTerm("ui_results");
  core::Context::Services<SocialController>().group.SearchGroup(keyword, GetGroupType());
  // The keyword is captured by value because the caller's string may be gone by the time of a
  // reconnect.
  Await(EventNameConst::GroupSearch, [this, keyword] { OnSearch(keyword); });
}

void GroupRecPanel::Await(std::string_view request, std::function<void()> askAgain) {
  noResult->SetActive(false);
  awaited.Begin(*this, request, [this] { loadingObj->SetActive(false); });
  // askAgain runs Ask() or OnSearch(), so a resend passes through Await() again and sets up a new
  // wait.
  awaited.ResendAfterReconnect([askAgain = std::move(askAgain)] {
    askAgain();
    return true;
  });
  loadingObj->SetActive(true);
}

// Ignores suggestions that arrive after the player has started a search.
void GroupRecPanel::OnRecommendResp(const Group::Groups& groups) {
  if (!isSearch) UpdateView(groups);
}

void GroupRecPanel::OnSearchResp(GroupType type, const Group::Groups& found) {
  // The answer carries its group type, so a panel for clans ignores the results of a search for
  // teams.
  if (isSearch && type == GetGroupType()) UpdateView(found);
}

void GroupRecPanel::UpdateView(const Group::Groups& groups) {
  awaited.End();
  const auto team = TeamHandler::GetLocalTeam();
  shown.clear();
  for (const LocalGroup& group : groups) {
    if (team && team->GroupID == group.GroupID) continue;
    shown.push_back(group);
    // Changes only the copy in `shown`. With the default limit of 0, the row shows just the member
    // count.
    shown.back().MemberMax = GetMemberMax();
  }
  loadingObj->SetActive(false);
  noResult->SetActive(shown.empty());
  // `shown` must be complete before the count is set, because ShowRow() reads it by index and at()
  // throws if the index is out of range.
  recTeamParent->SetCount(static_cast<int>(shown.size()));
}

void GroupRecPanel::ShowRow(engine::SceneObject& row, int index) {
  row.Require<GroupRecItem>().Setup(shown.at(index));
}

}  // namespace racer::social
