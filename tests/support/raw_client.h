#pragma once

#include <google/protobuf/message.h>

#include <memory>
#include <string>
#include <string_view>

#include "proto/ws.pb.h"

namespace racer::test {

// A client of the real server that is not the game: it sends what it likes, and reads only when it
// is told to. Throws when the server keeps it waiting or has closed the connection.
class RawClient {
 public:
  // With the token of a signed-in player.
  RawClient(const std::string& serverUrl, const std::string& token);
  ~RawClient();

  // Posts to the account service. Gives the reply's text, unscrambled.
  static std::string Post(const std::string& serverUrl, const std::string& path,
                          const std::string& body);
  // The token of the guest; empty when he is refused.
  static std::string SignIn(const std::string& serverUrl, const std::string& device);

  void SendFrame(const std::string& frame);
  void Send(const std::string& event, const google::protobuf::Message& message);
  server_api_params::Resp Read();
  // Nothing has to be read for that.
  bool IsOpen() const;
  // Skips what comes before.
  template <class Message>
  Message Await(const std::string& event) {
    Message message;
    message.ParseFromString(AwaitPush(event).data());
    return message;
  }
  // Does what the game does until the player may enter his home.
  void Enter();

 private:
  server_api_params::GeneralMsgData AwaitPush(const std::string& event);

  struct Connection;
  std::unique_ptr<Connection> connection;
};

}  // namespace racer::test
