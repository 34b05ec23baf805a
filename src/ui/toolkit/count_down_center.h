#pragma once

#include <map>
#include <memory>
#include <string>
#include <vector>

#include "engine/base/delegate.h"
#include "ui/toolkit/persistent_singleton.h"

namespace racer::ui {

// Counts down to a moment of the server's clock and tells its listeners each time the number of
// whole seconds falls, or is another one because that clock was put right.
class CountDownTimer {
 public:
  using Callback = engine::Delegate<void(std::int32_t seconds)>;

  CountDownTimer(std::int32_t seconds, Callback callback);

  // The newcomer hears at once what the others heard last; one that listens already is left alone.
  void AddAction(Callback callback);
  void RemoveAction(const Callback& callback) { std::erase(callbackList, callback); }
  bool HasListeners() const { return !callbackList.empty(); }

  bool IsDue() const;  // the number is another one than the listeners heard
  // Takes the clock's new value; false when nobody has to hear of it.
  bool Advance();
  bool IsOver() const { return calledSeconds == 0; }
  void NotifyObserver() const;

 private:
  std::int64_t endTime;
  std::int32_t calledSeconds;  // what the listeners heard last
  std::vector<Callback> callbackList;
};

// Times left that views share by key, so that all who count to the same moment show the same
// number. A view joins when it is shown and exits when it is hidden.
//
//   CountDownCenter::DefaultCenter().JoinCountDown(
//       endTime - TimeKit::GetServerTime(), "Arena", Bind<&ArenaPanel::ShowTimeLeft>(this));
class CountDownCenter : public PersistentSingleton<CountDownCenter> {
 public:
  using Callback = CountDownTimer::Callback;
  static CountDownCenter& DefaultCenter() { return Instance(); }

  // Replaces the key's count-down; its listeners hear no more.
  void StartCountDown(std::int32_t seconds, const std::string& key, Callback callback);
  // Joins the key's count-down, whatever its length, or starts one.
  void JoinCountDown(std::int32_t seconds, const std::string& key, Callback callback);
  // The last one to leave stops the count-down.
  void ExitCountDown(const std::string& key, const Callback& callback);
  void StopCountDown(const std::string& key) { countdownDic.erase(key); }
  void StopAllCountDown() { countdownDic.clear(); }
  // Tells the key's listeners the time again, also when it is the same.
  void ForceRefresh(const std::string& key);

  // The count-down to the next day of the server. It goes on when nobody listens.
  void JoinOnDayCountDown(Callback callback);
  void ExitOnDayCountDown(const Callback& callback);

  void OnUpdate() override;

 private:
  void Notify(const std::string& key, std::shared_ptr<const CountDownTimer> timer);

  std::map<std::string, std::shared_ptr<CountDownTimer>> countdownDic;

  BOOST_DESCRIBE_CLASS(CountDownCenter, (Component), (), (), ())
};

}  // namespace racer::ui
