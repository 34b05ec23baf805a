/*
 * Keeps friendships and open friend requests, which are stored as lists of ids with times in the
 * state of the players. A request is stored with the person asked; Answer or AnswerAll then
 * removes it and, on acceptance, enters the friendship on both sides. The routes, the timer for
 * scripted admirers and other features all ask through AskToBeFriends, which checks the limits.
 * Changes are saved in the lists first and pushed to the players afterwards, because the messages
 * are built from the lists.
 */
#include "server/social/friends.h"

#include <algorithm>
#include <boost/json.hpp>

#include "net/push/ws_client_events.h"
#include "server/player_data.h"
#include "server/player_state.h"
#include "server/route.h"
#include "server/social/chat.h"
#include "server/social/notify.h"
#include "server/social/online.h"
#include "server/table.h"
#include "server/world.h"
#include "social/base/constant.h"
#include "social/chat/chat_const.h"

namespace racer::server {

namespace json = boost::json;
using namespace server_api_params;
using social::ChatConst;
using social::Constant;

namespace {

// Names of lists in a player's state: friends and open friend requests, each with its time.
constexpr const char *Friends = "friends", *Requests = "friendRequests";

std::size_t GetLimit() { return GetSocialCfg().FriendCfg.FriendLimit; }
NumbersById& Get(Player& player, const char* list) { return GetState<NumbersById>(player, list); }
const NumbersById& Read(Player& player, const char* list) {
  return ReadState<NumbersById>(player, list);
}
bool IsFull(Player& player) { return Read(player, Friends).size() >= GetLimit(); }

// Returns the players by time, the oldest entry first, and leaves out ids whose account is not
// found. The result is a separate vector, so callers such as AnswerAll can erase from the list
// while they go through it.
std::vector<Player*> GetPlayers(Player& player, const char* list) {
  std::vector<std::pair<std::int64_t, Player*>> known;
  for (const auto& [userId, since] : Read(player, list)) {
    if (Player* other = player.GetWorld().players.Find(userId)) {
      known.emplace_back(since, other);
    }
  }
  std::ranges::stable_sort(known, [](const auto& a, const auto& b) { return a.first < b.first; });
  std::vector<Player*> players;
  for (const auto& [since, other] : known) players.push_back(other);
  return players;
}

FriendInfo MakeInfo(Player& owner, Player& other) {
  FriendInfo info;
  info.set_owneruserid(owner.GetUserId());
  // at() throws if the two are not friends yet, so AddFriend has to run before this.
  info.set_createtime(static_cast<std::uint32_t>(Get(owner, Friends).at(other.GetUserId())));
  *info.mutable_frienduser() = GetUserInfo(other);
  return info;
}

FriendRequest MakeRequest(Player& from, Player& to) {
  const UserInfo user = GetUserInfo(from);
  FriendRequest request;
  request.set_fromuserid(user.userid());
  request.set_fromnickname(user.nickname());
  request.set_fromfaceurl(user.faceurl());
  request.set_fromtrophy(user.pvpscore());
  request.set_fromstage(user.pvpstage());
  request.set_touserid(to.GetUserId());
  // Needs the open request in the list of `to`, so it must be called before the request is erased.
  request.set_createtime(static_cast<std::uint32_t>(Get(to, Requests).at(from.GetUserId())));
  return request;
}

// Opens the chat of two new friends.
void GreetInChat(Player& asker, Player& asked) {
  // Written in the name of the asked player but marked as a system message. Deliver opens the
  // conversation for both of them, except for a scripted player.
  MsgData notice = MakeMessage(asked, asker.GetUserId(), ChatConst::SingleChatType,
                               Constant::FriendAddedNotification, "");
  notice.set_msgfrom(ChatConst::SysMsgType);
  Deliver(notice, {&asked, &asker});
}

// The listener only decides who is told. The content is the same for both sides: from the player
// who answered, to the one who asked.
void PushAnswer(Player& listener, Player& player, Player& asker, std::int32_t result) {
  FriendApplicationResultTips answered;
  answered.set_fromuserid(player.GetUserId());
  answered.set_touserid(asker.GetUserId());
  answered.set_handleresult(result);
  Notify(listener, Events::FriendNotification,
         result == Constant::AcceptApplication ? Constant::FriendApplicationApprovedNotification
                                               : Constant::FriendApplicationRejectedNotification,
         answered);
}

// Enters one side only; MakeFriends calls it for both. Erasing the request also clears one that
// the other player sent in the opposite direction.
void AddFriend(Player& player, Player& other) {
  Get(player, Friends)[other.GetUserId()] = Timers::Now();
  Get(player, Requests).erase(other.GetUserId());
  PushOnlineState(player, other, Constant::UserWatchlistAddNotification);
}

void MakeFriends(Player& asker, Player& asked) {
  AddFriend(asker, asked);
  AddFriend(asked, asker);
  GreetInChat(asker, asked);
}

void PushFriend(Player& player, Player& other) {
  FriendAddedTips added;
  *added.mutable_friend_() = MakeInfo(player, other);
  added.set_operationtime(Timers::Now());
  Notify(player, Events::FriendNotification, Constant::FriendAddedNotification, added);
}

// Returns 0, or why they cannot be friends.
Refusal FindRefusal(Player& player, Player& other) {
  // The player's own full list is reported before the other's. An existing friendship is not
  // considered here.
  return IsFull(player) ? HasAllFriends : IsFull(other) ? OtherHasAllFriends : Refusal();
}

void Answer(Player& player, Player& asker, std::int32_t result) {
  // An answer can come late, for example from the timer of a scripted player, when the request has
  // already been settled. It is then ignored, so nobody becomes a friend without an open request.
  if (!Get(player, Requests).contains(asker.GetUserId())) return;
  const bool isAccepted = result == Constant::AcceptApplication;
  if (!isAccepted && result != Constant::RejectApplication) return;
  // Checked before the request is erased, so that it stays open when a list is full and can be
  // accepted once there is a free place. A rejection needs no place and is never refused.
  if (const Refusal refusal = isAccepted ? FindRefusal(player, asker) : Refusal()) {
    return player.Refuse(Events::FriendResponse, refusal);
  }
  Get(player, Requests).erase(asker.GetUserId());
  PushAnswer(player, player, asker, result);
  // The asker hears of a rejection here, but of an acceptance through PushFriend below.
  if (!isAccepted) return PushAnswer(asker, player, asker, result);
  MakeFriends(asker, player);
  PushFriend(player, asker);
  PushFriend(asker, player);
}

void PushRequest(Player& player, const std::string& askerId) {
  Player* const asker = player.GetWorld().players.Find(askerId);
  // Runs as a callback of the rate limit, so the account and the request are looked up again: the
  // request may have been answered or withdrawn in the meantime.
  if (!asker || !Read(player, Requests).contains(askerId)) return;
  FriendApplicationTips asked;
  *asked.mutable_fromtouser() = MakeRequest(*asker, player);
  Notify(player, Events::FriendNotification, Constant::FriendApplicationNotification, asked);
}

// If the list is full, rejects the request with the lowest priority to make room for a new request.
void MakeRoom(Player& player) {
  const NumbersById& requests = Read(player, Requests);
  if (requests.size() < GetLimit()) return;
  World& world = player.GetWorld();
  const auto getWeight = [&](const auto& request) {
    // Pairs compare by priority first and by time second, so among requests of equal priority the
    // oldest has to go.
    return std::pair(GetRequestPriority(world, request.first), request.second);
  };
  // Copies the id, because Answer erases the entry that it belongs to.
  const std::string least = std::ranges::min_element(requests, {}, getWeight)->first;
  if (Player* asker = world.players.Find(least))
    Answer(player, *asker, Constant::RejectApplication);
  Get(player, Requests).erase(least);  // even if the account no longer exists
}

void AnswerAll(Player& player, std::int32_t result) {
  const bool isAccepted = result == Constant::AcceptApplication;
  if (!isAccepted && result != Constant::RejectApplication) return;
  MultiFriendApplicationResultTips answered;
  MultiFriendAddedTips added;
  Refusal refusal{};
  for (Player* asker : GetPlayers(player, Requests)) {
    // Tested anew for each request, as each acceptance takes a place. With two places left and
    // five requests, the two oldest are accepted and the others stay open, unless an asker's own
    // list is full.
    if (const Refusal one = isAccepted ? FindRefusal(player, *asker) : Refusal()) {
      // Only the last refusal is kept, so the player gets one error for the whole request.
      refusal = one;
      continue;
    }
    Get(player, Requests).erase(asker->GetUserId());
    answered.add_touseridlist(asker->GetUserId());
    if (!isAccepted) {
      PushAnswer(*asker, player, *asker, result);
      continue;
    }
    MakeFriends(*asker, player);
    PushFriend(*asker, player);
    *added.add_friendlist() = MakeInfo(player, *asker);
  }
  answered.set_fromuserid(player.GetUserId());
  answered.set_handleresult(result);
  // The player gets one summary for all requests, while each asker was told separately in the
  // loop.
  Notify(player, Events::FriendNotification, Constant::MultiFriendApplicationResultTips, answered);
  added.set_operationtime(Timers::Now());
  if (isAccepted) Notify(player, Events::FriendNotification, Constant::MultiFriendAddedTips, added);
  if (refusal) player.Refuse(Events::FriendResponseAll, refusal);
}

// Ends the friendship on the side of `player` only. To end it fully, it has to be called once for
// each side, as the route for deletion does.
void Part(Player& player, Player& other, std::int32_t notification) {
  Get(player, Friends).erase(other.GetUserId());
  FriendDeletedTips deleted;
  deleted.set_userid(other.GetUserId());
  Notify(player, Events::FriendNotification, notification, deleted);
  PushOnlineState(player, other, Constant::UserWatchlistDelNotification);
}

// A template, because it fills the lists of two different messages, one for the login and one for
// the route.
template <class List>
void ListFriends(Player& player, List& list) {
  for (Player* other : GetFriends(player)) *list.Add() = MakeInfo(player, *other);
}

void Sync(Player& player) {
  SyncFriendResp sync;
  ListFriends(player, *sync.mutable_friendinfolist());
  for (Player* asker : GetPlayers(player, Requests)) {
    *sync.add_friendpmanagerequestlist() = MakeRequest(*asker, player);
  }
  player.Push(Events::TopicFriendSync, sync);
}
const LoginStep sync(10, &Sync);

// Returns null for an unknown id and also for the player's own, so that nobody can befriend
// themselves.
Player* FindTarget(Player& player, const CommID& id) {
  Player* other = player.GetWorld().players.Find(id.touserid());
  return other == &player ? nullptr : other;
}

const Route list(
    Events::FriendList, +[](Player& player, const GetFriendListReq&) {
      GetFriendListResp answer;
      ListFriends(player, *answer.mutable_friendinfolist());
      player.Push(Events::FriendList, answer);
    });
const Route add(
    Events::FriendAdd, +[](Player& player, const AddFriendReq& request) {
      Player* other = FindTarget(player, request.commid());
      const Refusal refusal = other ? AskToBeFriends(player, *other) : NotPossible;
      // Already being friends is no refusal, so such a request is confirmed like a new one.
      if (refusal) return player.Refuse(Events::FriendAdd, refusal);
      player.Push(Events::FriendAdd, AddFriendResp());
    });
const Route respond(
    Events::FriendResponse, +[](Player& player, const AddFriendResponseReq& request) {
      Player* asker = FindTarget(player, request.commid());
      // Nothing is confirmed here, because Answer itself pushes the result or the refusal.
      if (asker) Answer(player, *asker, request.handleresult());
    });
const Route respondAll(
    Events::FriendResponseAll, +[](Player& player, const AddFriendResponseAllReq& request) {
      AnswerAll(player, request.handleresult());
    });
const Route remove(
    Events::FriendDelete, +[](Player& player, const DeleteFriendReq& request) {
      Player* other = FindTarget(player, request.commid());
      if (!other || !AreFriends(player, *other)) return;
      Part(player, *other, Constant::FriendDeletedNotification);
      Part(*other, player, Constant::DeletedByFriendNotification);
    });

// Sometimes sends the player a friend request from a scripted player with similar trophies.
void SendFriendRequest(Player& player) {
  constexpr std::size_t MaxRequests = 3;
  constexpr int Chance = 4;
  // Three open requests are enough, so the scripted players do not fill the list of somebody who
  // never answers.
  if (Get(player, Requests).size() >= MaxRequests || IsFull(player)) return;
  if (player.GetWorld().random.Range(0, Chance) > 0) return;
  // There may be no suitable neighbour, and then the player waits for a later run.
  if (Player* admirer = FindNeighbour(player)) AskToBeFriends(*admirer, player);
}
const StartStep admirers(+[](World& world) { world.players.Every(Minute, &SendFriendRequest); });

}  // namespace

const net::SocialCfgBundle& GetSocialCfg() {
  return GetTable<net::SocialCfgBundle>("socialCfg_min1470");
}

bool AreFriends(Player& player, const Player& other) {
  return Read(player, Friends).contains(other.GetUserId());
}

std::vector<Player*> GetFriends(Player& player) { return GetPlayers(player, Friends); }

void UpdateFriends(Player& player) {
  for (Player* other : GetFriends(player)) {
    // Sends the friendship again as if it were new, because this message carries the player's
    // current data. Friends who are not connected get that data from Sync at their next login.
    if (other->IsConnected()) PushFriend(*other, player);
  }
}

Refusal AskToBeFriends(Player& player, Player& other) {
  if (AreFriends(player, other)) return Refusal();
  // Comes before the crossed request below, so that a full list is returned to the caller. Answer
  // makes the same check and therefore cannot refuse there.
  if (const Refusal refusal = FindRefusal(player, other)) return refusal;
  // Accepts the other player's open request instead, because both want to be friends.
  if (Get(player, Requests).contains(other.GetUserId())) {
    Answer(player, other, Constant::AcceptApplication);
    return Refusal();
  }
  const bool isNew = !Get(other, Requests).contains(player.GetUserId());
  // Ignores a repeated request to a person. A scripted player must answer it, because a restart of
  // the server may have dropped the first answer.
  if (!isNew && !other.IsScripted()) return Refusal();
  // A repeated request only renews the time of its entry, so it needs no room.
  if (isNew) MakeRoom(other);
  Get(other, Requests)[player.GetUserId()] = Timers::Now();
  if (!other.IsScripted()) {
    // The key contains the asker's id, so that requests from different players are limited
    // separately.
    NotifyRateLimited(other, "request of " + player.GetUserId(),
                      [&other, userId = player.GetUserId()] { PushRequest(other, userId); });
    return Refusal();
  }
  World& world = player.GetWorld();
  // Answer checks the request and both limits again when the timer fires, because they may have
  // changed during the wait. Both players are held by reference and must still exist then.
  world.timers.After(world.random.Range(3.0f, 12.0f),
                     [&player, &other] { Answer(other, player, Constant::AcceptApplication); });
  return Refusal();
}

// Removes the player from the lists of the friends and tells them. The player's own list stays as
// it is.
void LeaveFriends(Player& player) {
  for (Player* other : GetFriends(player)) {
    Part(*other, player, Constant::DeletedByFriendNotification);
  }
}

}  // namespace racer::server
