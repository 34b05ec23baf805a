#pragma once

#include "social/profile/user_head_frame.h"
#include "social/profile/user_online_state.h"

namespace racer::social {

// A player in any list: picture, name, whether he is online. A tap opens his card. The template is
// "social/player_row"; rows that show more stand around it.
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

// Somebody who asks for something, with a yes and a no. The template is "social/application_row";
// its attributes `accept` and `refuse` say what the buttons call:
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
