/*
 * Pairs each registration with a closure in `ends` that undoes it, so that Clear needs no
 * knowledge of what was registered.
 */
#include "net/push/routes.h"

namespace racer::net {

void Routes::OnGrant(ItemChangeType type, BalanceChangeHandler::Listener listener) {
  PushMsgController::Instance().ChangeHandler.RegisterItemChange(type, std::move(listener));
  ends.push_back(
      [type] { PushMsgController::Instance().ChangeHandler.UnRegisterItemChange(type); });
}

void Routes::OnTotals(core::ResMainType mainType, BalanceSyncHandler::Listener listener) {
  PushMsgController::Instance().SyncHandler.RegisterSyncChange(mainType, std::move(listener));
  ends.push_back(
      [mainType] { PushMsgController::Instance().SyncHandler.UnRegisterSyncChange(mainType); });
}

void Routes::Clear() {
  // The exchange empties `ends` before the closures run, so a later Clear, such as the
  // destructor's, repeats nothing.
  for (const auto& end : std::exchange(ends, {})) end();
}

}  // namespace racer::net
