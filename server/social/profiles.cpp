#include <unicode/unistr.h>

#include <boost/json.hpp>

#include "core/kits/string_kit.h"
#include "net/words/name_check.h"
#include "server/items.h"
#include "server/player_data.h"
#include "server/route.h"
#include "server/scripted_players.h"
#include "server/social/friends.h"
#include "server/social/groups.h"
#include "server/social/online.h"
#include "server/world.h"

// The profiles of players: names, avatars, and how others find them.
namespace racer::server {

namespace json = boost::json;
using namespace server_api_params;

namespace {

// The names of all persons by user id, so that a search does not have to load every player.
json::object& GetNames(World& world) { return world.store.Get("world", "names"); }

icu::UnicodeString Fold(std::string_view text) {
  return icu::UnicodeString::fromUTF8({text.data(), static_cast<int>(text.size())}).foldCase();
}

// Finds players by their complete id or a part of their name. Players who have not chosen a name
// are shown as "Player_" and their id.
std::vector<Player*> FindPlayers(World& world, const std::string& text, std::size_t count) {
  constexpr std::string_view Unnamed = "player_";
  const icu::UnicodeString wanted = Fold(text);
  const std::size_t prefix = wanted.startsWith(Fold(Unnamed)) ? Unnamed.size() : 0;
  std::vector<Player*> found;
  if (Player* named = world.players.Find(text.substr(prefix))) found.push_back(named);
  const auto tryName = [&](std::string_view userId, std::string_view name) {
    if (found.size() >= count || Fold(name).indexOf(wanted) < 0) return;
    Player* player = world.players.Find(userId);
    if (player && (found.empty() || found[0] != player)) found.push_back(player);
  };
  for (const auto& [userId, name] : GetNames(world)) tryName(userId, name.as_string());
  for (const ScriptedPlayer& player : GetScriptedPlayers()) {
    if (found.size() >= count) break;
    tryName(player.userId, player.name);
  }
  return found;
}

void PushPlayers(Player& player, const SocketEvent<GetUsersReq, GetUsersResp>& event,
                 const std::vector<Player*>& players) {
  GetUsersResp answer;
  for (Player* other : players) *answer.add_userlist()->mutable_user() = GetUserInfo(*other);
  answer.set_totalnums(static_cast<int>(players.size()));
  player.Push(event, answer);
}

std::size_t GetCount(const GetUsersReq& request) {
  constexpr int Most = 50;
  return std::clamp(request.pagination().shownumber(), 1, Most);
}

// With a pagination, this is a search. Otherwise, it asks for the player with this id.
const Route find(
    Events::UserInfo, +[](Player& player, const GetUsersReq& request) {
      World& world = player.GetWorld();
      if (request.has_pagination()) {
        return PushPlayers(player, Events::UserInfo,
                           FindPlayers(world, request.content(), GetCount(request)));
      }
      if (Player* other = world.players.Find(request.content())) {
        PushPlayers(player, Events::UserInfo, {other});
      }
    });
const Route recommend(
    Events::UserRecommend, +[](Player& player, const GetUsersReq& request) {
      PushPlayers(player, Events::UserRecommend, RecommendPlayers(player, GetCount(request)));
    });
const Route query(
    Events::UserInfoQuery, +[](Player& player, const UserInfoQueryReq& request) {
      Player* other = player.GetWorld().players.Find(request.userid());
      if (!other) return player.Refuse(Events::UserInfoQuery, NotPossible);
      UserInfoQueryResp answer;
      *answer.mutable_userinfo() = GetUserInfo(*other);
      FillClan(*other, *answer.mutable_userinfo());
      player.Push(Events::UserInfoQuery, answer);
    });

void UpdateOthers(Player& player) {
  UpdateFriends(player);
  UpdateGroups(player);
}
const BalanceStep trophies(ResType::Trophy, &UpdateOthers);

// Answers with the same event and the complete user data, because the game waits for that.
const Route updateName(
    Events::UserRename, +[](Player& player, const NicknameChangeReq& request) {
      constexpr int Shortest = 4, Longest = 16;
      const std::string& name = request.nickname();
      const int length = core::StringKit::StrLength(name);
      if (length < Shortest || length > Longest || !net::NameCheck::IsPresentable(name)) {
        return player.Refuse(Events::UserRename, NotPossible);
      }
      GetNames(player.GetWorld())[player.GetUserId()] = name;
      UserInfo& user = *GetPush(player, Events::UserSync).mutable_userinfo();
      user.set_nickname(name);
      player.Push(Events::UserRename, user);
      UpdateOthers(player);
    });
const Route updateProfile(
    Events::UserProfile, +[](Player& player, const UserReq& request) {
      const auto& owned = GetPush(player, Events::UserAvatarSync).avatarlist();
      if (std::ranges::count(owned, request.faceurl()) == 0) {
        return player.Refuse(Events::UserProfile, NotPossible);
      }
      UserInfo& user = *GetPush(player, Events::UserSync).mutable_userinfo();
      user.set_faceurl(request.faceurl());
      player.Push(Events::UserProfile, user);
      UpdateOthers(player);
    });

}  // namespace
}  // namespace racer::server
