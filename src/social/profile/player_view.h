#pragma once

#include "social/profile/user_head_frame.h"
#include "social/profile/user_online_state.h"

namespace racer::social {

// A player in any list, with avatar, name and online state. A tap opens the player's card.
// Template: social/player_row, which larger rows contain.
class PlayerView : public engine::Component {
 public:
  void Setup(const net::LocalUser& user);
  const net::LocalUser& GetViewModel() const { return ViewModel; }
  void OnClickEvent();

 private:
  engine::Ref<UserHeadFrame> userHead;
  engine::Ref<UserNameText> userName;
  engine::Ref<UserOnlineState> userOnlineState;
  net::LocalUser ViewModel;

  BOOST_DESCRIBE_CLASS(PlayerView, (Component), (OnClickEvent), (),
                       (userHead, userName, userOnlineState))
};

// A player with a request, and buttons to accept or refuse it. Template: social/application_row.
// Its attributes `accept` and `refuse` set what the buttons call:
//   accept="OnOperationClick(row, 1)" refuse="OnOperationClick(row, -1)"
class ApplicationPlayerView : public engine::Component {
 public:
  void Setup(const net::LocalUser& fromUser) { playerView->Setup(fromUser); }
  const std::string& GetUserId() const { return playerView->GetViewModel().UserID; }

 private:
  engine::Ref<PlayerView> playerView;

  BOOST_DESCRIBE_CLASS(ApplicationPlayerView, (Component), (), (), (playerView))
};

}  // namespace racer::social
