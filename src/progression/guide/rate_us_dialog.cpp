/*
 * Lets the player pick a number of stars and sends them to a matching page.
 */
#include "progression/guide/rate_us_dialog.h"

#include "core/platform/reg.h"

namespace racer::progression {

RACER_COMPONENT(RateUsDialog);

void RateUsDialog::Show() {
  Dialog::Show();
  // Brings the star objects in line with the stored count, which starts at 5.
  SelectStar(nowstar);
}

void RateUsDialog::SelectStar(int count) {
  nowstar = count;
  // With a count of 3, the stars at 0 to 2 light up.
  for (int i = 0; i < std::ssize(stars); ++i) stars[i]->SetActive(i < count);
}

void RateUsDialog::ClickRate() {
  core::IPlatformAPI& platform = core::Reg::PlatformAPI();
  nowstar == std::ssize(stars) ? platform.RateUs() : platform.ContactUs();
  Close();
}

}  // namespace racer::progression
