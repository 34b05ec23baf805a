#pragma once

#include "net/account/login_helper.h"
#include "proto/message_json.h"
#include "support/player_test.h"

namespace racer::social {

// Base for tests of friends, chats and groups. The signed-in player has the id 7.
class SocialTest : public test::PlayerTest {
 protected:
  static void Notify(std::string_view event, std::int32_t type, std::string_view message,
                     std::string_view json) {
    const auto detail = NewMessage(message);
    FromJson(json, *detail);
    pb::TipsComm tips;
    tips.set_tipstype(type);
    tips.set_detail(detail->SerializeAsString());
    Push(event, ToJson(tips));
  }

  // Returns the next request with that event, and skips others.
  std::string AwaitRequest(std::string_view event) {
    while (true) {
      const Requests requests = TakeRequests(1);
      if (requests.empty()) return "";
      for (const std::string& request : requests) {
        if (request.starts_with(event)) return request;
      }
    }
  }
};

}  // namespace racer::social
