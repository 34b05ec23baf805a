#include "server/mail/mails.h"

#include <boost/json.hpp>

#include "proto/mail.pb.h"
#include "proto/message_json.h"
#include "server/items.h"
#include "server/player_data.h"
#include "server/player_state.h"
#include "server/progression/modules.h"
#include "server/route.h"
#include "server/server_data.h"
#include "server/world.h"

namespace racer::server {

namespace json = boost::json;
using namespace server_api_params;

namespace {

constexpr const char* Sync = "mail.sync";
constexpr int Unread = 0, Read = 1, RewardMail = 2;

struct MailIds {
  std::uint64_t last = 0;
  BOOST_DESCRIBE_CLASS(MailIds, (), (last), (), ())
};

MailSync GetMails(Player& player) {
  MailSync mails;
  FromJson(json::serialize(ReadPush(player, Sync)), mails);
  return mails;
}

// Letters whose time is over leave with the next change.
void Keep(Player& player, MailSync& mails) {
  auto& list = *mails.mutable_maillist();
  list.erase(std::remove_if(list.begin(), list.end(),
                            [](const MailItem& mail) { return mail.expiretime() < Timers::Now(); }),
             list.end());
  player.GetKept("pushes")[Sync] = json::parse(ToJson(mails));
}

void Tell(Player& player, OpType type, const std::vector<MailItem>& mails) {
  if (mails.empty()) return;
  MailChange change;
  change.set_optype(type);
  for (const MailItem& mail : mails) *change.add_mailitem() = mail;
  player.Push(Events::MailChange, change);
}

// The letter of that id, or all of them for 0.
void Claim(Player& player, std::uint64_t mailId) {
  MailSync mails = GetMails(player);
  std::vector<MailItem> claimed;
  Rewards rewards;
  for (MailItem& mail : *mails.mutable_maillist()) {
    if (mail.status() != Unread || (mailId && mail.mailid() != mailId)) continue;
    if (mail.expiretime() < Timers::Now()) continue;
    mail.set_status(Read);
    claimed.push_back(mail);
    if (mail.type() != RewardMail) continue;
    for (const Reward& reward : mail.itemlist()) {
      AddReward(rewards, reward.itemid(), reward.itemcnt());
    }
  }
  Keep(player, mails);
  Tell(player, Update, claimed);
  if (!rewards.empty()) Grant(player, rewards, net::ItemChangeType::MailType);
}

void DeleteRead(Player& player) {
  MailSync mails = GetMails(player), kept;
  std::vector<MailItem> deleted;
  for (const MailItem& mail : mails.maillist()) {
    if (mail.status() == Unread) {
      *kept.add_maillist() = mail;
    } else {
      deleted.push_back(mail);
    }
  }
  Keep(player, kept);
  Tell(player, Delete, deleted);
}

// The first letters came on the player's first day.
const LoginStep arrive(
    -1, +[](Player& player) {
      if (player.GetKept("pushes").contains(Sync)) return;
      MailSync mails = GetMails(player);
      Keep(player, mails);
    });

const Route claim(
    Events::MailClaim,
    +[](Player& player, const MailClaim& request) { Claim(player, request.mailid()); });
const Route deleteRead(
    Events::MailDeleteAll, +[](Player& player) { DeleteRead(player); });

// Letters that greet the player on his way, each once.
void SendGreetings(Player& player) {
  const json::array& greetings = GetServerData("mails.json").at("later").as_array();
  for (std::size_t i = 0; i < greetings.size(); ++i) {
    const std::string key = std::to_string(i);
    NumbersById& sent = GetState<NumbersById>(player, "greetings");
    if (sent.contains(key)) continue;
    if (GetPlayerLevel(player) < greetings[i].at("playerLevel").as_int64()) continue;
    sent[key] = Timers::Now();
    SendMail(player, greetings[i].at("mail").as_object());
  }
}
const StartStep greetings(+[](World& world) { world.players.Every(5, &SendGreetings); });

}  // namespace

void SendMail(Player& player, const json::object& letter) {
  MailSync mails = GetMails(player);
  std::uint64_t& last = GetState<MailIds>(player, "mailIds").last;
  for (const MailItem& mail : mails.maillist()) last = std::max(last, mail.mailid());
  ++last;

  json::object content = letter;
  const std::int64_t days = content.at("days").as_int64();
  content.erase("days");
  MailItem mail;
  FromJson(json::serialize(content), mail);
  mail.set_mailid(last);
  mail.set_receiverid(player.GetUserId());
  mail.set_sendtime(Timers::Now());
  mail.set_expiretime(Timers::Now() + days * Day);
  *mails.add_maillist() = mail;
  Keep(player, mails);
  Tell(player, Add, {mail});
}

}  // namespace racer::server
