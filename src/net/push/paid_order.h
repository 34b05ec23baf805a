#pragma once

#include <optional>

#include "core/events/event_bus.h"
#include "core/settings/player_prefs.h"
#include "engine/data/json.h"
#include "net/push/awaited_answer.h"
#include "net/push/refusals.h"

namespace racer::net {

// An order that costs something and brings something to see, such as a draw. Its manager owns it.
// What the player had before is kept on the device while it is under way. So its outcome is found
// after a lost connection, and also when the game was closed before the answer came.
template <class Before>
class PaidOrder : public AwaitedAnswer {
 public:
  // find shows what the player has got since then, or gives false when that is nothing.
  PaidOrder(std::string_view request, std::function<bool(const Before&)> find)
      : AwaitedAnswer(Price::Paid), request(request), find(std::move(find)) {
    core::Bus().Subscribe(engine::Bind<&PaidOrder::FindOfEarlierStart>(this));
  }

  // False when the last one is still under way, or nothing could be sent; the player hears so.
  // letGo is called once when the screen has waited in vain.
  bool Give(engine::Component& screen, const Before& before, const std::function<bool()>& send,
            std::function<void()> letGo) {
    if (HoldsBack()) return false;
    if (!send()) {
      TellFailure(request);
      return false;
    }
    Begin(screen, request, std::move(letGo));
    FindWhenLost([this, before] { return find(before); });
    core::CPlayerPrefs::SetString(core::PlayerKey{request}, engine::WriteJson(before));
    return true;
  }
  // What the player had before the order that is under way; nothing when there is none.
  std::optional<Before> FindBefore() const {
    const std::string kept = core::CPlayerPrefs::GetString(core::PlayerKey{request});
    Before before;
    if (kept.empty() || !engine::ReadJson(kept, before, request)) return {};
    return before;
  }
  // The answer is here. False when it was here before: servers may send one twice.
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
  void FindOfEarlierStart(const core::EventStateTold& state) {
    if (IsUnderWay() || !state.isWhole) return;
    const std::optional<Before> before = FindBefore();
    core::CPlayerPrefs::DeleteKey(core::PlayerKey{request});
    if (before) find(*before);
  }

  const std::string_view request;
  const std::function<bool(const Before&)> find;
  std::string lastAnswer;
};

}  // namespace racer::net
