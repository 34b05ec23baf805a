/*
 * Keeps requests to join and invitations until somebody answers them, then notifies those
 * concerned and, on acceptance, lets the player enter. A request waits in the group's own list,
 * while the "clanRequests" state of the applicant records which clans they have asked. An
 * invitation waits in the state of the invited player, under the group's id. Requests that are
 * pushed out or withdrawn take the same path through AnswerRequests as those that a member
 * answers. Rate-limited pushes and delayed answers find the group by its id again, because it may
 * have changed or disappeared in the meantime.
 */
#include <algorithm>
#include <limits>
#include <map>

#include "server/player_data.h"
#include "server/social/friends.h"
#include "server/social/groups.h"
#include "server/social/notify.h"
#include "server/social/online.h"
#include "server/world.h"
#include "social/base/constant.h"

// How players join clans and teams: by request or by invitation.
namespace racer::server {

using namespace server_api_params;
using social::Constant;
using social::GroupRolePerm;
using social::GroupType;

namespace {

// Sends the stored request to `reader`, who is either a member who can answer it or the applicant.
// If the request has been answered before a rate-limited push runs, nothing is sent.
void PushRequest(Group& group, const Player& applicant, Player& reader) {
  const Group::Request* const request = group.FindRequest(applicant.GetUserId());
  if (!request) return;
  JoinGroupApplicationTips asked;
  *asked.mutable_grouprequest() = group.MakeRequest(*request);
  asked.set_reqmsg(request->reqmsg());
  Notify(reader, Events::GroupNotification, Constant::JoinGroupApplicationNotification, asked);
}

// If the list is full, rejects the request with the lowest priority to make room for a new request.
void MakeRoom(Group& group, World& world) {
  constexpr std::size_t MaxRequests = 50;
  // With 49 requests there is still room. With 50, one is rejected, so the list holds 50 again
  // after KeepRequest adds the new one.
  if (group.requests.size() < MaxRequests) return;
  // If several requests share the lowest priority, this finds the first in the list, which is the
  // oldest because KeepRequest appends new ones.
  const auto least = std::ranges::min_element(group.requests, {}, [&](const auto& request) {
    return GetRequestPriority(world, request.userinfo().userid());
  });
  // The owner counts as the one who rejects, so the owner must exist in the world. The id is
  // copied into the argument list, because the answer erases the request that `least` points to.
  AnswerRequests(group, *world.players.Find(group.info.owneruserid()), {least->userinfo().userid()},
                 Constant::RejectApplication);
}

// Stores a request to join. If the player repeats the request, only the player is notified again,
// not the members who can accept it.
void KeepRequest(Group& group, Player& player, const std::string& words) {
  if (!group.FindRequest(player.GetUserId())) {
    // Must come before the new request is added. Otherwise the new one could be rejected itself,
    // and the erasure would invalidate the reference to it.
    MakeRoom(group, player.GetWorld());
    Group::Request& request = group.requests.emplace_back();
    request.mutable_userinfo()->set_userid(player.GetUserId());
    request.set_reqmsg(words);
    request.set_reqtime(static_cast<std::uint32_t>(Timers::Now()));
    group.Save();
    for (Player* reader : group.GetApprovers()) {
      // Members who are offline get the waiting requests when they log in, from the group sync.
      if (!reader->IsConnected()) continue;
      // The applicant's id is part of the key, so repeated requests from one applicant do not use
      // up the limit of the others.
      NotifyRateLimited(*reader, "applicant " + player.GetUserId(),
                        [&player, reader, groupId = group.info.groupid()] {
                          // Captures the id instead of the group, which belongs to the caller. The
                          // permission is checked again because the reader's role may have changed
                          // since.
                          auto clan = Group::Find(player.GetWorld(), groupId);
                          if (clan && clan->MayDo(*reader, GroupRolePerm::GroupApplication))
                            PushRequest(*clan, player, *reader);
                        });
    }
  }
  PushRequest(group, player, player);
}

}  // namespace

// Lets the player enter at once, stores a request, or returns why neither is possible. 0 therefore
// does not mean that the player is a member now. Asking to join one's own group succeeds without
// any effect.
Refusal AskToJoin(Group& group, Player& player, const std::string& words) {
  constexpr std::int32_t Open = 0, Closed = 2;
  constexpr std::size_t LongestWords = 400;
  if (group.FindMember(player.GetUserId())) return Refusal();
  // Looks for the player's current group of the same type. Any clan is an obstacle, but a team is
  // one only if it has other members, so a player alone in a team can move to another.
  const auto former = Group::FindOf(player, static_cast<GroupType>(group.info.grouptype()));
  if (former && group.IsClan()) return AlreadyInClan;
  if (former && former->members.size() > 1) return AlreadyInTeam;
  if (group.IsFull()) return GroupIsFull;
  // Teams have no verification rule and count as open.
  const std::int32_t rule = group.IsClan() ? group.info.needverification() : Open;
  const bool isThrownOut = WasKickedFrom(player, group.info.groupid());
  // Somebody who was kicked from an open clan does not enter directly but falls through to a
  // request, so a member has to agree.
  if (rule == Open && !isThrownOut) {
    Enter(group, player);
    return Refusal();
  }
  // A team gets here only if the player was kicked from it, because its rule is Open.
  if (!group.IsClan()) return KickedFromGroup;
  // The text is measured in bytes, not in characters.
  if (rule == Closed || words.size() > LongestWords) return NotAllowed;
  KeepRequest(group, player, words);
  if (!player.IsScripted()) {
    // WithdrawRequests and the automatic answers in group_life.cpp find the player's requests
    // through this record. Requests of scripted players are not recorded, so neither of them
    // handles these.
    GetState<NumbersById>(player, "clanRequests")[group.info.groupid()] = Timers::Now();
  }
  return Refusal();
}

namespace {

// A scripted player answers after a while, and ignores repeated invitations until then.
void AnswerLater(const std::string& groupId, Player& inviter, Player& invited) {
  constexpr int Shortest = 2, Longest = 8;
  World& world = inviter.GetWorld();
  const std::string question = fmt::format("{} {}", groupId, invited.GetUserId());
  // A new entry starts at 0, which is long ago, so the first invitation passes the check below.
  std::int64_t& asked = GetState<NumbersById>(inviter, "invited")[question];
  // The timer removes the entry after 2 to 8. If it is still there after more than 8, it no longer
  // blocks a new invitation.
  if (Timers::Now() - asked <= Longest) return;
  asked = Timers::Now();
  // Decided now and not when the timer fires. What the player does in between does not change the
  // answer.
  const bool isWanted = IsOnline(invited) && !Group::FindOf(invited, GroupType::Team);
  // The timer refers to both players, so they must exist until it fires. The group is passed by
  // id, and AnswerInvitation checks again whether it exists and has room.
  world.timers.After(world.random.Range(float{Shortest}, float{Longest}),
                     [&inviter, &invited, groupId, question, isWanted] {
                       GetState<NumbersById>(inviter, "invited").erase(question);
                       AnswerInvitation(
                           invited, &inviter, groupId,
                           isWanted ? Constant::AcceptApplication : Constant::RejectApplication);
                     });
}

void PushInvitation(Player& invited, const std::string& groupId, Invitation& invitation) {
  World& world = invited.GetWorld();
  Player* const inviter = world.players.Find(invitation.from);
  auto group = Group::Find(world, groupId);
  // Set before the checks, so that an invitation that cannot be shown also counts as told.
  // Otherwise PushNewInvitations would find the same one again and again.
  invitation.isTold = true;
  if (!inviter || !group || group->FindMember(invited.GetUserId())) return;
  BeInvitedToGroupTips tips;
  *tips.mutable_group() = group->MakeInfo();
  *tips.mutable_fromuser() = GetUserInfo(*inviter);
  tips.set_operationtime(Timers::Now());
  Notify(invited, Events::GroupNotification, Constant::GroupBeInvitedNotification, tips);
}

// Returns the inviter's id if the two players are friends, otherwise an empty text. All strangers
// share one rate limit, because a program can have many accounts.
std::string GetRateLimitKey(Player& invited, const std::string& userId) {
  const Player* const inviter = invited.GetWorld().players.Find(userId);
  return inviter && AreFriends(invited, *inviter) ? userId : "";
}

// Pushes the invitations that the player has not received yet, one after the other. `caller` is the
// GetRateLimitKey of their senders.
void PushNewInvitations(Player& invited, const std::string& caller) {
  NotifyRateLimited(invited, "invitation " + caller, [&invited, caller] {
    auto& invitations = GetInvitations(invited);
    const auto isNew = [&](const auto& one) {
      // The key is computed again here, because the friendship may have begun or ended since the
      // push was requested.
      return !one.second.isTold && GetRateLimitKey(invited, one.second.from) == caller;
    };
    const auto next = std::ranges::find_if(invitations, isNew);
    if (next == invitations.end()) return;
    PushInvitation(invited, next->first, next->second);
    // Each run sends one invitation and requests another run for the rest, so every invitation
    // passes the rate limit. This ends because PushInvitation marks each one as told.
    if (std::ranges::any_of(invitations, isNew)) PushNewInvitations(invited, caller);
  });
}

}  // namespace

// Stores the invitation for a person, or lets a scripted player answer it later. The caller checks
// whether the inviter may invite.
void Invite(Group& group, Player& inviter, Player& invited) {
  constexpr std::size_t MaxInvitations = 5;
  if (invited.IsScripted()) return AnswerLater(group.info.groupid(), inviter, invited);
  auto& invitations = GetInvitations(invited);
  if (group.FindMember(invited.GetUserId())) return;
  // If there are too many, replaces the stranger's invitation with the lowest priority. If all are
  // from friends, replaces the first. It is the oldest, because group ids increase. A stranger's
  // invitation never replaces a friend's.
  const std::string& groupId = group.info.groupid();
  const auto isStranger = [&](const std::string& userId) {
    return GetRateLimitKey(invited, userId).empty();
  };
  // A new invitation to a group that is already in the map takes no extra place, so nothing has to
  // go.
  if (invitations.size() >= MaxInvitations && !invitations.contains(groupId)) {
    const auto least = std::ranges::min_element(invitations, {}, [&](const auto& one) {
      const std::string& userId = one.second.from;
      // Friends get the highest possible value, so one of their invitations is chosen only if no
      // stranger's has a lower one.
      return isStranger(userId) ? GetRequestPriority(invited.GetWorld(), userId)
                                : std::numeric_limits<std::int64_t>::max();
    });
    // Here all five are from friends and the new one is from a stranger, so the new one is dropped
    // without notice.
    if (isStranger(inviter.GetUserId()) && !isStranger(least->second.from)) return;
    invitations.erase(least);
  }
  // Replaces an earlier invitation to the same group, so the answer goes to the latest inviter.
  invitations[groupId] = {inviter.GetUserId()};
  PushNewInvitations(invited, GetRateLimitKey(invited, inviter.GetUserId()));
}

// Holds one invitation per group id. The reference leads to the stored state, so callers change it
// in place.
std::map<std::string, Invitation>& GetInvitations(Player& player) {
  return GetState<std::map<std::string, Invitation>>(player, "groupInvitations");
}

// Also repeats invitations that were already told, without a rate limit. The group sync uses this
// at login.
void PushInvitations(Player& player) {
  for (auto& [groupId, invitation] : GetInvitations(player))
    PushInvitation(player, groupId, invitation);
}

// Tells the inviter the outcome and lets the player enter if they accepted and nothing prevents
// it. `inviter` may be null, and then nobody is told. The caller has to remove the stored
// invitation.
Refusal AnswerInvitation(Player& invited, Player* inviter, const std::string& groupId,
                         std::int32_t result) {
  auto group = Group::Find(invited.GetWorld(), groupId);
  const bool isMember = group && group->FindMember(invited.GetUserId());
  // Rejecting never fails, even if the group is gone, and neither does accepting as a member. The
  // group must be checked before the later conditions use it.
  const Refusal refusal = result != Constant::AcceptApplication || isMember ? Refusal()
                          : !group                                          ? GroupIsGone
                          : group->IsClan() && Group::FindOf(invited, GroupType::Clan)
                              ? AlreadyInClan
                          : group->IsFull() ? GroupIsFull
                                            : Refusal();
  const bool isAccepted = result == Constant::AcceptApplication && !refusal;
  if (inviter) {
    MemberBeInvitedToGroupTips answered;
    answered.set_groupid(groupId);
    // If the player accepts but the group is full, for example, the inviter sees a rejection while
    // the player gets the refusal.
    answered.set_handleresult(isAccepted ? Constant::AcceptApplication
                                         : Constant::RejectApplication);
    *answered.mutable_inviteuser() = GetUserInfo(invited);
    Notify(*inviter, Events::GroupNotification, Constant::GroupInviteRespNotification, answered);
  }
  if (isAccepted && !isMember) Enter(*group, invited);
  return refusal;
}

namespace {

// Accepts or rejects a request to join. The applicant is not notified if they have joined another
// clan since.
GroupRequest DecideRequest(Group& group, Player& applicant, const Player& doorkeeper,
                           bool isAccepted, bool isTaken) {
  GroupApplicationRespTips answered;
  GroupRequest& request = *answered.mutable_grouprequest();
  // The request must exist. It is copied first, because the rejection below erases it and the copy
  // is still needed for the approvers.
  request = group.MakeRequest(*group.FindRequest(applicant.GetUserId()));
  request.set_handleresult(isAccepted ? Constant::AcceptApplication : Constant::RejectApplication);
  request.set_handleuserid(doorkeeper.GetUserId());
  request.set_handletime(static_cast<std::uint32_t>(Timers::Now()));
  if (!isTaken) {
    Notify(applicant, Events::GroupNotification,
           isAccepted ? Constant::GroupApplicationAcceptedNotification
                      : Constant::GroupApplicationRejectedNotification,
           answered);
  }
  if (isAccepted) {
    Enter(group, applicant);
  } else {
    std::erase_if(group.requests, [&](const Group::Request& one) {
      return one.userinfo().userid() == applicant.GetUserId();
    });
    group.Save();
  }
  return request;
}

// A single answer is announced with its actual result, several with what the member wanted. If one
// applicant was to be accepted but has a clan already, the approvers therefore see a rejection.
void NotifyApprovers(Group& group, const GroupAllApplicationRespTips& all, bool isWanted) {
  if (all.grouprequests().empty()) return;
  GroupApplicationRespTips one;
  *one.mutable_grouprequest() = all.grouprequests(0);
  one.set_receiveras(1);
  const bool isAccepted = all.grouprequests(0).handleresult() == Constant::AcceptApplication;
  for (Player* doorkeeper : group.GetApprovers()) {
    if (all.grouprequests_size() == 1) {
      Notify(*doorkeeper, Events::GroupNotification,
             isAccepted ? Constant::GroupApplicationAcceptedNotification
                        : Constant::GroupApplicationRejectedNotification,
             one);
    } else {
      Notify(*doorkeeper, Events::GroupNotification,
             isWanted ? Constant::GroupAllApplicationAcceptedNotification
                      : Constant::GroupAllApplicationRejectedNotification,
             all);
    }
  }
}

}  // namespace

// Answers each request in turn and continues after a problem. If there are several problems, the
// last one is returned.
Refusal AnswerRequests(Group& group, const Player& doorkeeper,
                       const std::vector<std::string>& userIds, std::int32_t result) {
  const bool isWanted = result == Constant::AcceptApplication;
  GroupAllApplicationRespTips answered;
  answered.set_receiveras(1);
  Refusal refusal{};
  for (const std::string& userId : userIds) {
    Player* applicant =
        group.FindRequest(userId) ? doorkeeper.GetWorld().players.Find(userId) : nullptr;
    if (!applicant) {
      // Another member has already answered the request. Refuses only if that answer was different.
      if (isWanted != (group.FindMember(userId) != nullptr)) refusal = NotPossible;
      continue;
    }
    // Checked for each applicant, because every acceptance takes a place. Applicants who do not
    // fit keep their requests.
    if (isWanted && group.IsFull()) {
      refusal = GroupIsFull;
      continue;
    }
    const bool isTaken = Group::FindOf(*applicant, GroupType::Clan).has_value();
    // The applicant cannot be in two clans, so the request is rejected although the member wanted
    // to accept it.
    if (isWanted && isTaken) refusal = HasClan;
    *answered.add_grouprequests() =
        DecideRequest(group, *applicant, doorkeeper, isWanted && !isTaken, isTaken);
  }
  NotifyApprovers(group, answered, isWanted);
  return refusal;
}

void WithdrawRequests(Player& player) {
  if (ReadState<NumbersById>(player, "clanRequests").empty()) return;
  World& world = player.GetWorld();
  // Takes the whole record out before the loop, so it is empty afterwards and the answers cannot
  // change the map while it is being read.
  for (const auto& [clanId, since] :
       std::exchange(GetState<NumbersById>(player, "clanRequests"), {})) {
    auto clan = Group::Find(world, clanId);
    // The request may have been answered already, since answers do not clear the record here.
    if (!clan || !clan->FindRequest(player.GetUserId())) continue;
    AnswerRequests(*clan, *world.players.Find(clan->info.owneruserid()), {player.GetUserId()},
                   Constant::RejectApplication);
  }
}

}  // namespace racer::server
