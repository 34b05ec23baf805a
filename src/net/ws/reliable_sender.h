#pragma once

#include <cstdint>
#include <deque>
#include <memory>
#include <string>

#include "net/ws/conn_client.h"

namespace racer::net {

// Sends the frames of a connection. Keeps them until the server has acknowledged them, so that they
// can be resent after a reconnect.
class ReliableSender {
 public:
  explicit ReliableSender(std::shared_ptr<ConnClient> client) : client(std::move(client)) {}

  // Returns the id of the next frame. The first id is 1.
  std::int32_t IncrId() { return ++msgId; }
  // Sends the frame. A frame with id 0 is not kept.
  void Send(std::int64_t id, const std::string& frame);
  // Called when the server has acknowledged the frame with that id. Drops the oldest kept frame if
  // it has this id.
  void OnAck(std::int64_t id);
  void Resend() const;  // sends all kept frames again

  const std::shared_ptr<ConnClient> client;

 private:
  struct Waiting {
    std::int64_t id;
    std::string frame;
  };
  std::deque<Waiting> msgQueue;
  std::int32_t msgId = 0;
};

}  // namespace racer::net
