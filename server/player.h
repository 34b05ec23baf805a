#pragma once

#include <boost/json/object.hpp>
#include <cstdint>
#include <string>
#include <string_view>

#include "net/push/resp_code.h"
#include "net/push/ws_client_events.h"
#include "proto/ws.pb.h"

namespace racer::server {

using Events = net::WsClientEvents;

class GameSession;
struct World;

// Why something that was asked for is not done; 0 when nothing is in the way.
enum Refusal {
  NotPossible = net::RespCode::Error_400,
  TooExpensive = 402,
  NotAllowed = 403,
  CannotBeVisited = 547,
  NoLongerFriend = net::RespCode::Friend_601,
  HasAllFriends = net::RespCode::Friend_1013,
  OtherHasAllFriends = net::RespCode::Friend_1014,
  HasClan = net::RespCode::Group_1019
};

// Somebody who plays here: connected or not, a person or scripted. Features may keep a reference,
// since a player never goes away while the server runs.
class Player {
 public:
  Player(World& world, std::string userId);
  Player(const Player&) = delete;
  Player& operator=(const Player&) = delete;

  const std::string& GetUserId() const { return userId; }
  std::string GetToken() const;
  World& GetWorld() const { return world; }
  bool IsConnected() const { return session != nullptr; }
  bool IsScripted() const;

  // The feature's part of what is kept of the player; made on first use. Change it as you like, and
  // ask again in the next request.
  boost::json::object& GetState(std::string_view feature);

  // To the player's game; without effect while none is connected.
  template <class Request, class Pushed, class Sent, class... Refusal>
  void Push(const SocketEvent<Request, Pushed>& event, const Sent& message,
            const Refusal&... refusal) {
    static_assert(Carries<Pushed, Sent>, "the event is pushed with another message");
    this->Push(std::string(event.name), static_cast<const google::protobuf::Message&>(message),
               refusal...);
  }
  void Push(const std::string& event, const google::protobuf::Message& message, int errCode = 0,
            const std::string& errMsg = {});
  void PushBytes(const std::string& event, std::string data = {});
  void PushJson(const std::string& event, std::string_view messageType,
                const boost::json::value& data);
  // What was asked for with that event is not done.
  void Refuse(const std::string& event, Refusal why);
  // Arrives also when the player comes later, once and in order.
  void PushNumbered(server_api_params::TopicType topic, const std::string& event, std::string data);
  void PushNumbered(server_api_params::TopicType topic, const std::string& event,
                    const google::protobuf::Message& message);

  // The connection, which sets it; null without one.
  GameSession* session = nullptr;

 private:
  World& world;
  const std::string userId;
};

}  // namespace racer::server
