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

// Why something that was asked for is not done; 0 when nothing is in the way.
enum Refusal {
  NotPossible = net::RespCode::Error_400,
  TooExpensive = 402,
  NotAllowed = net::RespCode::Error_403,
  CannotBeVisited = 547,
  NoLongerFriend = net::RespCode::Friend_601,
  HasAllFriends = net::RespCode::Friend_1013,
  OtherHasAllFriends = net::RespCode::Friend_1014,
  HasClan = net::RespCode::Group_1019,
  // What the player himself wants of groups and letters.
  GroupIsGone = net::RespCode::GroupIsGone,
  GroupIsFull = net::RespCode::GroupIsFull,
  NotInGroup = net::RespCode::NotInGroup,
  InClanAlready = net::RespCode::InClanAlready,
  InTeamAlready = net::RespCode::InTeamAlready,
  BadGroupCard = net::RespCode::BadGroupCard,
  LeaderStays = net::RespCode::LeaderStays,
  WasThrownOut = net::RespCode::WasThrownOut,
  MailIsOver = net::RespCode::MailIsOver
};

// A part of what is kept of a player, while it is in use as its type.
class StateInUse {
 public:
  virtual ~StateInUse() = default;
  virtual void Keep() = 0;  // what has changed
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

  // The feature's part of what is kept of the player, as it stands in the file; made on first use.
  // Features read and change it by its type: player_state.h.
  boost::json::object& GetKept(std::string_view feature);
  const boost::json::object& ReadKept(std::string_view feature) const;  // for who only looks
  using Open = std::function<std::unique_ptr<StateInUse>()>;
  StateInUse& Use(std::string_view name, const Open& open, bool mayChange = true);
  // Before the server saves.
  void KeepStates();
  // Those that nobody has asked for since the last time.
  void ForgetRestingStates();
  void ForgetStates();

  // To the player's game; without effect while none is connected.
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
  // What was asked for with that event is not done.
  void Refuse(EventName event, Refusal why);
  // Arrives also when the player comes later, once and in order.
  template <class Request, class Pushed, class Sent>
  void PushNumbered(server_api_params::TopicType topic, const SocketEvent<Request, Pushed>& event,
                    const Sent& message) {
    static_assert(Carries<Pushed, Sent>, "the event is pushed with another message");
    PushNumberedBytes(topic, event, message.SerializeAsString());
  }
  void PushNumberedBytes(server_api_params::TopicType topic, EventName event, std::string data,
                         const std::string& sender = {});

  // What others tell him again and again: social/notify.h.
  struct News {
    std::int64_t restsUntil = 0;
    std::function<void()> waiting;
  };
  std::map<std::string, News> news;
  // His tasks stay as they are until then; 0 once he does or hears something.
  std::int64_t tasksRestUntil = 0;
  // The connection, which sets it; null without one.
  GameSession* session = nullptr;

 private:
  struct Part {
    std::unique_ptr<StateInUse> state;
    bool isTouched = false, isUsed = false;
  };

  World& world;
  const std::string userId;
  std::map<std::string, Part, std::less<>> inUse;
  std::vector<Part*> touched;  // since they were kept
};

}  // namespace racer::server
