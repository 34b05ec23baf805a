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

// Published for each push that reports an error, in its record or in its message: the server has
// refused a request or could not answer it.
struct EventPushRefused {
  std::string EventName;  // of the request, even if its answer has another name
  std::int32_t ErrCode = 0;
  std::string ErrMsg;
};
// Published for each push that reports no error, whether or not it answers a request.
struct EventPushAnswered {
  std::string EventName;
};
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

// Dispatches each push of the server to the handler of its event name. A feature's message handler
// registers its methods; a method's parameter determines which message the push is read as:
//
//   void OnSync(const pb::MailSync& sync);
//   PushMsgController::Instance().AddHandler(WsClientEvents::MailSync, Bind<&Mail::OnSync>(this));
//
// Refusals are dispatched too. The handler of a message that can be a refusal must accept the error
// code, or it does not compile:
//
//   void OnFound(const pb::SearchGroupsResp& found, std::int32_t errCode);
//
// A handler without an error code is not called for a refusal without a message, because an empty
// message would clear the state that the handler keeps.
class PushMsgController : public engine::Singleton<PushMsgController> {
 public:
  using RouteId = const void*;
  using Record = pb::GeneralMsgData;

  // Subscribes to the pushes of the main socket. Called at startup.
  void OnInit();

  // A second handler for a name replaces the first, and logs an error. A handler that accepts the
  // pb::GeneralMsgData gets the whole push record, unparsed. Throws if the event carries a message
  // of another type.
  template <class Message>
  RouteId AddHandler(std::string_view eventName, engine::Delegate<void(const Message&)> handler) {
    if constexpr (std::is_same_v<Message, Record>) {
      return SetRoute(eventName, [handler = std::move(handler)](const Record& record, int) {
        handler(record);
      });
    } else {
      static_assert(!HasErrorCode<Message> && !HasCommonResp<Message>,
                    "it may be a refusal: the handler must accept the error code");
      CheckPush(eventName, Message::descriptor()->name());
      return SetRoute(eventName, [handler = std::move(handler)](const Record& record, int code) {
        const bool isBareRefusal = IsRefusal(code) && record.data().empty();
        if (!isBareRefusal) handler(Read<Message>(record));
      });
    }
  }
  template <class Message>
  RouteId AddHandler(std::string_view eventName,
                     engine::Delegate<void(const Message&, std::int32_t)> handler) {
    CheckPush(eventName, Message::descriptor()->name());
    return SetRoute(eventName, [handler = std::move(handler)](const Record& record, int code) {
      handler(Read<Message>(record), code);
    });
  }
  // With an id, removes the handler only if no other handler has replaced it.
  void RemoveHandle(std::string_view eventName, RouteId id = nullptr);

  void HandlePushMsg(const Record& record);

  // Dispatch grants of items and new totals by their types.
  BalanceChangeHandler ChangeHandler;
  BalanceSyncHandler SyncHandler;

 private:
  friend Singleton;
  using Route = std::function<void(const Record&, int errCode)>;
  PushMsgController() = default;
  template <class Message>
  static Message Read(const Record& record) {
    Message message;
    if (!ParseMessage(record.data(), message)) throw std::runtime_error("unreadable payload");
    return message;
  }
  static void CheckPush(std::string_view eventName, std::string_view message);
  RouteId SetRoute(std::string_view eventName, Route route);
  void Handle(const Record& record, std::int32_t errCode);

  bool isInitialised = false;
  // Shared, so that a handler may remove its own route while it runs; null once removed.
  std::unordered_map<std::string, std::shared_ptr<const Route>> events;
};

}  // namespace racer::net
