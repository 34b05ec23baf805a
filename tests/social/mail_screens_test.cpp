/*
 * Checks the mail box and the mail page, from the push that delivers a mail to the unread count
 * and the view for an empty box. Some tests use the mails of the served player or replace them
 * with a pushed mail.sync, while the test of a letter to all answers the requests by hand. The
 * state lives in the shared MailManager and RedDotManager, so the tests read it again after an
 * action.
 */
#include "social/mail/mail_screens.h"

#include <boost/json.hpp>

#include "app/screen_faults.h"
#include "core/dialog/common_msg_dialog.h"
#include "core/kits/time_kit.h"
#include "economy/resources/currency_manager.h"
#include "engine/data/localisation.h"
#include "net/push/receive_push.h"
#include "server/server_data.h"
#include "social/mail/mail_manager.h"
#include "social/social_test.h"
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

TEST_F(MailScreensTest, MailsCanBeReadAndRewardsClaimed) {
  auto& mails = core::Context::Services<MailManager>();
  const auto all = mails.GetThisMails();
  // The iterator points into all, which therefore has to stay in scope until the page has been
  // opened and the gift counted.
  const auto letter = std::ranges::find(all, LocalMailModel::RewardMail, &LocalMailModel::MailType);
  ASSERT_NE(letter, all.end());
  const int unread = CountUnread();
  // More than one unread mail is needed: one is claimed on its page, and ClaimAll must still find
  // another.
  EXPECT_GT(unread, 1);
  core::Dialog<>& box = *core::Open<MailBoxDialog>();
  Play(1);
  TapOn(box, "deleteAllReadBtn");
  EXPECT_FALSE(core::IsOpen<core::CommonMsgDialog>()) << "must not ask if no mail was read";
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

TEST_F(MailScreensTest, ExpiredMailDisappears) {
  net::ReceivePush(
      "mail.sync",
      fmt::format(R"({{"mailList": [{{"mailId": 1, "receiverId": "all", "expireTime": {}}}]}})",
                  core::TimeKit::GetServerTime() + 5));
  const core::Dialog<>& box = *core::Open<MailBoxDialog>();
  // The mail lives for 5 seconds: after 3 it still counts, after 3 + 5 = 8 it must be gone without
  // another push.
  Play(3);
  EXPECT_EQ(CountUnread(), 1);
  EXPECT_FALSE(box.GetObject().Find("noMessageView")->IsActive());
  Play(5);
  EXPECT_EQ(CountUnread(), 0);
  EXPECT_TRUE(box.GetObject().Find("noMessageView")->IsActive());
}

TEST_F(MailScreensTest, TextMailIsReadWhenOpened) {
  for (const LocalMailModel& mail : core::Context::Services<MailManager>().GetThisMails()) {
    if (mail.MailType != LocalMailModel::TextMail) continue;
    core::Open<MailContentDialog>(MailContentDialogContext{{}, mail});
    Play(0.5);
    // The manager is asked again and the mail is found by its id, since the state from before the
    // page was opened proves nothing.
    const auto now = core::Context::Services<MailManager>().GetThisMails();
    EXPECT_EQ(std::ranges::find(now, mail.Id, &LocalMailModel::Id)->IsReviewed,
              LocalMailModel::Read);
    return;
  }
  FAIL() << "there is no text mail";
}

// The server may keep no status for a mail to all players.
class LetterToAllTest : public SocialTest {};

TEST_F(LetterToAllTest, StaysReadEvenIfServerKeepsItNew) {
  // The letter has no status, and its brackets let the same text serve as the list of the sync and
  // of the change. Adding 0 turns the enumerator into an integer, which fmt can format.
  const std::string letter =
      fmt::format(R"([{{"mailId": 1, "type": {}, "receiverId": "all", "expireTime": {}}}])",
                  LocalMailModel::TextMail + 0, core::TimeKit::GetServerTime() + 100);
  Push("mail.sync", fmt::format(R"({{"mailList": {}}})", letter));
  const auto mails = core::Context::Services<MailManager>().GetThisMails();
  core::Open<MailContentDialog>(MailContentDialogContext{{}, mails.at(0)});
  EXPECT_TRUE(AwaitRequest("mail.").starts_with("mail.claim"));
  Push("mail.change", fmt::format(R"({{"opType": "Update", "mailItem": {}}})", letter));
  // The change has just described the mail as new again. A request to delete is the sign that the
  // game still counts it as read.
  MailBehavior::DeleteAll();
  EXPECT_TRUE(AwaitRequest("mail.").starts_with("mail.del.all"));
  core::Dialog<>::ClearAllDialogs();
}

// Collects the contents of all mails in the server's data, at any depth.
void AddContents(const boost::json::value& letters, boost::json::array& contents) {
  if (letters.is_array()) {
    for (const auto& letter : letters.get_array()) AddContents(letter, contents);
  }
  if (!letters.is_object()) return;
  for (const auto& [name, value] : letters.get_object()) {
    // A contentMap is taken whole and not searched further. Plain values end the recursion at the
    // check above.
    name == "contentMap" ? contents.push_back(value) : AddContents(value, contents);
  }
}

TEST_F(MailScreensTest, EveryMailFitsInEachLanguage) {
  boost::json::array contents, letters;
  AddContents(server::GetServerData("mails.json"), contents);
  for (const auto& content : contents) {
    // Ids count up from 100, so each content becomes a mail of its own. The long expiry has to
    // outlast the one second played per screen and language.
    letters.push_back({{"mailId", letters.size() + 100},
                       {"receiverId", "all"},
                       {"expireTime", core::TimeKit::GetServerTime() + 10'000},
                       {"contentMap", content}});
  }
  net::ReceivePush("mail.sync", boost::json::serialize(boost::json::object{{"mailList", letters}}));
  const auto mails = core::Context::Services<MailManager>().GetThisMails();
  ASSERT_GE(mails.size(), contents.size());
  const auto check = [&](const core::Dialog<>& screen) {
    Play(1);
    EXPECT_EQ(app::FindScreenFaults(screen.GetObject()), std::vector<std::string>());
    core::Dialog<>::CloseAllDialogs();
  };
  for (const engine::Language& language : engine::GetLanguages()) {
    SCOPED_TRACE(language.name);
    engine::Localisation::Instance().SetLanguage(language.code);
    check(*core::Open<MailBoxDialog>());
    for (const LocalMailModel& mail : mails) {
      check(*core::Open<MailContentDialog>(MailContentDialogContext{{}, mail}));
    }
  }
  // The language belongs to a shared instance and would otherwise still be set when the next test
  // runs.
  engine::Localisation::Instance().SetLanguage("en");
}

}  // namespace
}  // namespace racer::social
