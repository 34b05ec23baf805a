/*
 * Keeps each player's mails in their MailSync push and tells the game of additions, claims and
 * deletions through MailChange. Mails come from the initial state or from SendMail, which also
 * delivers the greetings for levels. Claiming marks mails as read and grants their items.
 */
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

// The first two are values of a mail's status, the third is a type.
constexpr int Unread = 0, Read = 1, RewardMail = 2;

// The last id that was given out. It is stored apart from the mails, so that deleting the newest
// mail does not free its id.
struct MailIds {
  std::uint64_t last = 0;
  BOOST_DESCRIBE_CLASS(MailIds, (), (last), (), ())
};

google::protobuf::RepeatedPtrField<MailItem>& GetMails(Player& player) {
  return *GetPush(player, Events::MailSync).mutable_maillist();
}

// Deletes mails that expired long ago. Recently expired mails are kept, because the clock may be
// wrong for a while.
void DropOld(Player& player) {
  const std::int64_t longAgo = Timers::Now() - 30 * Day;
  auto& mails = GetMails(player);
  mails.erase(std::remove_if(mails.begin(), mails.end(),
                             [&](const MailItem& mail) { return mail.expiretime() < longAgo; }),
              mails.end());
}

void PushMails(Player& player, OpType type, const std::vector<MailItem>& mails) {
  if (mails.empty()) return;
  MailChange change;
  change.set_optype(type);
  for (const MailItem& mail : mails) *change.add_mailitem() = mail;
  player.Push(Events::MailChange, change);
}

// Claims the mail with this id, or all unread mails for 0. A mail that was claimed before is only
// pushed again.
void Claim(Player& player, std::uint64_t mailId) {
  std::vector<MailItem> claimed;
  Rewards rewards;
  for (MailItem& mail : GetMails(player)) {
    if (mailId ? mail.mailid() != mailId : mail.status() != Unread) continue;
    if (mail.expiretime() < Timers::Now()) continue;
    // Must be read before the status changes. Only the first claim of a reward mail adds items, so
    // repeating a claim gives nothing more.
    const bool isNew = mail.status() == Unread;
    mail.set_status(Read);
    claimed.push_back(mail);
    if (!isNew || mail.type() != RewardMail) continue;
    for (const Reward& reward : mail.itemlist()) {
      AddReward(rewards, reward.itemid(), reward.itemcnt());
    }
  }
  // Erasing must wait until the loop over the mails has ended. The push below uses the copies in
  // the claimed list.
  DropOld(player);
  if (claimed.empty()) return player.Refuse(Events::MailClaim, MailExpired);
  PushMails(player, Update, claimed);
  if (!rewards.empty()) Grant(player, rewards, net::ItemChangeType::MailType);
}

void DeleteRead(Player& player) {
  auto& mails = GetMails(player);
  // Moves the unread mails to the front in their old order, so that the rest can be cut off at the
  // end. With 5 mails, 2 of them read, the deleted range starts at index 3 and has 2 mails.
  const auto read =
      std::stable_partition(mails.pointer_begin(), mails.pointer_end(),
                            [](const MailItem* mail) { return mail->status() == Unread; });
  std::vector<MailItem> deleted;
  for (auto mail = read; mail != mails.pointer_end(); ++mail) deleted.push_back(**mail);
  mails.DeleteSubrange(mails.size() - static_cast<int>(deleted.size()),
                       static_cast<int>(deleted.size()));
  PushMails(player, Delete, deleted);
}

// The first mails are dated and stored at the player's first login.
const LoginStep arrive(
    -1, +[](Player& player) {
      if (StoreInitialState(player, Events::MailSync)) DropOld(player);
    });

const Route claim(
    Events::MailClaim,
    +[](Player& player, const MailClaim& request) { Claim(player, request.mailid()); });
const Route deleteRead(
    Events::MailDeleteAll, +[](Player& player) { DeleteRead(player); });

// Sends each greeting once, when the player has reached its level.
void SendGreetings(Player& player) {
  const json::array& greetings = GetServerData<"mails.json", "greetings">().as_array();
  for (std::size_t i = 0; i < greetings.size(); ++i) {
    // Greetings are remembered by their position in the list, so inserting or reordering them
    // would mix up which ones a player has received.
    const std::string key = std::to_string(i);
    if (ReadState<NumbersById>(player, "greetings").contains(key)) continue;
    if (GetPlayerLevel(player) < greetings[i].at("playerLevel").as_int64()) continue;
    // Noted before sending, so that a failure in SendMail does not repeat the greeting each time.
    GetState<NumbersById>(player, "greetings")[key] = Timers::Now();
    SendMail(player, greetings[i].at("mail").as_object());
  }
}
const StartStep greetings(+[](World& world) { world.players.Every(5, &SendGreetings); });

}  // namespace

void SendMail(Player& player, const json::object& letter, const Rewards& presents) {
  auto& mails = GetMails(player);
  std::uint64_t& last = GetState<MailIds>(player, "mailIds").last;
  // Existing mails may have higher ids than the counter. With ids 7 and 9 and a counter of 0, the
  // new mail gets 10.
  for (const MailItem& mail : mails) last = std::max(last, mail.mailid());

  json::object content = letter;
  const std::int64_t days = content.at("days").as_int64();
  // The number of days is not part of MailItem, so it is removed before the conversion.
  content.erase("days");
  MailItem mail;
  FromJson(json::serialize(content), mail);
  mail.mutable_itemlist()->MergeFrom(presents);
  mail.set_mailid(++last);
  mail.set_receiverid(player.GetUserId());
  mail.set_sendtime(Timers::Now());
  mail.set_expiretime(Timers::Now() + days * Day);
  *mails.Add() = mail;
  DropOld(player);
  PushMails(player, Add, {mail});
}

}  // namespace racer::server
