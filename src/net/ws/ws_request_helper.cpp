/*
 * Puts a named request into its envelope, with the message serialized straight into the data
 * field, which stays unset if there is no message.
 */
#include "net/ws/ws_request_helper.h"

namespace racer::net {

pb::Req WsRequestHelper::Wrap(std::string_view eventName,
                              const google::protobuf::MessageLite* message) {
  pb::Req req;
  req.set_identifier(IdentifierConst::SendMsg);
  pb::SendMsgReq& named = *req.mutable_sendmsgreq();
  named.set_event(eventName.data(), eventName.size());
  if (message) message->SerializeToString(named.mutable_data());
  return req;
}

}  // namespace racer::net
