#pragma once

#include <functional>
#include <string>
#include <vector>

#include "core/services/manager.h"
#include "net/push/push_msg_controller.h"

namespace racer::net {

// Registers a feature's handlers for pushes, and removes them when this object is destroyed.
class Routes {
 public:
  Routes() = default;
  Routes(const Routes&) = delete;
  Routes& operator=(const Routes&) = delete;
  ~Routes() { Clear(); }

  template <class Request, class Push, class Read, class... Args>
  void On(const SocketEvent<Request, Push>& event,
          engine::Delegate<void(const Read&, Args...)> handler) {
    static_assert(Carries<Push, Read> || std::is_same_v<Read, pb::GeneralMsgData>,
                  "the event is pushed with another message");
    static_assert(std::is_same_v<Request, No> || std::is_same_v<Read, pb::GeneralMsgData> ||
                      sizeof...(Args) > 0,
                  "the answer may be a refusal: the handler must accept the error code");
    On(event.name, std::move(handler));
  }
  // Registers a handler without checking its message at compile time; see
  // PushMsgController::AddHandler.
  template <class... Args>
  void On(std::string_view eventName, engine::Delegate<void(Args...)> handler) {
    const auto id = PushMsgController::Instance().AddHandler(eventName, std::move(handler));
    ends.push_back([name = std::string(eventName), id] {
      PushMsgController::Instance().RemoveHandle(name, id);
    });
  }
  // Calls the listener when an operation of that type has granted items to the player.
  void OnGrant(ItemChangeType type, BalanceChangeHandler::Listener listener);
  // Calls the listener with new totals of the player's items of that type.
  void OnTotals(core::ResMainType mainType, BalanceSyncHandler::Listener listener);
  void Clear();

 private:
  std::vector<std::function<void()>> ends;
};

// Base of a feature's message handler, which registers its routes once, in AddListener:
//
//   void MailMsgHandler::AddListener() {
//     routes.On(WsClientEvents::MailSync, Bind<&MailMsgHandler::OnSync>(this));
//   }
template <class T>
class ManagerMsgHandler : public core::ManagerMsgHandler<T> {
 public:
  using core::ManagerMsgHandler<T>::ManagerMsgHandler;

 protected:
  Routes routes;
};

}  // namespace racer::net
