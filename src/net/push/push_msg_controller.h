#pragma once

#include <functional>
#include <memory>
#include <stdexcept>
#include <string>
#include <string_view>
#include <unordered_map>

#include "engine/base/singleton.h"
#include "net/push/balance_handlers.h"
#include "net/push/ws_client_events.h"
#include "proto/parse_message.h"

namespace racer::net {

// Brings each push of the server to the one handler of its event name. A feature's message handler
// registers its methods, and the method's parameter says as which message the push is read:
//
//   void OnSync(const pb::MailSync& sync);
//   PushMsgController::Instance().AddHandler(WsClientEvents::MailSync, Bind<&Mail::OnSync>(this));
//
// A push with an error code of 2 or more is a refusal: it is logged and told as EventPushRefused.
// Handlers then hear of it only when they ask for the code:
//
//   void OnOrder(const pb::IapCreateResp& order, std::int32_t errCode);
struct EventPushRefused {
  std::string EventName;
  std::int32_t ErrCode = 0;
  std::string ErrMsg;
};

class PushMsgController : public engine::Singleton<PushMsgController> {
 public:
  using RouteId = const void*;

  // From now on the main socket's pushes arrive here. The application calls it when it starts.
  void OnInit();

  // A second handler of a name replaces the first, with an error line. One that takes the
  // pb::GeneralMsgData gets the whole push record unread.
  // The message must be the one that the event carries, or this throws.
  template <class Message>
  RouteId AddHandler(std::string_view eventName, engine::Delegate<void(const Message&)> handler) {
    if constexpr (std::is_same_v<Message, pb::GeneralMsgData>) {
      return SetRoute(eventName, std::move(handler));
    } else {
      CheckPush(eventName, Message::descriptor()->name());
      return SetRoute(eventName, [handler = std::move(handler)](const pb::GeneralMsgData& record) {
        if (!IsRefusal(record)) handler(Read<Message>(record));
      });
    }
  }
  template <class Message>
  RouteId AddHandler(std::string_view eventName,
                     engine::Delegate<void(const Message&, std::int32_t)> handler) {
    CheckPush(eventName, Message::descriptor()->name());
    return SetRoute(eventName, [handler = std::move(handler)](const pb::GeneralMsgData& record) {
      handler(Read<Message>(record), record.errcode());
    });
  }
  // With an id only when the name still has that handler.
  void RemoveHandle(std::string_view eventName, RouteId id = nullptr);

  void HandlePushMsg(const pb::GeneralMsgData& record);

  // Grants of items and new totals, by their types.
  BalanceChangeHandler ChangeHandler;
  BalanceSyncHandler SyncHandler;

 private:
  friend Singleton;
  using Route = std::function<void(const pb::GeneralMsgData&)>;
  PushMsgController() = default;
  static bool IsRefusal(const pb::GeneralMsgData& record) {
    return static_cast<std::uint32_t>(record.errcode()) >= 2;
  }
  template <class Message>
  static Message Read(const pb::GeneralMsgData& record) {
    Message message;
    if (!ParseMessage(record.data(), message)) throw std::runtime_error("unreadable payload");
    return message;
  }
  static void CheckPush(std::string_view eventName, std::string_view message);
  RouteId SetRoute(std::string_view eventName, Route route);

  bool isInitialised = false;
  // Shared, so that a handler may remove its own route.
  std::unordered_map<std::string, std::shared_ptr<const Route>> events;
};

}  // namespace racer::net
