/*
 * Queues numbered frames in sending order, so an acknowledgment removes only a matching oldest
 * frame, and a resend repeats the original order.
 */
#include "net/ws/reliable_sender.h"

namespace racer::net {

void ReliableSender::Send(std::int64_t id, const std::string& frame) {
  if (id > 0) msgQueue.push_back({id, frame});
  client->Send(frame);
}

void ReliableSender::OnAck(std::int64_t id) {
  if (!msgQueue.empty() && msgQueue.front().id == id) msgQueue.pop_front();
}

void ReliableSender::Resend() const {
  for (const Waiting& waiting : msgQueue) client->Send(waiting.frame);
}

}  // namespace racer::net
