#pragma once

#include "core/dialog/dialog.h"
#include "core/events/auto_refresh.h"
#include "home/hub/hub_data.h"
#include "home/visits/visits_screens.h"
#include "social/profile/user_head_frame.h"

namespace racer::engine {
class Icon;
}
namespace racer::net {
struct EventPushRefused;
}

namespace racer::home {

// Shows whose home it is and how many players like it. Template: home/host_card.
class HomeInfoItem : public engine::Component {
 public:
  void Setup(const pb::UserInfo& host);
  void SetLike(bool isLike, std::int64_t likeValue);
  // Likes are shown at once, and reverted if the server refuses them.
  void OnLike() { Like(true); }
  void OnNotLike() { Like(false); }

 private:
  void Like(bool isLiked);
  void OnRefused(const net::EventPushRefused& refusal);
  bool IsLiked() const { return !likeBtn->IsActive(); }

  engine::Ref<social::UserHeadFrame> headView;
  engine::Ref<social::UserNameText> userName;
  engine::Ref<engine::Text> level, likeNum, btnLikeNum;
  engine::Ref<engine::SceneObject> likeBtn, likeNumItem;
  std::int64_t likeNumValue = 0;
  bool hasChanged = false;

  BOOST_DESCRIBE_CLASS(HomeInfoItem, (Component), (OnLike, OnNotLike), (),
                       (headView, userName, level, likeNum, btnLikeNum, likeBtn, likeNumItem))
};

// Shown over the room while the player visits another home.
class VisitorHomeInfoDialog : public core::Dialog<VisitorHomeCtx> {
 public:
  void Show() override;
  bool HandleBackEvent() override;
  void OnBackClick();
  void OnClickAdd();
  void OnClickMotorcycle();

 private:
  void OnClosed() override;
  void Setup(const HubDataGuest& guestInfo);
  void ShowFriendship();

  engine::Ref<HomeInfoItem> item;
  engine::Ref<engine::SceneObject> addBtn;
  engine::Ref<engine::Icon> addBtnIcon;
  core::AutoRefresh refresh;

  BOOST_DESCRIBE_CLASS(VisitorHomeInfoDialog, (Dialog<VisitorHomeCtx>),
                       (OnBackClick, OnClickAdd, OnClickMotorcycle), (), (item, addBtn, addBtnIcon))
};

}  // namespace racer::home
