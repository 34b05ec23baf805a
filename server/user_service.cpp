#include <boost/json.hpp>

#include "proto/sync.pb.h"
#include "server/game_session.h"
#include "server/player_data.h"

// The player's name and picture, and reports that ask for no answer.
namespace racer::server {

namespace json = boost::json;
using namespace server_api_params;

namespace {

constexpr const char* UserSync = "game.user.info.sync";

// The client waits for its own event with the whole record.
void ChangeUser(GameSession& session, const char* event, std::string_view member,
                const std::string& text) {
  json::object& kept = session.GetState("pushes");
  json::value data = ReadPush(session, UserSync);
  json::object& user = data.at("userInfo").as_object();
  user[member] = text;
  kept[UserSync] = data;
  session.Save();
  session.PushJson(event, "UserInfo", user);
}

const Route updateName(
    "user.update.name", +[](GameSession& session, const NicknameChangeReq& request) {
      ChangeUser(session, "user.update.name", "nickname", request.nickname());
    });
const Route updateProfile(
    "user.update.profile", +[](GameSession& session, const UserReq& request) {
      ChangeUser(session, "user.update.profile", "faceURL", request.faceurl());
    });

const Route reports[] = {{"report.page.open", +[](GameSession&) {}},
                         {"report.click.privacy.policy", +[](GameSession&) {}},
                         {"report.check.privacy.policy", +[](GameSession&) {}},
                         {"report.check.privacy.policy.service", +[](GameSession&) {}},
                         {"report.network.status", +[](GameSession&) {}},
                         {"report.download.build", +[](GameSession&) {}},
                         {"report.download.asset", +[](GameSession&) {}}};

}  // namespace
}  // namespace racer::server
