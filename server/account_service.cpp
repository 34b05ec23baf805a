/*
 * Answers the HTTP requests that register, sign in, link and delete accounts. AnswerAccountRequest
 * chooses by path, finds or creates the player through world.players, and lets Describe build the
 * data of the answer. New players pass through Admit, so both ways of registering share one limit.
 * Most outcomes, including refusals, travel as a code within the JSON.
 */
#include <algorithm>
#include <array>
#include <boost/json.hpp>

#include "engine/net/url.h"
#include "net/account/account_records.h"
#include "server/player_data.h"
#include "server/world.h"

namespace racer::server {

namespace json = boost::json;
using engine::GetQueryValue;
using net::AuthType;

namespace {

constexpr std::size_t LongestDeviceId = 256, LongestIdentity = 4096;
constexpr int NoAccount = 303, BadRequest = 400, UnknownToken = 401;

// The HTTP status is 200 even for a refusal such as BadRequest, so a client has to read "code".
HttpAnswer Reply(int code, std::string_view message, json::value data = nullptr) {
  return {200, json::serialize(
                   json::object{{"code", code}, {"msg", message}, {"data", std::move(data)}})};
}

json::object Describe(Player& player, int authType) {
  json::array types{AuthType::Guest};
  // The player must have an account, because the result is dereferenced at once.
  const Account& account = *player.GetWorld().players.FindAccount(player.GetUserId());
  // Guest comes first for everybody, followed by the linked platforms. Their keys are numbers as
  // text, the way ReadIdentity writes them.
  for (const auto& [platform, identity] : account.identities) types.push_back(std::stoi(platform));
  const auto& user = GetPush(player, Events::UserSync).userinfo();
  return {{"userId", std::stoll(player.GetUserId())},
          {"name", user.nickname()},
          {"profile", user.faceurl()},
          {"token", player.GetToken()},
          {"authType", authType},
          {"login_auth_types", types}};
}

// An identity on another platform, as read from a request. `id` is empty if the request contains no
// valid identity.
struct Identity {
  int authType = 0;
  std::string platform, id;
};
Identity ReadIdentity(std::string_view body) {
  json::error_code error;
  const json::value value = json::parse(body, error);
  if (error || !value.is_object()) return {};
  const json::object& object = value.get_object();
  Identity identity;
  constexpr std::array Platforms = {AuthType::Facebook, AuthType::Google, AuthType::AppleId,
                                    AuthType::AppleGameCenter, AuthType::Email};
  const json::value* type = object.if_contains("authType");
  // Guest is not among the platforms, so a body with that type yields no identity.
  if (type && type->is_int64() && std::ranges::count(Platforms, type->get_int64()) > 0) {
    identity.authType = static_cast<int>(type->get_int64());
    identity.platform = std::to_string(identity.authType);
  }
  const json::value* id = object.if_contains("id");
  // The id counts only after a valid platform, so callers need to check nothing but `id`. A length
  // of 4,096 bytes is still accepted.
  if (!identity.platform.empty() && id && id->is_string() &&
      id->get_string().size() <= LongestIdentity)
    identity.id = id->get_string();
  return identity;
}

// Whether the text is a valid device id. It must be valid UTF-8, because anything else would make
// the JSON file with all accounts unreadable.
bool IsDeviceId(std::string_view text) {
  json::error_code error;
  // Writes the text as JSON and reads it back, since the parser rejects invalid UTF-8.
  json::parse(json::serialize(json::string(text)), error);
  return !error && !text.empty() && text.size() <= LongestDeviceId;
}

// Creates a player. Returns null if too many have been created recently, so that a program that
// registers players endlessly cannot fill the disk.
Player* Admit(World& world, std::string_view deviceId) {
  if (!world.newPlayerLimit.IsFree()) return nullptr;
  // Only a creation uses up the limit. Players who are found by device or identity never get here.
  world.newPlayerLimit.Use(std::chrono::milliseconds(50));
  return &world.players.Create(deviceId);
}

HttpAnswer RegisterGuest(World& world, std::string_view deviceId) {
  if (!IsDeviceId(deviceId)) return Reply(BadRequest, "not a device id");
  // Registering the same device again returns the existing player instead of a second one.
  Player* player = world.players.FindByDevice(deviceId);
  if (!player) player = Admit(world, deviceId);
  return player ? Reply(200, "", Describe(*player, AuthType::Guest))
                : HttpAnswer{HttpAnswer::TooManyRequests};
}

HttpAnswer Bind(World& world, const Identity& identity, std::string_view token) {
  Player* player = world.players.FindByToken(token);
  if (!player) return Reply(UnknownToken, "unknown token");
  Player* owner = world.players.FindByIdentity(identity.platform, identity.id);
  // There are three cases: a free identity is added to the player, the player's own stays as it
  // is, and another player's is not moved.
  const bool isOthers = owner && owner != player;
  if (!owner) world.players.AddIdentity(*player, identity.platform, identity.id);
  // Must follow AddIdentity, so that the list of sign-in types includes the new platform. If the
  // identity is another player's, the data describes that player and thirdStatus is 1.
  json::object data = Describe(isOthers ? *owner : *player, identity.authType);
  data["thirdStatus"] = isOthers ? 1 : 0;
  return Reply(200, "", std::move(data));
}

}  // namespace

HttpAnswer AnswerAccountRequest(World& world, std::string_view target, std::string_view body) {
  // Without a question mark, find returns npos and the path is the whole target.
  const std::string_view path = target.substr(0, target.find('?'));
  if (path == "/passport/guest/register") return RegisterGuest(world, body);
  if (path == "/passport/account/delete") {
    world.players.Delete(GetQueryValue(target, "token"));
    return Reply(200, "");
  }
  if (!path.starts_with("/passport/third/")) return {404, ""};
  // The identity is checked before the rest of the path, so an unknown path below /passport/third/
  // gives BadRequest if the body has no identity, and 404 otherwise.
  const Identity identity = ReadIdentity(body);
  if (identity.id.empty()) return Reply(BadRequest, "no identity");
  if (path == "/passport/third/bind") return Bind(world, identity, GetQueryValue(target, "token"));
  Player* player = world.players.FindByIdentity(identity.platform, identity.id);
  if (path == "/passport/third/login") {
    return player ? Reply(200, "", Describe(*player, identity.authType))
                  : Reply(NoAccount, "no account");
  }
  if (path != "/passport/third/register") return {404, ""};
  if (!player) {
    // This player has no device id, and is found by the identity that is added next.
    player = Admit(world, "");
    if (!player) return {HttpAnswer::TooManyRequests};
    world.players.AddIdentity(*player, identity.platform, identity.id);
  }
  // An identity that is already known is not an error: registering it again works like a login.
  return Reply(200, "", Describe(*player, identity.authType));
}

}  // namespace racer::server
