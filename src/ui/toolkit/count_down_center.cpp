/*
 * Keeps countdowns by key and reports their remaining seconds as server time passes. OnUpdate()
 * looks for timers whose number is out of date, moves them on with Advance() and hands them to
 * Notify(), which removes finished ones and calls the listeners. A timer stores its end and the
 * last reported number, so a late frame skips numbers but never drifts. Listeners may change the
 * center while they are called, so the loops run over copies.
 */
#include "ui/toolkit/count_down_center.h"

#include "core/kits/time_kit.h"
#include "engine/base/find_value.h"
#include "net/time/server_time_manager.h"

namespace racer::ui {

RACER_COMPONENT(CountDownCenter);

static const std::string onDayCountDownKey = "one_day_count_down";

static constexpr std::int32_t Longest = 1 << 30;  // about 34 years

static std::int64_t GetClock() { return net::ServerTimeManager::GetServerTimestamp(); }

// Starts one above the real time, so that the first update finds the timer due: for 10 seconds it
// holds 11, sees 10 left and reports 10. A timer of 0 or fewer seconds holds 1, and so still
// reports 0 once before it is removed.
CountDownTimer::CountDownTimer(std::int32_t seconds, Callback callback)
    : endTime(GetClock() + std::clamp(seconds, 0, Longest)),
      calledSeconds(std::clamp(seconds, 0, Longest) + 1),
      callbackList{std::move(callback)} {}

void CountDownTimer::AddAction(Callback callback) {
  if (std::ranges::find(callbackList, callback) != callbackList.end()) return;
  callbackList.push_back(callback);
  callback(calledSeconds);
}

// Ignores the small jumps that occur whenever the server sends its time.
bool CountDownTimer::IsDue() const {
  // With 50 last reported, 49 is due at once, 51 and 52 are ignored, and 53 counts as a
  // correction.
  constexpr int Jitter = 2;
  const std::int64_t left = endTime - GetClock();
  return left < calledSeconds || left > calledSeconds + Jitter;
}

bool CountDownTimer::Advance() {
  if (!IsDue()) return false;
  calledSeconds =
      static_cast<std::int32_t>(std::clamp<std::int64_t>(endTime - GetClock(), 0, Longest));
  return true;
}

void CountDownTimer::NotifyObserver() const {
  // Listeners may join or leave during the calls. One that joins gets the number from AddAction()
  // and is not called again in this round.
  for (const Callback& callback : std::vector(callbackList)) {
    engine::Guard("count-down", [&] { callback(calledSeconds); });
  }
}

void CountDownCenter::StartCountDown(std::int32_t seconds, const std::string& key,
                                     Callback callback) {
  countdownDic[key] = std::make_shared<CountDownTimer>(seconds, std::move(callback));
}

void CountDownCenter::JoinCountDown(std::int32_t seconds, const std::string& key,
                                    Callback callback) {
  const auto* const found = engine::FindValue(countdownDic, key);
  if (!found) return StartCountDown(seconds, key, std::move(callback));
  // Holds the timer, because the listener that AddAction() calls may stop this countdown and erase
  // it from the map.
  const std::shared_ptr<CountDownTimer> timer = *found;
  timer->AddAction(std::move(callback));
}

void CountDownCenter::ExitCountDown(const std::string& key, const Callback& callback) {
  const auto found = countdownDic.find(key);
  if (found == countdownDic.end()) return;
  found->second->RemoveAction(callback);
  if (!found->second->HasListeners()) countdownDic.erase(found);
}

void CountDownCenter::OnUpdate() {
  const auto isDue = [](const auto& entry) { return entry.second->IsDue(); };
  if (std::ranges::none_of(countdownDic, isDue)) return;
  // Loops over a copy, because listeners start, join and leave countdowns.
  for (const auto& [key, timer] : std::map(countdownDic)) {
    // A listener called earlier in this pass may have stopped or replaced the countdown. The old
    // timer must then stay silent.
    const auto* const found = engine::FindValue(countdownDic, key);
    if (!found || *found != timer || !timer->Advance()) continue;
    Notify(key, timer);
  }
}

// Removes a finished countdown first, because a listener may start a new one with its key.
void CountDownCenter::Notify(const std::string& key, std::shared_ptr<const CountDownTimer> timer) {
  if (timer->IsOver()) countdownDic.erase(key);
  timer->NotifyObserver();
}

void CountDownCenter::ForceRefresh(const std::string& key) {
  const auto found = countdownDic.find(key);
  if (found == countdownDic.end()) return;
  found->second->Advance();
  Notify(key, found->second);
}

void CountDownCenter::JoinOnDayCountDown(Callback callback) {
  const std::int32_t timeLeft =
      core::TimeKit::CalculateDailyRemainTime(core::TimeKit::GetServerTime());
  JoinCountDown(timeLeft, onDayCountDownKey, std::move(callback));
}

void CountDownCenter::ExitOnDayCountDown(const Callback& callback) {
  const auto found = countdownDic.find(onDayCountDownKey);
  if (found != countdownDic.end()) found->second->RemoveAction(callback);
}

}  // namespace racer::ui
