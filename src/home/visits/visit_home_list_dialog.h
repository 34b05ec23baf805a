/*
 * Declares the dialog that lists players to visit and the row component that displays one of them.
 * The dialog keeps a vector of view models for each tab, and hands the entry at a row's index to
 * that row's Setup. A single list view serves both tabs, so its count must be set again whenever
 * the tab or the shown vector changes.
 */
#pragma once

#include "core/dialog/dialog.h"
#include "core/events/auto_refresh.h"
#include "net/db/local_user.h"
#include "net/push/awaited_answer.h"
#include "net/ws/pb.h"
#include "social/profile/player_view.h"

namespace racer::engine {
class ListView;
}
namespace racer::ui {
class TabButtonHub;
}

namespace racer::home {

// The first record fills the player view; the second supplies the experience from which the level
// is derived.
struct VisitHomeListItemVm {
  net::LocalUser userInfo;
  net::LocalUserEx userInfoEx;
};

// A player whose home can be visited. Template: home/visit_row.
class VisitHomeListItem : public engine::Component {
 public:
  void Setup(const VisitHomeListItemVm& viewModel);
  void OnClick();

 private:
  engine::Ref<social::PlayerView> playerView;
  engine::Ref<engine::Text> level;

  BOOST_DESCRIBE_CLASS(VisitHomeListItem, (Component), (OnClick), (), (playerView, level))
};

// Lists players to visit: friends, or players that the server suggests.
class VisitHomeListDialog : public core::Dialog<> {
 public:
  void Show() override;
  void ShowTab(int index);
  void OnRefresh();

 protected:
  void OnShowComplete() override;

 private:
  // The values double as button indices in `tabs`: Friends is 0 and Others is 1.
  enum Tab { Friends, Others };

  void ShowFriendList();
  void StrangerResp(const pb::HomeStrangerList& respectList);
  void Ask(bool isRefresh);
  void ShowUsers(bool keepsPlace = false);
  void ShowRow(engine::SceneObject& row, int item);

  engine::Ref<ui::TabButtonHub> tabs;
  engine::Ref<engine::ListView> scrollRect;
  engine::Ref<engine::SceneObject> loadingObj, emptyContent, refreshBtn;
  std::vector<VisitHomeListItemVm> friendList, strangerList;
  int showIndex = Friends;
  net::AwaitedAnswer loading;  // the request for strangerList
  core::AutoRefresh refresh;

  BOOST_DESCRIBE_CLASS(VisitHomeListDialog, (Dialog<>), (ShowTab, OnRefresh), (),
                       (tabs, scrollRect, loadingObj, emptyContent, refreshBtn))
};

}  // namespace racer::home
