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
// The handler runs whatever error code the push carries; a failure code is logged afterwards.
class PushMsgController : public engine::Singleton<PushMsgController> {
 public:
  template <class Message>
  using Handler = engine::Delegate<void(const Message&)>;

  // From now on the main socket's pushes arrive here. The application calls it when it starts.
  void OnInit();

  // A second handler of a name replaces the first, with an error line. One that takes the
  // pb::GeneralMsgData gets the whole push record unread.
  template <class Message>
  void AddHandler(std::string_view eventName, Handler<Message> handler) {
    if constexpr (std::is_same_v<Message, pb::GeneralMsgData>) {
      SetRoute(eventName, std::move(handler));
    } else {
      SetRoute(eventName, [handler = std::move(handler)](const pb::GeneralMsgData& record) {
        Message message;
        if (!ParseMessage(record.data(), message)) throw std::runtime_error("unreadable payload");
        handler(message);
      });
    }
  }
  void RemoveHandle(std::string_view eventName);

  void HandlePushMsg(const pb::GeneralMsgData& record);

  // Grants of items and new totals, by their types.
  BalanceChangeHandler ChangeHandler;
  BalanceSyncHandler SyncHandler;

 private:
  friend Singleton;
  using Route = std::function<void(const pb::GeneralMsgData&)>;
  PushMsgController() = default;
  void SetRoute(std::string_view eventName, Route route);

  bool isInitialised = false;
  // Shared, so that a handler may remove its own route.
  std::unordered_map<std::string, std::shared_ptr<const Route>> events;
};

}  // namespace racer::net
