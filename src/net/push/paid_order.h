#pragma once

#include <optional>

#include "core/events/event_bus.h"
#include "core/settings/player_prefs.h"
#include "engine/data/json.h"
#include "net/push/awaited_answer.h"
#include "net/push/refusals.h"

namespace racer::net {

// An order that costs something and whose result is shown, such as a draw. Owned by a manager.
// Stores on the device what the player owned before the order. Comparing this with what they own
// now shows the result, even after a dropped connection or a restart.
template <class Before>
class PaidOrder : public AwaitedAnswer {
 public:
  // `find` receives the player's belongings before the order. It shows what the player has received
  // since then, or returns false if that is nothing.
  PaidOrder(std::string_view request, std::function<bool(const Before&)> find)
      : AwaitedAnswer(Price::Paid), request(request), find(std::move(find)) {
    core::Bus().Subscribe(engine::Bind<&PaidOrder::FindAfterRestart>(this));
  }

  // Sends the order with `send`. Returns false if an earlier order is still under way. If `send`
  // returns false, shows the player a message and returns false, too. `onStopWaiting` is called
  // once if the answer is late or will not come, and must unlock the screen.
  bool Give(engine::Component& screen, const Before& before, const std::function<bool()>& send,
            std::function<void()> onStopWaiting) {
    if (WarnIfUnderWay()) return false;
    if (!send()) {
      ShowFailure(request);
      return false;
    }
    Begin(screen, request, std::move(onStopWaiting));
    FindAfterReconnect([this, before] { return find(before); });
    core::CPlayerPrefs::SetString(core::PlayerKey{request}, engine::WriteJson(before));
    return true;
  }
  // Returns the player's belongings before the order that is under way, or nothing if there is no
  // such order.
  std::optional<Before> FindBefore() const {
    const std::string kept = core::CPlayerPrefs::GetString(core::PlayerKey{request});
    Before before;
    if (kept.empty() || !engine::ReadJson(kept, before, request)) return {};
    return before;
  }
  // Call when the answer has arrived. Returns false if the server has only repeated the last
  // answer.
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
