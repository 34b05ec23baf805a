#pragma once

#include <boost/json/object.hpp>
#include <cstdint>
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "net/push/resp_code.h"
#include "net/push/ws_client_events.h"
#include "proto/ws.pb.h"
#include "server/event_name.h"

namespace racer::server {

using Events = net::WsClientEvents;

class GameSession;
struct World;

// Why a request is refused; 0 if it is not.
enum Refusal {
  NotPossible = net::RespCode::Error_400,
  TooExpensive = 402,
  NotAllowed = net::RespCode::Error_403,
  CannotBeVisited = 547,
  NoLongerFriend = net::RespCode::Friend_601,
  HasAllFriends = net::RespCode::Friend_1013,
  OtherHasAllFriends = net::RespCode::Friend_1014,
  HasClan = net::RespCode::Group_1019,
  // For requests about groups and mails.
  GroupIsGone = net::RespCode::GroupIsGone,
  GroupIsFull = net::RespCode::GroupIsFull,
  NotInGroup = net::RespCode::NotInGroup,
  AlreadyInClan = net::RespCode::AlreadyInClan,
  AlreadyInTeam = net::RespCode::AlreadyInTeam,
  InvalidGroupCard = net::RespCode::InvalidGroupCard,
  LeaderCannotLeave = net::RespCode::LeaderCannotLeave,
  KickedFromGroup = net::RespCode::KickedFromGroup,
  MailExpired = net::RespCode::MailExpired
};

// A part of a player's stored state, converted to its C++ type while it is in use.
class LoadedState {
 public:
  virtual ~LoadedState() = default;
  virtual void Keep() = 0;  // writes the changes back
};

// A person or a scripted player, whether connected or not. References to players stay valid while
// the server runs.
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

  // Returns a feature's part of the player's stored state as JSON, and adds it if it is missing.
  // Features use it through the typed functions in player_state.h.
  boost::json::object& GetStoredState(std::string_view feature);
  const boost::json::object& ReadStoredState(std::string_view feature) const;  // read-only access
  using Open = std::function<std::unique_ptr<LoadedState>()>;
  LoadedState& Use(std::string_view name, const Open& open, bool mayChange = true);
  // Writes all changes back. Called before the server saves.
  void KeepStates();
  // Unloads the states that were not used since the last call.
  void UnloadUnusedStates();
  void ForgetStates();

  // Sends a push to the player's game. Does nothing if the player is not connected.
  template <class Request, class Pushed, class Sent>
  void Push(const SocketEvent<Request, Pushed>& event, const Sent& message, int errCode = 0) {
    static_assert(Carries<Pushed, Sent>, "the event is pushed with another message");
    PushBytes(event, message.SerializeAsString(), errCode);
  }
  template <class Request>
  void Push(const SocketEvent<Request, Empty>& event) {
    PushBytes(event);
  }
  void PushBytes(EventName event, std::string data = {}, int errCode = 0);
  // Tells the game that its request with this event was refused.
  void Refuse(EventName event, Refusal why);
  // Sends a push that arrives exactly once and in order, even if the player connects later.
  template <class Request, class Pushed, class Sent>
  void PushNumbered(server_api_params::TopicType topic, const SocketEvent<Request, Pushed>& event,
                    const Sent& message) {
    static_assert(Carries<Pushed, Sent>, "the event is pushed with another message");
    PushNumberedBytes(topic, event, message.SerializeAsString());
  }
  void PushNumberedBytes(server_api_params::TopicType topic, EventName event, std::string data,
                         const std::string& sender = {});

  // Notifications that may be repeated often. social/notify.h limits their rate.
  struct RateLimited {
    std::int64_t restsUntil = 0;
    std::function<void()> waiting;
  };
  std::map<std::string, RateLimited> rateLimited;
  // The progress of tasks is not checked before this time. Reset to 0 when the player does
  // something or receives a push.
  std::int64_t tasksRestUntil = 0;
  // The current connection, or null. Set by GameSession.
  GameSession* session = nullptr;

 private:
  struct Part {
    std::unique_ptr<LoadedState> state;
    bool isTouched = false, isUsed = false;
  };

  World& world;
  const std::string userId;
  std::map<std::string, Part, std::less<>> inUse;
  std::vector<Part*> touched;  // since the last KeepStates
};

}  // namespace racer::server
