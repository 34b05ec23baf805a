#pragma once

#include <google/protobuf/message.h>

#include <memory>
#include <string>
#include <string_view>

#include "proto/ws.pb.h"

namespace racer::test {

// Connects to the real server without a game. Can send invalid frames, and reads only when the test
// calls Read, Await or Enter. Throws if the server does not respond in time or has closed the
// connection.
class RawClient {
 public:
  // Connects with the token of a signed-in player.
  RawClient(const std::string& serverUrl, const std::string& token);
  ~RawClient();

  // Posts to the account service. Returns the decoded reply.
  static std::string Post(const std::string& serverUrl, const std::string& path,
                          const std::string& body);
  // Returns the guest's token; empty if the server refuses the guest.
  static std::string SignIn(const std::string& serverUrl, const std::string& device);

  void SendFrame(const std::string& frame);
  void Send(const std::string& event, const google::protobuf::Message& message);
  server_api_params::Resp Read();
  // Whether the server has kept the connection open. Reads no frames.
  bool IsOpen() const;
  // Returns the next push of that event. Skips all before it.
  template <class Message>
  Message Await(const std::string& event) {
    Message message;
    message.ParseFromString(AwaitPush(event).data());
    return message;
  }
  // Exchanges the messages of a launch, until the player may enter the home.
  void Enter();

 private:
  server_api_params::GeneralMsgData AwaitPush(const std::string& event);

  struct Connection;
  std::unique_ptr<Connection> connection;
};

}  // namespace racer::test
