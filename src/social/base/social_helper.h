#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "net/ws/pb.h"

namespace racer::social {

// Helpers for requests to the chat service.
struct SocialHelper {
  static std::string UserId();              // empty if no player is signed in
  static std::int64_t GetMillionSeconds();  // server time in milliseconds, rounded to seconds
  static std::string NewOperationId();
  static pb::CommID SelfCommId();

  // Writes `what` and the message to the game log.
  static void Log(std::string_view what, const google::protobuf::Message& message,
                  std::string_view arrow = " => ");
};

namespace detail {
void ReadTips(const pb::TipsComm& tips, google::protobuf::Message& content,
              std::string_view handler, std::string_view arrow);
}

// Returns the content of a notification, and logs it under the handler's name. Throws if it is
// unreadable.
template <class Content>
Content ReadTips(const pb::TipsComm& tips, std::string_view handler,
                 std::string_view arrow = " => ") {
  Content content;
  detail::ReadTips(tips, content, handler, arrow);
  return content;
}

}  // namespace racer::social
