/*
 * Keeps a player's item counts in the session's stored base sync data, under an "item" object
 * keyed by the id as text. Reading a balance looks it up there, and a missing item counts as 0. A
 * change updates a local value first, then stores it, saves the session and pushes the totals.
 */
#include "server/balances.h"

#include <algorithm>
#include <boost/json.hpp>

#include "server/game_session.h"
#include "server/player_data.h"

namespace racer::server {

namespace json = boost::json;

namespace {

constexpr const char* BaseSync = "game.user.base.sync";
constexpr const char* UserSync = "game.user.info.sync";
constexpr int Experience = 501;

std::int64_t GetCount(const json::value& base, const std::string& item) {
  const json::value* count = base.at("item").as_object().if_contains(item);
  return count ? count->to_number<std::int64_t>() : 0;
}

}  // namespace

std::int64_t GetBalance(GameSession& session, int itemId) {
  return GetCount(ReadPush(session, BaseSync), std::to_string(itemId));
}

void ChangeBalances(GameSession& session,
                    const google::protobuf::RepeatedPtrField<server_api_params::Reward>& changes) {
  // The loop updates this value, so an item listed twice adds up: 10 with +5 and +3 becomes 15,
  // then 18.
  json::value base = ReadPush(session, BaseSync);
  server_api_params::ItemBalanceResp totals;
  for (const auto& change : changes) {
    const std::string item = std::to_string(change.itemid());
    // Taking away more than there is stops at 0, so 5 with a change of -8 stores 0.
    const std::int64_t total = std::max<std::int64_t>(0, GetCount(base, item) + change.itemcnt());
    base.at("item").as_object()[item] = total;
    auto& entry = *totals.add_currencybalance();
    entry.set_key(change.itemid());
    entry.set_value(total);
    if (change.itemid() == Experience) {
      // The user info holds a second count of the experience, which must match the total here.
      ChangePush(session, UserSync,
                 [&](json::value& data) { data.at("userInfo").as_object()["exp"] = total; });
    }
  }
  session.GetState("pushes")[BaseSync] = base;
  session.Save();
  session.Push("game.item.sync", totals);
}

}  // namespace racer::server
