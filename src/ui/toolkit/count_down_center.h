#pragma once

#include <map>
#include <memory>
#include <string>
#include <vector>

#include "engine/base/delegate.h"
#include "ui/toolkit/persistent_singleton.h"

namespace racer::ui {

// Counts down to a moment in server time. Notifies its listeners whenever the remaining whole
// seconds decrease, or change because the server's clock was corrected.
class CountDownTimer {
 public:
  using Callback = engine::Delegate<void(std::int32_t seconds)>;

  CountDownTimer(std::int32_t seconds, Callback callback);

  // Calls a new listener at once with the last reported time. Does nothing if it is already added.
  void AddAction(Callback callback);
  void RemoveAction(const Callback& callback) { std::erase(callbackList, callback); }
  bool HasListeners() const { return !callbackList.empty(); }

  bool IsDue() const;  // whether the time differs from the last reported time
  // Updates the time. Returns false if the listeners need not be notified.
  bool Advance();
  bool IsOver() const { return calledSeconds == 0; }
  void NotifyObserver() const;

 private:
  std::int64_t endTime;
  std::int32_t calledSeconds;  // the last reported time
  std::vector<Callback> callbackList;
};

// Countdowns that views share by key, so that all of them show the same number. A view joins when
// it is shown and exits when it is hidden.
//
//   CountDownCenter::DefaultCenter().JoinCountDown(
//       endTime - TimeKit::GetServerTime(), "Arena", Bind<&ArenaPanel::ShowTimeLeft>(this));
class CountDownCenter : public PersistentSingleton<CountDownCenter> {
 public:
  using Callback = CountDownTimer::Callback;
  static CountDownCenter& DefaultCenter() { return Instance(); }

  // Replaces the key's countdown and drops its listeners.
  void StartCountDown(std::int32_t seconds, const std::string& key, Callback callback);
  // Joins the key's countdown, whatever its length, or starts one. If the end can change while
  // several views show it, the key must contain it.
  void JoinCountDown(std::int32_t seconds, const std::string& key, Callback callback);
  // The countdown stops when its last listener leaves.
  void ExitCountDown(const std::string& key, const Callback& callback);
  // Also drops the listeners of other views.
  void StopCountDown(const std::string& key) { countdownDic.erase(key); }
  void StopAllCountDown() { countdownDic.clear(); }
  // Notifies the key's listeners, even if the time is unchanged.
  void ForceRefresh(const std::string& key);

  // The countdown to the server's next day. It continues without listeners.
  void JoinOnDayCountDown(Callback callback);
  void ExitOnDayCountDown(const Callback& callback);

  void OnUpdate() override;

 private:
  void Notify(const std::string& key, std::shared_ptr<const CountDownTimer> timer);

  std::map<std::string, std::shared_ptr<CountDownTimer>> countdownDic;

  BOOST_DESCRIBE_CLASS(CountDownCenter, (Component), (), (), ())
};

}  // namespace racer::ui
