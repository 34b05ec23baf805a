#pragma once

#include "engine/data/localised_text.h"
#include "engine/text/text.h"
#include "engine/widgets/list_view.h"
#include "net/push/awaited_answer.h"
#include "social/base/view_base.h"
#include "social/groups/group.h"
#include "social/profile/user_head_frame.h"
#include "ui/widgets/search_bar.h"

namespace racer::social {

// A clan or team that can be joined. Template: social/group_row.
class GroupRecItem : public engine::Component {
 public:
  void Setup(const LocalGroup& group);
  const LocalGroup& GetGroup() const { return viewModel; }

 private:
  engine::Ref<ClanAvatarFrame> icon;
  engine::Ref<engine::Text> nameText, memberCountText;
  LocalGroup viewModel;

  BOOST_DESCRIBE_CLASS(GroupRecItem, (Component), (), (), (icon, nameText, memberCountText))
};

// Lists clans or teams to join, from the server's suggestions or a search. Leaves out the player's
// own team.
class GroupRecPanel : public ViewBase {
 public:
  void OnCreated() override;
  void OnItemClick(engine::Ref<GroupRecItem> item) { OnClickItem(item->GetGroup()); }
  void OnClickRefresh();

 protected:
  virtual GroupType GetGroupType() const = 0;
  // The event that delivers the suggestions.
  virtual engine::Event<const Group::Groups&>& GetRecommendEvent() const = 0;
  // Requests suggestions and returns the name of the request.
  virtual std::string_view GetGroupRecommend() = 0;
  virtual void OnClickItem(const LocalGroup& group) = 0;
  virtual std::int32_t GetMemberMax() const { return 0; }  // 0 hides the limit

  void ViewShowInternal() override;
  void ViewHideInternal() override;
  void AddListenerInternal() override;
  void RemoveListenerInternal() override;

 private:
  void Ask();
  // Waits for the answer. If the connection drops, sends the request again after the reconnect.
  void Await(std::string_view request, std::function<void()> askAgain);
  void OnSearch(const std::string& keyword);
  void OnSearchResp(GroupType type, const Group::Groups& found);
  void OnRecommendResp(const Group::Groups& groups);
  void UpdateView(const Group::Groups& groups);
  void ShowRow(engine::SceneObject& row, int index);

  engine::Ref<engine::ListView> recTeamParent;
  engine::Ref<ui::SearchBar> searchBar;
  engine::Ref<engine::LocalisedText> title;  // null for teams
  engine::Ref<engine::SceneObject> noResult, loadingObj;
  Group::Groups shown;
  bool isSearch = false;
  net::AwaitedAnswer awaited;

  BOOST_DESCRIBE_CLASS(GroupRecPanel, (ViewBase), (OnItemClick, OnClickRefresh), (),
                       (recTeamParent, searchBar, title, noResult, loadingObj))
};

}  // namespace racer::social
