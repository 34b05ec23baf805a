#pragma once

#include <optional>

#include "core/events/event_bus.h"
#include "core/settings/player_prefs.h"
#include "engine/data/json.h"
#include "net/push/awaited_answer.h"
#include "net/push/refusals.h"

namespace racer::net {

// An order that costs something and whose result is shown, such as a draw. Its manager owns it.
// While it is under way, what the player had before is stored on the device, so that the result can
// be found after a dropped connection, and even after a restart.
template <class Before>
class PaidOrder : public AwaitedAnswer {
 public:
  // `find` shows what the player has received since the order, or returns false if that is nothing.
  PaidOrder(std::string_view request, std::function<bool(const Before&)> find)
      : AwaitedAnswer(Price::Paid), request(request), find(std::move(find)) {
    core::Bus().Subscribe(engine::Bind<&PaidOrder::FindAfterRestart>(this));
  }

  // Returns false if the last order is still under way, or if `send` returns false because nothing
  // could be sent, which the player is told. `onStopWaiting` is called once when the screen should
  // stop waiting.
  bool Give(engine::Component& screen, const Before& before, const std::function<bool()>& send,
            std::function<void()> onStopWaiting) {
    if (IsBlocked()) return false;
    if (!send()) {
      ShowFailure(request);
      return false;
    }
    Begin(screen, request, std::move(onStopWaiting));
    FindAfterReconnect([this, before] { return find(before); });
    core::CPlayerPrefs::SetString(core::PlayerKey{request}, engine::WriteJson(before));
    return true;
  }
  // Returns what the player had before the order that is under way; nothing if no order is.
  std::optional<Before> FindBefore() const {
    const std::string kept = core::CPlayerPrefs::GetString(core::PlayerKey{request});
    Before before;
    if (kept.empty() || !engine::ReadJson(kept, before, request)) return {};
    return before;
  }
  // Call when the answer has arrived. Returns false if it only repeats the last answer, which
  // servers may do.
  bool Take(const google::protobuf::Message& answer) {
    std::string taken = answer.SerializeAsString();
    const bool isNew = End() || taken != lastAnswer;
    lastAnswer = std::move(taken);
    return isNew;
  }
  bool End() override {
    if (!AwaitedAnswer::End()) return false;
    core::CPlayerPrefs::DeleteKey(core::PlayerKey{request});
    return true;
  }

 private:
  void FindAfterRestart(const core::EventStateReceived& state) {
    if (IsUnderWay() || !state.isComplete) return;
    const std::optional<Before> before = FindBefore();
    core::CPlayerPrefs::DeleteKey(core::PlayerKey{request});
    if (before) find(*before);
  }

  const std::string_view request;
  const std::function<bool(const Before&)> find;
  std::string lastAnswer;
};

}  // namespace racer::net
