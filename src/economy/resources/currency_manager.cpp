/*
 * Keeps the last count sent for each item and announces changes. Init routes the server's totals
 * for both item groups to SyncData, which replaces the stored count. Outside a full sync it
 * publishes the change at once; during one it only stores, and OnStateReceived later announces
 * every balance. ResHandler reads the counts through the service, so callers need not check that
 * it exists.
 */
#include "economy/resources/currency_manager.h"

#include <fmt/core.h>

#include "core/analytics/firebase_analytics_util.h"
#include "core/events/event_bus.h"
#include "core/services/player_services.h"
#include "economy/collect/collector_manager.h"
#include "engine/base/find_value.h"
#include "net/push/push_msg_controller.h"

namespace racer::economy {

using core::ResMainType;
using core::RewardData;

namespace {

constexpr ResMainType ownTypes[] = {ResMainType::Digital, ResMainType::GameItem};

// Joins five counts with '@' in a fixed order, such as "120@40@500@30@7".
std::string GetBasicInfo() {
  const auto count = [](core::ResType type) { return ResHandler::GetResCnt(type); };
  return fmt::format("{}@{}@{}@{}@{}", count(core::ResType::Trophy),
                     count(core::ResType::PlayerExp), count(core::ResType::Coin),
                     count(core::ResType::GreenGem), count(core::ResType::Milk));
}

}  // namespace

RACER_PLAYER_SERVICE(CurrencyManager);

void CurrencyManager::Init() {
  core::FirebaseAnalyticsUtil::GetBasicInfo = &GetBasicInfo;
  // SyncData is overloaded, so the cast is needed to pick the version that takes a list.
  constexpr auto onSync =
      static_cast<void (CurrencyManager::*)(const std::vector<RewardData>&, bool)>(
          &CurrencyManager::SyncData);
  for (const ResMainType type : ownTypes) {
    routes.OnTotals(type, engine::Bind<onSync>(this));
  }
  core::Bus().Subscribe(engine::Bind<&CurrencyManager::OnStateReceived>(this));
}

void CurrencyManager::Dispose() { routes.Clear(); }

void CurrencyManager::SyncData(const std::vector<RewardData>& items, bool sync) {
  for (const RewardData& item : items) SyncData(item, sync);
}

void CurrencyManager::SyncData(const RewardData& item, bool sync) {
  std::int32_t& count = ResourceDict[item.GetResType()];
  // Stores the new count and subtracts the old one in a single step: going from 30 to 50 gives 20.
  const std::int32_t change = item.ItemCnt - std::exchange(count, item.ItemCnt);
  // The count is already stored here, so a full sync skips only the events.
  if (sync) return;
  core::Bus().Publish(EventResChange{item.GetResType(), change});
  Show(item.GetResType());
}

void CurrencyManager::OnStateReceived(const core::EventStateReceived&) {
  // Loops over a copy, because a listener might change the balances during the loop.
  const auto all = ResourceDict;
  for (const auto& [type, count] : all) Show(type);
}

void CurrencyManager::Show(core::ResType type) {
  core::Bus().Publish(EventBalanceChanged{type});
  CollectorManager::Instance().CallRealTimeSyncUpdaters(type);
}

std::int32_t CurrencyManager::GetResNum(core::ResType type) const {
  return engine::GetValue(ResourceDict, type);
}

std::int32_t ResHandler::GetResCnt(core::ResType type) {
  auto* const currency = core::Context::FindService<CurrencyManager>();
  return currency ? currency->GetResNum(type) : 0;
}

bool ResHandler::ResEnough(const std::vector<RewardData>& costs) {
  // An empty list of costs counts as affordable.
  return std::ranges::all_of(costs, [](const RewardData& cost) { return ResEnough(cost); });
}

}  // namespace racer::economy
