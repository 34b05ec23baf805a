#include "server/progression/promotions.h"

#include "engine/base/find_value.h"
#include "server/economy/shop.h"
#include "server/player_data.h"
#include "server/player_state.h"
#include "server/progression/modules.h"
#include "server/route.h"
#include "server/table.h"
#include "server/timers.h"

// Promotions that pop up at home after the login. Each is shown from a player level on, and again
// only after some days. If many are due, the others wait for a login at least an hour later.
namespace racer::server {
namespace {

struct PromotionRules {
  struct Ad {
    int adId = 0, RdType = 0, Priority = 0;
    std::string Data;
    BOOST_DESCRIBE_CLASS(Ad, (), (adId, RdType, Priority, Data), (), ())
  };
  struct Promotion {
    int level = 0, everyDays = 0;
    int window = 0;  // shop window that must offer something; 0: none needed
    Ad ad;
    BOOST_DESCRIBE_CLASS(Promotion, (), (level, everyDays, window, ad), (), ())
  };
  std::vector<Promotion> ads;  // the most important first
  int atOnce = 0;              // the most within an hour
  BOOST_DESCRIBE_CLASS(PromotionRules, (), (ads, atOnce), (), ())

  static const PromotionRules& Get() { return GetServerRules<PromotionRules, "promotions.json">(); }
};
const auto& GetPromotions() { return PromotionRules::Get().ads; }

using TimesSeen = std::map<int, std::int64_t>;
TimesSeen& GetTimesSeen(Player& player) { return GetState<TimesSeen>(player, "promotions"); }

bool IsDue(Player& player, const PromotionRules::Promotion& promotion) {
  if (promotion.window != 0 && !HasWindow(player, promotion.window)) return false;
  if (GetPlayerLevel(player) < promotion.level) return false;
  const TimesSeen& times = GetTimesSeen(player);
  const auto* const seen = engine::FindValue(times, promotion.ad.adId);
  if (!seen) return true;
  const std::int64_t passed = Timers::Now() - *seen;
  return passed < 0 || passed >= promotion.everyDays * Day;  // negative if the clock was set back
}

// Returns how many the player has seen within the last hour.
std::ptrdiff_t CountRecent(Player& player) {
  const std::int64_t now = Timers::Now();
  return std::ranges::count_if(GetTimesSeen(player), [now](const auto& seen) {
    return seen.second <= now && now - seen.second < Hour;
  });
}

// Also runs after each reconnect, which must not open more promotions.
const LoginStep choose(-1, [](Player& player) {
  const std::ptrdiff_t most = PromotionRules::Get().atOnce - CountRecent(player);
  auto& due = *GetPush(player, Events::AdvertiseSync).mutable_adposlist(0)->mutable_adlist();
  due.Clear();
  for (const auto& promotion : GetPromotions()) {
    if (due.size() >= most) break;
    if (!IsDue(player, promotion)) continue;
    server_api_params::AdvertisementData& ad = *due.Add();
    ad.set_adid(promotion.ad.adId);
    ad.set_rdtype(promotion.ad.RdType);
    ad.set_priority(promotion.ad.Priority);
    ad.set_data(promotion.ad.Data);
  }
});

const Route report(
    Events::AdvertiseReport,
    +[](Player& player, const server_api_params::AdvertisementReportReq& request) {
      for (const auto& promotion : GetPromotions()) {
        if (promotion.ad.adId == request.adid())
          GetTimesSeen(player)[request.adid()] = Timers::Now();
      }
    });

}  // namespace

void SeePromotions(Player& player) {
  for (const auto& promotion : GetPromotions())
    GetTimesSeen(player)[promotion.ad.adId] = Timers::Now();
}

}  // namespace racer::server
