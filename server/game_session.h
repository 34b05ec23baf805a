#pragma once

#include <functional>
#include <set>
#include <string>
#include <vector>

#include "proto/launch.pb.h"
#include "proto/ws.pb.h"

namespace racer::server {

class Player;
struct World;

// Why something is pushed to a player.
struct PushReason {
  // Arrival: after a login. Return: after a reconnect.
  enum Kind { Update, Answer, Arrival, Return } kind = Update;
  const server_api_params::SendMsgReq* request = nullptr;  // set for an Answer
};

// A player's connection on the main socket.
class GameSession {
 public:
  // Kicks out the player's session on any other connection. `end` must close the connection after
  // all frames that were sent before have been written.
  GameSession(
      Player& player, std::function<void(std::string)> send, std::function<void()> end = [] {});
  ~GameSession();
  GameSession(const GameSession&) = delete;
  GameSession& operator=(const GameSession&) = delete;

  Player& GetPlayer() const { return player; }
  void Begin(bool isReturn = false);
  // Sends everything again, as after a login.
  void SendEverything();
  void Receive(std::string_view frame);
  void Announce();  // announces the configuration tables
  void AnnounceAssets();
  void ConfirmTables(const server_api_params::LaunchConfigConfirmReq& request);
  // Lets the player in. Called when the game has confirmed all tables, or after a timeout. Only the
  // first call has an effect.
  void FinishLaunch();
  void SkipLaunchEnd() { isLaunched = true; }  // for tests: FinishLaunch sends nothing
  // Logs the player out. Requests that still arrive on this connection are ignored.
  void KickOut();
  void SendPush(const server_api_params::GeneralMsgData& push);
  // Sends the push immediately and unchanged.
  void Write(const server_api_params::GeneralMsgData& push);
  // For tests: sends nothing more on this connection and, if ignoresRequestsToo, ignores what the
  // game sends.
  void StopResponding(bool ignoresRequestsToo) {
    sendsNothing = true;
    ignoresRequests = ignoresRequestsToo;
  }
  // For tests: true holds back all pushes, false sends them.
  void Hold(bool value);

 private:
  void PushFor(const PushReason& reason, const std::function<void()>& action);
  void Send(const server_api_params::Resp& response);
  void SendTopics(const google::protobuf::RepeatedField<int>* wanted);
  void SendPulled(const server_api_params::PullMsgBySeqListReq& request);
  struct WantedPushes {
    std::set<std::uint32_t> numbers;  // requested numbers that are still stored
    std::uint32_t last = 0;           // the highest requested number
  };
  void SendPushes(int topic, const WantedPushes& wanted);
  void Handle(const server_api_params::SendMsgReq& request);
  bool Do(const server_api_params::SendMsgReq& request);

  Player& player;
  World& world;
  const std::function<void(std::string)> send;
  const std::function<void()> end;
  std::set<std::string> unconfirmed;
  bool isLaunched = false, sendsNothing = false, ignoresRequests = false, isHeld = false;
  bool hasPushed = false;  // whether anything was pushed since the last request
  bool isPushing = false;
  std::vector<server_api_params::GeneralMsgData> collected;  // for World::varyPushes
  std::vector<server_api_params::GeneralMsgData> held;
};

}  // namespace racer::server
