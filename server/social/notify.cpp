#include "server/social/notify.h"

#include "server/player_state.h"
#include "server/timers.h"

namespace racer::server {

void Notify(Player& player, const SocketEvent<No, pb::TipsComm>& event, std::int32_t type,
            const google::protobuf::Message& detail) {
  pb::TipsComm tips;
  tips.set_tipstype(type);
  tips.set_detail(detail.SerializeAsString());
  player.Push(event, tips);
}

bool MayHearAgain(Player& player, const std::string& news) {
  constexpr std::int64_t AtOnce = 3;
  const std::int64_t now = Timers::Now();
  NumbersById& restsUntil = GetState<NumbersById>(player, "heardNews");
  // Somebody may have set the clock.
  std::erase_if(restsUntil, [&](const auto& entry) {
    return entry.second <= now || entry.second > now + AtOnce * Minute;
  });
  std::int64_t& until = restsUntil.try_emplace(news, now).first->second;
  if (until > now + (AtOnce - 1) * Minute) return false;
  until += Minute;
  return true;
}

}  // namespace racer::server
