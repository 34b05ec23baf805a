#include "social/mail/mail_screens.h"

#include "core/dialog/common_msg_dialog.h"
#include "core/kits/time_kit.h"
#include "economy/resources/currency_manager.h"
#include "net/push/receive_push.h"
#include "social/mail/mail_manager.h"
#include "support/served_player_test.h"
#include "ui/toolkit/red_dot_const.h"
#include "ui/toolkit/red_dot_manager.h"

namespace racer::social {
namespace {

class MailScreensTest : public test::ServedPlayerTest {
 protected:
  static int CountUnread() {
    return core::Context::Services<ui::RedDotManager>().GetDotNum(ui::RedDotConst::MailEntry);
  }
};

TEST_F(MailScreensTest, LettersAreReadAndTheirGiftsTaken) {
  auto& mails = core::Context::Services<MailManager>();
  const auto all = mails.GetThisMails();
  const auto letter = std::ranges::find(all, LocalMailModel::RewardMail, &LocalMailModel::MailType);
  ASSERT_NE(letter, all.end());
  const int unread = CountUnread();
  EXPECT_GT(unread, 1);
  core::Dialog<>& box = *core::Open<MailBoxDialog>();
  Play(1);
  TapOn(box, "deleteAllReadBtn");
  EXPECT_FALSE(core::IsOpen<core::CommonMsgDialog>()) << "none was read";
  Play(5);

  const core::RewardData& gift = letter->RewardList.at(0);
  const int before = economy::ResHandler::GetResCnt(gift.ItemId);
  core::Dialog<>& page = *core::Open<MailContentDialog>(MailContentDialogContext{{}, *letter});
  Play(1);
  TapOn(page, "confirmBtn");
  Play(0.5);
  EXPECT_FALSE(core::IsOpen<MailContentDialog>());
  EXPECT_EQ(CountUnread(), unread - 1);
  EXPECT_EQ(economy::ResHandler::GetResCnt(gift.ItemId), before + gift.ItemCnt);

  MailBehavior::ClaimAll();
  Play(0.5);
  EXPECT_EQ(CountUnread(), 0);
  MailBehavior::DeleteAll();
  Play(0.5);
  EXPECT_TRUE(box.GetObject().Find("noMessageView")->IsActive());
}

TEST_F(MailScreensTest, ALetterWhoseTimeIsOverAsksForNothing) {
  net::ReceivePush(
      "mail.sync",
      fmt::format(R"({{"mailList": [{{"mailId": 1, "receiverId": "all", "expireTime": {}}}]}})",
                  core::TimeKit::GetServerTime() + 5));
  const core::Dialog<>& box = *core::Open<MailBoxDialog>();
  Play(3);
  EXPECT_EQ(CountUnread(), 1);
  EXPECT_FALSE(box.GetObject().Find("noMessageView")->IsActive());
  Play(5);
  EXPECT_EQ(CountUnread(), 0);
  EXPECT_TRUE(box.GetObject().Find("noMessageView")->IsActive());
}

// A text that opens is read, and asks once only.
TEST_F(MailScreensTest, ATextIsReadWhenItOpens) {
  for (const LocalMailModel& mail : core::Context::Services<MailManager>().GetThisMails()) {
    if (mail.MailType != LocalMailModel::TextMail) continue;
    core::Open<MailContentDialog>(MailContentDialogContext{{}, mail});
    Play(0.5);
    const auto now = core::Context::Services<MailManager>().GetThisMails();
    EXPECT_EQ(std::ranges::find(now, mail.Id, &LocalMailModel::Id)->IsReviewed,
              LocalMailModel::Read);
    return;
  }
  FAIL() << "there is no text";
}

}  // namespace
}  // namespace racer::social
