#include "server/social/notify.h"

#include "engine/loop/time.h"
#include "server/items.h"
#include "server/world.h"

namespace racer::server {

void Notify(Player& player, const SocketEvent<No, pb::TipsComm>& event, std::int32_t type,
            const google::protobuf::Message& detail) {
  pb::TipsComm tips;
  tips.set_tipstype(type);
  tips.set_detail(detail.SerializeAsString());
  player.Push(event, tips);
}

void TellNowAndThen(Player& player, const std::string& news, std::function<void()> tell) {
  constexpr std::int64_t AtOnce = 3;
  const auto now = static_cast<std::int64_t>(engine::Time::SinceStart());
  std::erase_if(player.news, [&](const auto& entry) { return entry.second.restsUntil <= now; });
  auto& [restsUntil, waiting] = player.news.try_emplace(news, Player::News{now}).first->second;
  if (waiting) {
    waiting = std::move(tell);
    return;
  }
  const std::int64_t pause = restsUntil - now - (AtOnce - 1) * Minute;
  restsUntil += Minute;
  if (pause <= 0) return tell();
  waiting = std::move(tell);
  player.GetWorld().timers.After(static_cast<double>(pause), [&player, news] {
    std::exchange(player.news.at(news).waiting, nullptr)();
  });
}

std::int64_t GetWeight(World& world, const std::string& userId) {
  return GetItemRanking(world, ResType::Trophy).GetScore(userId);
}

}  // namespace racer::server
