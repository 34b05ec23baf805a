/*
 * Sends social messages in a common envelope and spaces out repeated ones per player and topic.
 * Requests are ranked by the trophy score.
 */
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

void NotifyRateLimited(Player& player, const std::string& topic, std::function<void()> push) {
  constexpr std::int64_t AtOnce = 3;
  const auto now = static_cast<std::int64_t>(engine::Time::SinceStart());
  std::erase_if(player.rateLimited,
                [&](const auto& entry) { return entry.second.restsUntil <= now; });
  auto& [restsUntil, waiting] =
      player.rateLimited.try_emplace(topic, Player::RateLimited{now}).first->second;
  if (waiting) {
    waiting = std::move(push);
    return;
  }
  // For four calls at the same moment, the pause is -2, -1, 0 and 1 minutes. The first three run
  // at once, and the fourth waits.
  const std::int64_t pause = restsUntil - now - (AtOnce - 1) * Minute;
  restsUntil += Minute;
  if (pause <= 0) return push();
  waiting = std::move(push);
  // restsUntil lies three minutes after this timer is due, so the entry has not been erased when
  // it runs.
  player.GetWorld().timers.After(static_cast<double>(pause), [&player, topic] {
    std::exchange(player.rateLimited.at(topic).waiting, nullptr)();
  });
}

std::int64_t GetRequestPriority(World& world, const std::string& userId) {
  return GetItemRanking(world, ResType::Trophy).GetScore(userId);
}

}  // namespace racer::server
