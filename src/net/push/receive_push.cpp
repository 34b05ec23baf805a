/*
 * Turns the JSON into the serialized payload of the event's own message, wraps it in a
 * GeneralMsgData and hands this to HandlePushMsg, the controller's entry point for pushes.
 */
#include "net/push/receive_push.h"

#include "net/push/push_msg_controller.h"
#include "proto/event_catalogue.h"
#include "proto/message_json.h"

namespace racer::net {

void ReceivePush(std::string_view event, std::string_view json) {
  const EventInfo* info = FindMainEvent(event);
  if (!info || !info->push)
    throw std::invalid_argument(fmt::format("there is no push \"{}\"", event));
  pb::GeneralMsgData push;
  push.set_event(std::string(event));
  // An empty name means a push without a message: the JSON is ignored and the data stays empty.
  if (!info->push->empty()) {
    const auto message = NewMessage(*info->push);
    FromJson(json, *message);
    push.set_data(message->SerializeAsString());
  }
  PushMsgController::Instance().HandlePushMsg(push);
}

}  // namespace racer::net
