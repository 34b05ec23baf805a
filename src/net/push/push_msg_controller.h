#pragma once

#include <functional>
#include <memory>
#include <stdexcept>
#include <string>
#include <string_view>
#include <unordered_map>

#include "engine/base/singleton.h"
#include "net/push/balance_handlers.h"
#include "proto/parse_message.h"
#include "proto/socket_event.h"

namespace racer::net {

// Published when the server refuses a request or cannot answer it.
struct EventPushRefused {
  std::string EventName;  // the request's event, even if the answer has another one
  std::int32_t ErrCode = 0;
  std::string ErrMsg;
};
// Published for each push that reports no error, even if it answers no request.
struct EventPushAnswered {
  std::string EventName;
};
// The codes 0 and 1 report success, all others an error.
constexpr bool IsRefusal(std::int32_t errCode) { return static_cast<std::uint32_t>(errCode) >= 2; }

// Messages that contain the outcome of a request, either directly or in a `commonresp` member.
template <class Message>
concept HasErrorCode = requires(const Message& message) {
  message.errcode();
};
template <class Message>
concept HasCommonResp = requires(const Message& message) {
  message.commonresp();
};

// Passes each push from the server to the handler that is registered for its event. Features
// register their handlers with Routes. The handler's parameter says which message the push
// contains:
//
//   void OnSync(const pb::MailSync& sync);
//   PushMsgController::Instance().AddHandler(WsClientEvents::MailSync, Bind<&Mail::OnSync>(this));
//
// If a message can also report that a request was refused, its handler must accept the error code,
// or it does not compile:
//
//   void OnFound(const pb::SearchGroupsResp& found, std::int32_t errCode);
//
// A refusal may contain no message. Handlers that accept no error code are then not called, because
// an empty message would clear the feature's data.
class PushMsgController : public engine::Singleton<PushMsgController> {
 public:
  using RouteId = const void*;
  using RawPush = pb::GeneralMsgData;

  // Subscribes to the pushes of the main socket. Called at startup.
  void OnInit();

  // Registers the handler of an event. An event has one handler: a second one replaces the first
  // and logs an error. A handler of pb::GeneralMsgData receives the whole push, unparsed. Throws if
  // the event contains another message than the handler expects.
  template <class Message>
  RouteId AddHandler(std::string_view eventName, engine::Delegate<void(const Message&)> handler) {
    if constexpr (std::is_same_v<Message, RawPush>) {
      return SetRoute(eventName,
                      [handler = std::move(handler)](const RawPush& push, int) { handler(push); });
    } else {
      static_assert(!HasErrorCode<Message> && !HasCommonResp<Message>,
                    "it may be a refusal: the handler must accept the error code");
      CheckPush(eventName, Message::descriptor()->name());
      return SetRoute(eventName, [handler = std::move(handler)](const RawPush& push, int code) {
        const bool isBareRefusal = IsRefusal(code) && push.data().empty();
        if (!isBareRefusal) handler(Read<Message>(push));
      });
    }
  }
  template <class Message>
  RouteId AddHandler(std::string_view eventName,
                     engine::Delegate<void(const Message&, std::int32_t)> handler) {
    CheckPush(eventName, Message::descriptor()->name());
    return SetRoute(eventName, [handler = std::move(handler)](const RawPush& push, int code) {
      handler(Read<Message>(push), code);
    });
  }
  // Removes the handler of an event. If an id is given, removes only the handler for which
  // AddHandler returned it.
  void RemoveHandle(std::string_view eventName, RouteId id = nullptr);

  void HandlePushMsg(const RawPush& push);

  // They pass item grants and new totals to the feature that handles the item's type.
  BalanceChangeHandler ChangeHandler;
  BalanceSyncHandler SyncHandler;

 private:
  friend Singleton;
  using Route = std::function<void(const RawPush&, int errCode)>;
  PushMsgController() = default;
  template <class Message>
  static Message Read(const RawPush& push) {
    Message message;
    if (!ParseMessage(push.data(), message)) throw std::runtime_error("unreadable payload");
    return message;
  }
  static void CheckPush(std::string_view eventName, std::string_view message);
  RouteId SetRoute(std::string_view eventName, Route route);
  void Handle(const RawPush& push, std::int32_t errCode);

  bool isInitialised = false;
  // The handler of each event; null once removed. Shared, so that a handler may remove itself.
  std::unordered_map<std::string, std::shared_ptr<const Route>> events;
};

}  // namespace racer::net
