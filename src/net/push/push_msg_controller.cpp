/*
 * Turns each push from the server into an outcome and passes it on. OnInit connects the socket to
 * HandlePushMsg, which reads the error code and gives SentRequests the outcome together with a
 * callback that runs the event's route. The outcome then goes out on the event bus, and the player
 * may be told of a failure. SetRoute, RemoveHandle and Handle share one table of routes by event
 * name.
 */
#include "net/push/push_msg_controller.h"

#include <fmt/core.h>

#include "core/events/event_bus.h"
#include "engine/base/find_value.h"
#include "engine/base/log.h"
#include "net/push/refusals.h"
#include "net/push/resp_code.h"
#include "net/push/sent_requests.h"
#include "net/push/ws_client_events.h"
#include "net/ws/ws_client.h"
#include "proto/event_catalogue.h"
#include "proto/message_json.h"

namespace racer::net {

using engine::Bind;

namespace {

const google::protobuf::FieldDescriptor* FindField(const google::protobuf::Message& message,
                                                   const char* name) {
  // `name` must be in lower case: "errcode" also finds a field declared as errCode. Null if there
  // is no such field.
  return message.GetDescriptor()->FindFieldByLowercaseName(name);
}

std::int32_t ReadCode(std::int32_t code) {
  return code == RespCode::Success_200 ? RespCode::Success0 : code;
}

// Reads whether a request has succeeded. A push reports an error either itself or in its message.
EventPushRefused GetOutcome(const pb::GeneralMsgData& push) {
  EventPushRefused outcome{push.event(), ReadCode(push.errcode()), push.errmsg()};
  const EventInfo* const event = FindMainEvent(push.event());
  // Reports the outcome under the name of the request, which is what SentRequests looks up, not
  // under that of the push.
  if (event && !event->answers.empty()) outcome.EventName = event->answers;
  if (IsRefusal(outcome.ErrCode) || !event || !event->push) return outcome;
  const auto answer = NewMessage(*event->push);
  const auto* const common = answer ? FindField(*answer, "commonresp") : nullptr;
  if (!answer || !(common || FindField(*answer, "errcode"))) return outcome;
  // If the message can't be parsed, the push's own code stands, which is no refusal at this point.
  if (!ParseMessage(push.data(), *answer)) return outcome;
  // If commonresp is not set, this is its default instance, whose errcode reads as 0.
  const auto& result = common ? answer->GetReflection()->GetMessage(*answer, common) : *answer;
  outcome.ErrCode =
      ReadCode(result.GetReflection()->GetInt32(result, FindField(result, "errcode")));
  outcome.ErrMsg = result.GetReflection()->GetString(result, FindField(result, "errmsg"));
  return outcome;
}

}  // namespace

void PushMsgController::OnInit() {
  // A second call would subscribe HandlePushMsg again.
  if (std::exchange(isInitialised, true)) return;
  AddHandler(WsClientEvents::ItemChange,
             Bind<&BalanceChangeHandler::HandleItemChange>(&ChangeHandler));
  AddHandler(WsClientEvents::BaseSync, Bind<&BalanceSyncHandler::HandleSyncChange>(&SyncHandler));
  AddHandler(WsClientEvents::ItemBalance,
             Bind<&BalanceSyncHandler::HandleBalanceChange>(&SyncHandler));
  WsClient::Instance().EventReceiveBytesMsg += Bind<&PushMsgController::HandlePushMsg>(this);
}

void PushMsgController::CheckPush(std::string_view eventName, std::string_view message) {
  const EventInfo* event = FindMainEvent(eventName);
  if (event && event->push && *event->push != message) {
    throw std::logic_error(
        fmt::format("\"{}\" is pushed with a {}, not a {}", eventName, *event->push, message));
  }
}

PushMsgController::RouteId PushMsgController::SetRoute(std::string_view eventName, Route route) {
  std::shared_ptr<const Route>& place = events[std::string(eventName)];
  if (place) engine::LogError("Duplicate event registration");
  // The new copy is allocated while the old one still exists, so the id of a replaced route can't
  // remove its replacement.
  place = std::make_shared<const Route>(std::move(route));
  return place.get();
}

void PushMsgController::RemoveHandle(std::string_view eventName, RouteId id) {
  auto* const found = engine::FindValue(events, std::string(eventName));
  // A null id removes whichever route is set. The emptied entry stays, so Handle doesn't log later
  // pushes of this event as unhandled.
  if (found && (!id || found->get() == id)) found->reset();
}

void PushMsgController::Handle(const pb::GeneralMsgData& push, std::int32_t errCode) {
  const auto [place, isFirst] = events.try_emplace(push.event());
  // Copies the pointer, so that the route survives if its handler removes or replaces it during
  // the call.
  if (const std::shared_ptr<const Route> route = place->second) {
    engine::Guard(push.event(), [&] { (*route)(push, errCode); });
  } else if (isFirst && !IsRefusal(errCode)) {
    engine::LogInfo(fmt::format("Received {}, which has no handler", push.event()));
  }
}

void PushMsgController::HandlePushMsg(const pb::GeneralMsgData& push) {
  const EventPushRefused outcome = GetOutcome(push);
  const bool isRefused = IsRefusal(outcome.ErrCode);
  // Asked before Answer, because the handler may change what IsDone looks at.
  const bool hasFailed = isRefused && !SentRequests::Instance().IsDone(outcome.EventName);
  SentRequests::Instance().Answer(outcome.EventName, isRefused,
                                  [&] { Handle(push, outcome.ErrCode); });
  if (isRefused) {
    engine::LogError(
        fmt::format("{}: error code {}-{}", push.event(), outcome.ErrCode, outcome.ErrMsg));
  }
  if (!core::EventBusObj::Instance()) return;
  if (!isRefused) return core::Bus().Publish(EventPushAnswered{outcome.EventName});
  core::Bus().Publish(outcome);
  if (hasFailed) ShowFailure(outcome.EventName, outcome.ErrCode);
}

}  // namespace racer::net
