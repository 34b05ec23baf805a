/*
 * Sends letters with rewards straight to a joined player and checks that they are paid once,
 * expire, survive a wrong clock and do not duplicate clothes. SendMail puts a letter in the box,
 * mail.claim and mail.del.all act on it, and mail.change reports the result. TakePushes is called
 * between steps so that the next mail.change that is read belongs to the step under test.
 */
#include "server/mail/mails.h"

#include <boost/json.hpp>

#include "proto/mail.pb.h"
#include "server/items.h"
#include "support/server_test.h"

namespace racer::server {
namespace {

using namespace server_api_params;
using Strings = std::vector<std::string>;

constexpr int Gem = 901, Exp = 501;

class MailsTest : public test::ServerTest {
 protected:
  // The letter lasts three days, so Advance(4 * Day) outlives it.
  static boost::json::object Letter(int gems) {
    return {{"type", 2},
            {"days", 3},
            {"contentMap", {{"en", {{"title", "Hi"}}}}},
            {"itemList", {{{"itemId", Gem}, {"itemCnt", gems}}}}};
  }
  // An id of 0 claims the whole mailbox instead of one letter.
  static MailClaim Claim(std::uint64_t id) {
    MailClaim request;
    request.set_mailid(id);
    return request;
  }
};

TEST_F(MailsTest, RewardsCanBeClaimedOnceBeforeTheyExpire) {
  test::ServerClient& client = Join();
  client.session.Begin();
  const auto first = client.Get<MailSync>("mail.sync");
  const std::int64_t before = GetBalance(client.player, Gem);
  SendMail(client.player, Letter(5));
  const MailItem mail = client.Get<MailChange>("mail.change").mailitem(0);
  EXPECT_GT(mail.mailid(), first.maillist(first.maillist_size() - 1).mailid());
  client.TakePushes();
  client.Send("mail.claim", Claim(mail.mailid()));
  EXPECT_EQ(client.Get<MailChange>("mail.change").mailitem(0).status(), 1);
  EXPECT_EQ(client.Get<ItemChangeResp>("game.item.change").rewardtype(), 14);
  client.Send("mail.claim", Claim(mail.mailid()));
  EXPECT_EQ(GetBalance(client.player, Gem), before + 5);

  SendMail(client.player, Letter(7));
  SendMail(client.player, Letter(1));
  Advance(4 * Day);
  // Ids rise by one, so this is the letter with 7 gems, now a day past its end.
  client.Send("mail.claim", Claim(mail.mailid() + 1));
  EXPECT_EQ(client.GetRefusal("mail.claim"), MailExpired);
  SendMail(client.player, Letter(2));
  client.TakePushes();
  client.Send("mail.claim", Claim(0));
  // The claim covers the mails of the first sync and the letter with 2 gems. The letter that was
  // already claimed and the two expired ones must not appear.
  EXPECT_EQ(client.Get<MailChange>("mail.change").mailitem_size(), first.maillist_size() + 1);
  client.TakePushes();
  client.Send("mail.del.all");
  EXPECT_EQ(client.Get<MailChange>("mail.change").optype(), Delete);

  Advance(30.0 * Day);
  client.Send("mail.claim", Claim(0));
  Restart();
  test::ServerClient& later = Join();
  later.session.Begin();
  EXPECT_EQ(later.Get<MailSync>("mail.sync").maillist_size(), 0);
}

// A prize that was won twice waits in two mails.
TEST_F(MailsTest, SameClothesInSeveralMailsAreReplaced) {
  constexpr int Skin = 17020132, ClothesCoin = 801;
  test::ServerClient& client = Join();
  client.session.Begin();
  Rewards prize;
  AddReward(prize, Skin, 1);
  for (int i = 0; i < 2; ++i) SendMail(client.player, {{"type", 2}, {"days", 3}}, prize);
  // One request claims both letters, so the second must notice the skin that the first has just
  // paid.
  client.Send("mail.claim", Claim(0));
  EXPECT_EQ(GetBalance(client.player, Skin), 1);
  EXPECT_GT(GetBalance(client.player, ClothesCoin), 0);
}

TEST_F(MailsTest, WrongClockDoesNotExpireRewards) {
  SendMail(Join().player, Letter(5));
  const std::uint64_t present = clients.back().Get<MailChange>("mail.change").mailitem(0).mailid();
  // The two jumps cancel out, so the first letter is within its three days again at the end. It
  // must not be dropped while the clock is ten days ahead.
  for (const double days : {10.0, -10.0}) {
    engine::Time::AdvanceManualClock(days * Day);
    Restart();
    SendMail(Join().player, Letter(0));
  }
  test::ServerClient& client = Join();
  const std::int64_t before = GetBalance(client.player, Gem);
  client.Send("mail.claim", Claim(present));
  EXPECT_EQ(GetBalance(client.player, Gem), before + 5);
}

TEST_F(MailsTest, LevelsSendMailOnce) {
  test::ServerClient& client = Join();
  // Counts the letters since the previous call, because TakeEvents empties the list.
  const auto countLetters = [&] {
    Advance(5);
    const Strings events = client.TakeEvents();
    return std::ranges::count(events, "mail.change");
  };
  EXPECT_EQ(countLetters(), 0);
  Rewards exp;
  AddReward(exp, Exp, 270);  // opens the boutique, which the letter mentions
  ChangeBalances(client.player, exp);
  client.TakePushes();
  EXPECT_EQ(countLetters(), 1);
  EXPECT_EQ(countLetters(), 0);
}

}  // namespace
}  // namespace racer::server
