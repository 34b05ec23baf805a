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

// A clan or team that can be joined; the template is "social/group_row".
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

// Clans or teams that look for members: the server's suggestions, or what a search has found. The
// player's own team never shows.
class GroupRecPanel : public ViewBase {
 public:
  void OnCreated() override;
  void OnItemClick(engine::Ref<GroupRecItem> item) { OnClickItem(item->GetGroup()); }
  void OnClickRefresh();

 protected:
  virtual GroupType GetGroupType() const = 0;
  // Where the suggestions arrive.
  virtual engine::Event<const Group::Groups&>& GetRecommendEvent() const = 0;
  // Asks for them, and gives the name of the request.
  virtual std::string_view GetGroupRecommend() = 0;
  virtual void OnClickItem(const LocalGroup& group) = 0;
  virtual std::int32_t GetMemberMax() const { return 0; }  // 0: not told

  void ViewShowInternal() override;
  void AddListenerInternal() override;
  void RemoveListenerInternal() override;

 private:
  void Ask();
  // What was asked for comes, or is asked for again when the connection is back.
  void Await(std::string_view request, std::function<void()> askAgain);
  void OnSearch(const std::string& keyword);
  void OnSearchResp(GroupType type, const Group::Groups& found);
  void OnRecommendResp(const Group::Groups& groups);
  void UpdateView(const Group::Groups& groups);
  void ShowRow(engine::SceneObject& row, int index);

  engine::Ref<engine::ListView> recTeamParent;
  engine::Ref<ui::SearchBar> searchBar;
  engine::Ref<engine::LocalisedText> title;  // teams have none
  engine::Ref<engine::SceneObject> noResult, loadingObj;
  Group::Groups shown;
  bool isSearch = false;
  net::AwaitedAnswer awaited;

  BOOST_DESCRIBE_CLASS(GroupRecPanel, (ViewBase), (OnItemClick, OnClickRefresh), (),
                       (recTeamParent, searchBar, title, noResult, loadingObj))
};

}  // namespace racer::social
