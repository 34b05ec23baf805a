#include "net/push/push_msg_controller.h"

#include <fmt/core.h>

#include "engine/base/log.h"
#include "net/ws/ws_client.h"

namespace racer::net {

using engine::Bind;

void PushMsgController::OnInit() {
  if (std::exchange(isInitialised, true)) return;
  AddHandler(WsClientEvents::ItemChange,
             Bind<&BalanceChangeHandler::HandleItemChange>(&ChangeHandler));
  AddHandler(WsClientEvents::BaseSync, Bind<&BalanceSyncHandler::HandleSyncChange>(&SyncHandler));
  AddHandler(WsClientEvents::ItemBalance,
             Bind<&BalanceSyncHandler::HandleBalanceChange>(&SyncHandler));
  WsClient::Instance().EventReceiveBytesMsg += Bind<&PushMsgController::HandlePushMsg>(this);
}

void PushMsgController::SetRoute(std::string_view eventName, Route route) {
  std::shared_ptr<const Route>& place = events[std::string(eventName)];
  if (place) engine::LogError("Duplicate event registration");
  place = std::make_shared<const Route>(std::move(route));
}

void PushMsgController::RemoveHandle(std::string_view eventName) {
  events.erase(std::string(eventName));
}

void PushMsgController::HandlePushMsg(const pb::GeneralMsgData& record) {
  const auto found = events.find(record.event());
  if (found != events.end()) {
    const std::shared_ptr<const Route> route = found->second;
    engine::Guard(record.event(), [&] { (*route)(record); });
  }
  if (static_cast<std::uint32_t>(record.errcode()) >= 2) {
    engine::LogError(fmt::format("error code {}-{}", record.errcode(), record.errmsg()));
  }
}

}  // namespace racer::net
