#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "net/ws/pb.h"

namespace racer::social {

// What the requests of the chat service say about the player and the moment.
struct SocialHelper {
  static std::string UserId();              // empty while nobody is signed in
  static std::int64_t GetMillionSeconds();  // the server's time in milliseconds, whole seconds
  static std::string NewOperationId();
  static pb::CommID SelfCommId();

  // A line of the game log: what happened, and the message.
  static void Log(std::string_view what, const google::protobuf::Message& message,
                  std::string_view arrow = " => ");
};

namespace detail {
void ReadTips(const pb::TipsComm& tips, google::protobuf::Message& content,
              std::string_view handler, std::string_view arrow);
}

// What a notification tells, logged under its handler's name. An unreadable one ends the handler.
template <class Content>
Content ReadTips(const pb::TipsComm& tips, std::string_view handler,
                 std::string_view arrow = " => ") {
  Content content;
  detail::ReadTips(tips, content, handler, arrow);
  return content;
}

}  // namespace racer::social
