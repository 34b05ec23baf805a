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

// Why a player is told something.
struct Occasion {
  enum Kind { News, Answer, Arrival, Return } kind = News;  // a return: his game went on meanwhile
  const server_api_params::SendMsgReq* request = nullptr;   // that is answered
};

// A player's game on the main socket.
class GameSession {
 public:
  // Whoever plays elsewhere with the same account is told and out. The end closes the connection
  // once all that was sent has left.
  GameSession(
      Player& player, std::function<void(std::string)> send, std::function<void()> end = [] {});
  ~GameSession();
  GameSession(const GameSession&) = delete;
  GameSession& operator=(const GameSession&) = delete;

  Player& GetPlayer() const { return player; }
  void Begin(bool isReturn = false);
  // The game hears all once more, as one that has just come.
  void BeginAnew();
  void Receive(std::string_view frame);
  void Announce();  // the tables
  void AnnounceAssets();
  void ConfirmTables(const server_api_params::LaunchConfigConfirmReq& request);
  // The player may enter. Once; also when tables stay unconfirmed for too long.
  void FinishLaunch();
  void LeaveOutEnd() { isLaunched = true; }  // that push stays away
  // The player is told to go, and nothing that he still asks for here is done.
  void KickOut();
  void SendRecord(const server_api_params::GeneralMsgData& record);
  // At once and in these words.
  void Write(const server_api_params::GeneralMsgData& record);
  // For tests: the game hears nothing more of this connection, nor is it heard when that is deaf.
  void Interrupt(bool isDeafToo) {
    isMute = true;
    isDeaf = isDeafToo;
  }
  // For tests: pushes wait until the game may hear them.
  void Hold(bool value);

 private:
  void Tell(const Occasion& occasion, const std::function<void()>& action);
  void Send(const server_api_params::Resp& response);
  void SendTopics(const google::protobuf::RepeatedField<int>* wanted);
  void SendPulled(const server_api_params::PullMsgBySeqListReq& request);
  struct WantedRecords {
    std::set<std::uint32_t> numbers;  // that may still be there
    std::uint32_t last = 0;           // of all that were asked for
  };
  void SendRecords(int topic, const WantedRecords& wanted);
  void Handle(const server_api_params::SendMsgReq& request);
  bool Do(const server_api_params::SendMsgReq& request);

  Player& player;
  World& world;
  const std::function<void(std::string)> send;
  const std::function<void()> end;
  std::set<std::string> unconfirmed;
  bool isLaunched = false, isMute = false, isDeaf = false, isHeld = false;
  bool hasTold = false;  // since the last request
  bool isTelling = false;
  std::vector<server_api_params::GeneralMsgData> told;  // in one go
  std::vector<server_api_params::GeneralMsgData> held;
};

}  // namespace racer::server
