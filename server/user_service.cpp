/*
 * Changes one member of the stored user record and pushes the whole record back under the event of
 * the request. Report events get handlers that do nothing.
 */
#include <boost/json.hpp>

#include "proto/sync.pb.h"
#include "server/player_data.h"
#include "server/route.h"

// The player's name and picture, and reports that ask for no answer.
namespace racer::server {

namespace json = boost::json;
using namespace server_api_params;

namespace {

constexpr const char* UserSync = "game.user.info.sync";

// The client waits for its own event with the whole record.
void ChangeUser(Player& player, const char* event, std::string_view member,
                const std::string& text) {
  json::object& kept = player.GetState("pushes");
  json::value data = ReadPush(player, UserSync);
  // The record must already have a `userInfo`, because at() throws without it.
  json::object& user = data.at("userInfo").as_object();
  user[member] = text;
  // `data` is a separate value, so without this line the change would reach the client but not the
  // player's state. It is copied, not moved, because `user` refers into it and is pushed next.
  kept[UserSync] = data;
  player.PushJson(event, "UserInfo", user);
}

const Route updateName(
    "user.update.name", +[](Player& player, const NicknameChangeReq& request) {
      ChangeUser(player, "user.update.name", "nickname", request.nickname());
    });
const Route updateProfile(
    "user.update.profile", +[](Player& player, const UserReq& request) {
      ChangeUser(player, "user.update.profile", "faceURL", request.faceurl());
    });

// Registered so that these events have a handler, although nothing is done with them.
const Route reports[] = {{"report.page.open", +[](Player&) {}},
                         {"report.click.privacy.policy", +[](Player&) {}},
                         {"report.check.privacy.policy", +[](Player&) {}},
                         {"report.check.privacy.policy.service", +[](Player&) {}},
                         {"report.network.status", +[](Player&) {}},
                         {"report.download.build", +[](Player&) {}},
                         {"report.download.asset", +[](Player&) {}}};

}  // namespace
}  // namespace racer::server
