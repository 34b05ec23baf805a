#pragma once

#include <cstdint>
#include <deque>
#include <memory>
#include <string>

#include "net/ws/conn_client.h"

namespace racer::net {

// Numbers the frames of a connection, and resends frames that the server has not acknowledged.
class ReliableSender {
 public:
  explicit ReliableSender(std::shared_ptr<ConnClient> client) : client(std::move(client)) {}

  // The next id, from 1.
  std::int32_t IncrId() { return ++msgId; }
  // Sends the frame, and keeps it until it is acknowledged, unless the id is 0.
  void Send(std::int64_t id, const std::string& frame);
  // Drops the frame with that id. Does nothing unless it is the oldest frame that is kept.
  void OnAck(std::int64_t id);
  void Resend() const;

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
