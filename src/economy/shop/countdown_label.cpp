/*
 * Binds a label to a shared countdown. Start shows the current value at once and joins the
 * countdown only if time is left; Stop leaves it with the key that Start stored.
 */
#include "economy/shop/countdown_label.h"

#include "core/kits/time_kit.h"
#include "engine/text/text.h"
#include "ui/toolkit/count_down_center.h"

namespace racer::economy {

using core::TimeKit;
using ui::CountDownCenter;

void CountdownLabel::Start(engine::Text& label, const std::string& key, std::int64_t end,
                           std::string over) {
  constexpr std::int64_t Longest = 1 << 30;  // about 34 years
  // Must come before the key is overwritten, or the previous countdown could no longer be left.
  Stop();
  label.GetObject().GetParent()->SetActive(end > 0);
  if (end <= 0) return;
  text = &label;
  overText = std::move(over);
  // The end is part of the key, so a new end never joins a countdown that runs to the old one.
  countDownKey = fmt::format("{}@{}", key, end);
  // Clamped in 64 bits first, so that the cast to 32 bits cannot overflow.
  const auto left =
      static_cast<std::int32_t>(std::clamp(end - TimeKit::GetServerTime(), -Longest, Longest));
  Show(left);
  if (left > 0) {
    CountDownCenter::DefaultCenter().JoinCountDown(left, countDownKey,
                                                   engine::Bind<&CountdownLabel::Show>(this));
  }
}

void CountdownLabel::Stop() {
  if (countDownKey.empty()) return;
  if (const auto center = CountDownCenter::MonoSingleton::Instance()) {
    center->ExitCountDown(countDownKey, engine::Bind<&CountdownLabel::Show>(this));
  }
  countDownKey.clear();
}

void CountdownLabel::Show(std::int32_t seconds) {
  if (text) text->SetText(seconds < 1 ? overText : TimeKit::TimeLeftFormat(seconds));
}

}  // namespace racer::economy
