/*
 * Lights as many stars as the player picks and goes to RateUs only when the number equals the full
 * set, otherwise to ContactUs.
 */
#include "home/dialogs/rate_us_dialog.h"

#include "core/platform/reg.h"
#include "home/lobby/home_ui.h"

namespace racer::home {

RACER_COMPONENT(RateUsDialog);

void RateUsDialog::Show() {
  Dialog::Show();
  SelectStar(nowstar);
}

void RateUsDialog::SelectStar(int count) {
  nowstar = count;
  // Star i is lit when i < count, so a count of 3 lights stars 0 to 2.
  for (int i = 0; i < std::ssize(stars); ++i) stars[i]->SetActive(i < count);
}

void RateUsDialog::ClickRate() {
  core::IPlatformAPI& platform = core::Reg::PlatformAPI();
  nowstar == std::ssize(stars) ? platform.RateUs() : platform.ContactUs();
  Close();
}

void RateUsDialog::CloseWith(std::function<void()> onComplete) {
  Dialog::CloseWith(std::move(onComplete));
  if (const auto home = HomeUI::InsHome()) home->HideUI(false);
}

}  // namespace racer::home
