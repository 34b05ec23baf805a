#pragma once

#include "core/events/event_bus.h"
#include "core/kits/time_kit.h"
#include "core/services/player_services.h"
#include "net/account/login_helper.h"
#include "net/db/db.h"
#include "net/push/push_msg_controller.h"
#include "net/ws/ws_client.h"
#include "support/finished_guides.h"

namespace racer::test {

// Signs in a player with a database and all services, but no server. EngineTest signs out.
inline void SignIn(const std::string& userId = "7") {
  engine::SceneObject& bus = engine::SceneObject::Create("bus");
  bus.AddComponent<core::EventBusObj>().MyEventBus = &bus.AddComponent<core::EngineEventBus>();
  core::TimeKit::SetupServerTimeGetter(&core::TimeKit::GetCurrentUnixTimeStamp);
  net::LoginUserInfo user;
  user.userId = std::stoll(userId);
  user.token = "token";
  net::LoginHelper::SaveUserInfo(user);
  net::DB::New(userId);
  net::PushMsgController::Instance().OnInit();
  core::PlayerServices::Startup();
  FinishGuides();
}

// Connects the player to the server at that address.
inline void Connect(const std::string& socketUrl) {
  net::WsClient::Instance().Launch("token", socketUrl, "1", "");
}

}  // namespace racer::test
