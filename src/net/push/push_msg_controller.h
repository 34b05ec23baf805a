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

// A request was refused, or something could not be told: a push with an error code of 2 or more,
// which stands in its record or in its message.
struct EventPushRefused {
  std::string EventName;  // of the request, whatever name its answer bears
  std::int32_t ErrCode = 0;
  std::string ErrMsg;
};
// A request was answered, and not refused.
struct EventPushAnswered {
  std::string EventName;
};
constexpr bool IsRefusal(std::int32_t errCode) { return static_cast<std::uint32_t>(errCode) >= 2; }

// Messages that say by themselves what became of a request, or hold one that does.
template <class Message>
concept TellsOutcome = requires(const Message& message) {
  message.errcode();
};
template <class Message>
concept HoldsOutcome = requires(const Message& message) {
  message.commonresp();
};

// Brings each push of the server to the one handler of its event name. A feature's message handler
// registers its methods, and the method's parameter says as which message the push is read:
//
//   void OnSync(const pb::MailSync& sync);
//   PushMsgController::Instance().AddHandler(WsClientEvents::MailSync, Bind<&Mail::OnSync>(this));
//
// Refusals arrive there, too. Whatever answers a request may be one: its handler takes the code, or
// it does not compile.
//
//   void OnFound(const pb::SearchGroupsResp& found, std::int32_t errCode);
//
// Handlers of news take none, and are spared refusals without a message: what they keep cannot be
// emptied by one.
class PushMsgController : public engine::Singleton<PushMsgController> {
 public:
  using RouteId = const void*;
  using Record = pb::GeneralMsgData;

  // From now on the main socket's pushes arrive here. The application calls it when it starts.
  void OnInit();

  // A second handler of a name replaces the first, with an error line. One that takes the
  // pb::GeneralMsgData gets the whole push record unread.
  // The message must be the one that the event carries, or this throws.
  template <class Message>
  RouteId AddHandler(std::string_view eventName, engine::Delegate<void(const Message&)> handler) {
    if constexpr (std::is_same_v<Message, Record>) {
      return SetRoute(eventName, [handler = std::move(handler)](const Record& record, int) {
        handler(record);
      });
    } else {
      static_assert(!TellsOutcome<Message> && !HoldsOutcome<Message>,
                    "it may be a refusal: the handler takes the error code");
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
  // With an id only when the name still has that handler.
  void RemoveHandle(std::string_view eventName, RouteId id = nullptr);

  void HandlePushMsg(const Record& record);

  // Grants of items and new totals, by their types.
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
  // Shared, so that a handler may remove its own route; null once it has.
  std::unordered_map<std::string, std::shared_ptr<const Route>> events;
};

}  // namespace racer::net
