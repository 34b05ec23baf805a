#pragma once

#include "net/account/login_helper.h"
#include "support/player_test.h"

namespace racer::social {

// Player 7 among others. Notifications carry their message as bytes.
class SocialTest : public test::PlayerTest {
 protected:
  SocialTest() {
    net::LoginUserInfo user;
    user.userId = 7;
    user.token = "token";
    net::LoginHelper::SaveUserInfo(user);
  }
  ~SocialTest() override { net::LoginHelper::DeleteUserInfo(); }

  static void Notify(std::string_view event, std::int32_t type, std::string_view message,
                     std::string_view json) {
    const auto detail = NewMessage(message);
    FromJson(json, *detail);
    pb::TipsComm tips;
    tips.set_tipstype(type);
    tips.set_detail(detail->SerializeAsString());
    Push(event, ToJson(tips));
  }
};

}  // namespace racer::social
