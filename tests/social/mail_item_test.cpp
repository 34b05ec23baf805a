/*
 * Sets up one mail row with three made-up mails in turn and compares the title, both times and the
 * mark it shows with one line of text per case. As all cases share the row, each Setup must also
 * clear what the previous one left.
 */
#include "social/mail/mail_item.h"

#include "core/kits/time_kit.h"
#include "support/widget_test.h"

namespace racer::social {
namespace {

using namespace engine;

class MailItemTest : public test::WidgetTest {};

TEST_F(MailItemTest, ShowsAgeExpiryAndAttachment) {
  Show(R"(<Use template="Mail/MailItem" name="mail" rect="center 932x136"/>)");
  core::TimeKit::SetupServerTimeGetter(&core::TimeKit::GetCurrentUnixTimeStamp);
  const std::int32_t now = core::TimeKit::GetServerTime();
  constexpr std::int32_t hour = 3600, day = 24 * hour;
  // Whole hours and days are expected, but at least 1: half an hour shows 1 h, three hours left
  // show 1 day, and 3 days and 5 seconds show 3.
  const struct {
    std::int32_t age, left, isRead;
    const char* shown;
  } cases[] = {
      {hour / 2, 3 * hour, 0, "1 h ago|Days left: 1|new"},
      {5 * hour, 3 * day + 5, 1, "5 h ago|Days left: 3|read"},
      {2 * day, -1, 0, "2 d ago||new"},
  };
  const auto read = [&](const char* name) {
    const Text& text = Find<Text>(name);
    return text.GetObject().IsActive() ? text.GetText() : "";
  };
  int opened = 0;
  for (const auto& one : cases) {
    LocalMailModel mail;
    mail.SendTs = now - one.age;
    mail.ExpireTs = now + one.left;
    mail.MailType = 2;
    mail.IsReviewed = one.isRead;
    mail.RewardList = {{201, 100}};
    mail.Contents["en"] = {"A gift for {0}", "…"};
    Find<MailItem>("mail").Setup(mail, [&](const LocalMailModel&) { ++opened; });
    EXPECT_EQ(read("title"), "A gift for {0}");
    const bool hasDot = Find<RectTransform>("redDot").GetObject().IsActive();
    const bool isClaimed = Find<RectTransform>("claimed").GetObject().IsActive();
    EXPECT_NE(hasDot, isClaimed);
    EXPECT_EQ(read("sent") + "|" + read("expires") + "|" + (hasDot ? "new" : "read"), one.shown);
  }
  // Only one callback may run, although the row was set up three times.
  Tap({540, 960});
  EXPECT_EQ(opened, 1);
}

}  // namespace
}  // namespace racer::social
