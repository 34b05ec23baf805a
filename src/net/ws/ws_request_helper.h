#pragma once

#include <string_view>

#include "net/ws/pb.h"

namespace racer::net {

// The kinds of envelopes on the main socket.
struct IdentifierConst {
  static constexpr int MaxAndMinSeq = 1001;  // the numbers of each topic's newest and oldest push
  static constexpr int PullMsgBySeqList = 1002;  // a request for missing pushes, or its answer
  static constexpr int SendMsg = 1003;           // a named request
  static constexpr int PushMsg = 2001;
};

// Wraps a named request in its envelope.
struct WsRequestHelper {
  static pb::Req Wrap(std::string_view eventName,
                      const google::protobuf::MessageLite* message = nullptr);
};

}  // namespace racer::net
