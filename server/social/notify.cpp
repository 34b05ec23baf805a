#include "server/social/notify.h"

namespace racer::server {

void Notify(Player& player, const SocketEvent<No, pb::TipsComm>& event, std::int32_t type,
            const google::protobuf::Message& detail) {
  pb::TipsComm tips;
  tips.set_tipstype(type);
  tips.set_detail(detail.SerializeAsString());
  player.Push(event, tips);
}

}  // namespace racer::server
