#pragma once

#include <boost/json/object.hpp>
#include <functional>
#include <map>
#include <set>
#include <string>

#include "proto/launch.pb.h"
#include "proto/ws.pb.h"

namespace racer::server {

class GameSession;
struct World;

// What a feature of the server does with a request. Stands in a .cpp of its feature:
//   const Route buy("shop.buy", [](GameSession& session, const ShopBuyReq& request) { … });
class Route {
 public:
  template <class Request>
  Route(const char* event, void (*handler)(GameSession&, const Request&)) {
    Add(event, [handler](GameSession& session, std::string_view data) {
      Request request;
      if (!request.ParseFromArray(data.data(), static_cast<int>(data.size()))) return false;
      handler(session, request);
      return true;
    });
  }
  // For requests without a message.
  Route(const char* event, void (*handler)(GameSession&)) {
    Add(event, [handler](GameSession& session, std::string_view) {
      handler(session);
      return true;
    });
  }

  using Action = std::function<bool(GameSession&, std::string_view data)>;
  static const Action* Find(const std::string& event);

 private:
  static void Add(const char* event, Action action);
};

// Runs for each player who connects, after the clock and before the tables are announced: features
// push their state here.
class LoginStep {
 public:
  LoginStep(int order, void (*action)(GameSession&));
  static void RunAll(GameSession& session);
};

// One player on the main socket.
class GameSession {
 public:
  GameSession(World& world, boost::json::object& account, std::function<void(std::string)> send);
  ~GameSession();
  GameSession(const GameSession&) = delete;
  GameSession& operator=(const GameSession&) = delete;

  // The feature's part of what is kept of the player; made on first use. Call Save when it changed.
  boost::json::object& GetState(std::string_view feature);
  void Save();
  std::string GetUserId() const;
  std::string GetToken() const;
  World& GetWorld() const { return world; }

  void Push(const std::string& event, const google::protobuf::Message& message, int errCode = 0,
            const std::string& errMsg = {});
  void PushBytes(const std::string& event, std::string data = {});
  void PushJson(const std::string& event, std::string_view messageType,
                const boost::json::value& data);
  void PushNumbered(server_api_params::TopicType topic, const std::string& event, std::string data);

  // The server's side of the socket.
  void Begin();
  void Receive(std::string_view frame);
  void Announce();  // the tables
  void AnnounceAssets();
  void ConfirmTables(const server_api_params::LaunchConfigConfirmReq& request);
  // The player may enter. Once; also when tables stay unconfirmed for too long.
  void FinishLaunch();
  void SendKick();

 private:
  void Send(const server_api_params::Resp& response);
  void SendRecord(const server_api_params::GeneralMsgData& record);
  void SendTopics(const google::protobuf::RepeatedField<int>* wanted);
  void SendPulled(const server_api_params::PullMsgBySeqListReq& request);
  void Handle(const server_api_params::SendMsgReq& request);

  World& world;
  boost::json::object& account;
  std::function<void(std::string)> send;
  std::set<std::string> unconfirmed;
  bool isLaunched = false;
};

}  // namespace racer::server
