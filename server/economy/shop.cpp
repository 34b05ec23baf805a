#include "server/economy/shop.h"

#include <boost/json.hpp>
#include <numeric>

#include "economy/shop/shop_view_models.h"
#include "engine/base/find_value.h"
#include "net/config/boot_bundles.h"
#include "proto/message_json.h"
#include "server/athletes.h"
#include "server/gifts/draws.h"
#include "server/items.h"
#include "server/period.h"
#include "server/player_data.h"
#include "server/player_state.h"
#include "server/progression/battle_pass.h"
#include "server/progression/modules.h"
#include "server/route.h"
#include "server/server_data.h"
#include "server/table.h"
#include "server/world.h"

// What the shops sell, how often and at what price: assets/server/shop.json.
namespace racer::server {

namespace json = boost::json;
using namespace server_api_params;
using economy::ShopTabType;

namespace {

struct ShopRules {
  // If `show` is not 0, only that many of the goods are shown, and others in the next period of
  // `every` seconds. A window opens when the player has reached `level` and the lobby has room, or
  // each year at the beginning of a date. If `lasts` is not 0, it disappears that many seconds
  // later.
  struct Window {
    int windowId = 0;
    std::string styleId;
    std::vector<int> goodsIds;
    std::int64_t every = 0, lasts = 0;  // in seconds
    int show = 0, level = 0;
    int month = 0, day = 0;  // 0: no date
    BOOST_DESCRIBE_CLASS(Window, (),
                         (windowId, styleId, goodsIds, every, lasts, show, level, month, day), (),
                         ())
  };
  struct Tab {
    int tabId = 0, tabType = 0, displayNavbar = 0;
    std::string styleId;
    std::vector<Window> windows;
    BOOST_DESCRIBE_CLASS(Tab, (), (tabId, tabType, displayNavbar, styleId, windows), (), ())
  };
  std::vector<Tab> tabs;
  std::map<int, int> requiredModule;  // by goods: the module that must be unlocked
  int lobbyWindows = 0;               // the most that the lobby shows at a time
  BOOST_DESCRIBE_CLASS(ShopRules, (), (tabs, requiredModule, lobbyWindows), (), ())

  static const ShopRules& Get() { return GetServerRules<ShopRules, "shop.json">(); }
};

const SyncGoodsResp& GetCatalogue() {
  static const SyncGoodsResp catalogue = [] {
    SyncGoodsResp all;
    ReadMessage("server/shop.json", json::object{{"goods", GetServerData<"shop.json", "goods">()}},
                all);
    return all;
  }();
  return catalogue;
}

const GoodsItem* FindGoods(int goodsId) {
  const auto& goods = GetCatalogue().goods();
  const auto found =
      std::ranges::find_if(goods, [&](const GoodsItem& g) { return g.goodsid() == goodsId; });
  return found == goods.end() ? nullptr : &*found;
}

// Returns when the window's date was last, this year or the year before. 0 if it has none.
std::int64_t GetLastDate(const ShopRules::Window& window) {
  using namespace std::chrono;
  if (window.month == 0) return 0;
  const sys_seconds now{seconds(Timers::Now())};
  const auto get = [&](year in) { return sys_seconds(sys_days(in / window.month / window.day)); };
  const year thisYear = year_month_day(floor<days>(now)).year();
  const sys_seconds date = get(thisYear) <= now ? get(thisYear) : get(thisYear - years(1));
  return date.time_since_epoch().count();
}

// Returns when the date of the window with the goods was last. 0 if it has none.
std::int64_t GetLastDate(int goodsId) {
  for (const ShopRules::Tab& tab : ShopRules::Get().tabs) {
    for (const ShopRules::Window& window : tab.windows) {
      if (std::ranges::count(window.goodsIds, goodsId) > 0) return GetLastDate(window);
    }
  }
  return 0;
}

enum LimitType { PerDay = 1, PerWeek = 2, PerSeason = 4, PerDate = 5 };

// Returns a number for the current period, in which the purchase limit of the goods applies; 0 if
// they belong to a season and none is on.
std::int64_t GetLimitPeriod(Player& player, const GoodsItem& goods) {
  switch (goods.limittype()) {
    case PerDay:
      return Period::GetCurrent(Day).number;
    case PerWeek:
      return Period::GetCurrent(Week).number;
    case PerSeason:
      return GetPush(player, Events::BattlePassSync).sid();
    case PerDate:
      return GetLastDate(goods.goodsid());
    default:
      return 0;
  }
}

struct ShopState {
  struct Bought {
    std::int64_t period = 0;
    int count = 0;
    BOOST_DESCRIBE_CLASS(Bought, (), (period, count), (), ())
  };
  struct Order {
    std::int64_t time = 0;
    bool isDone = false;
    BOOST_DESCRIBE_CLASS(Order, (), (time, isDone), (), ())
  };
  std::map<int, Bought> bought;         // by goods
  std::int64_t begun = 0, next = 0;     // the first login; when the next window changes
  std::map<int, std::int64_t> reached;  // by level: when its windows opened
  std::int64_t season = 0;              // the season of the pass that was offered last
  int level = 0, kinds = 0;             // player level and SumOwned() at the last push
  std::map<std::string, Order> orders;  // orders in the app store, by id
  BOOST_DESCRIBE_CLASS(ShopState, (), (bought, begun, next, reached, season, level, kinds, orders),
                       (), ())

  static ShopState& Of(Player& player) { return GetState<ShopState>(player, "shop"); }
};

int CountBought(Player& player, const GoodsItem& goods) {
  const auto& all = ShopState::Of(player).bought;
  const auto* const bought = engine::FindValue(all, goods.goodsid());
  const bool counts = bought && bought->period == GetLimitPeriod(player, goods);
  return counts ? bought->count : 0;
}

// Whether the goods have clothes, skins or athletes that the player already owns.
bool HoldsOwned(Player& player, const GoodsItem& goods) {
  return std::ranges::any_of(goods.items(), [&](const Reward& item) {
    if (core::RewardData{item.itemid()}.GetMainType() == core::ResMainType::Animal)
      return GetModels(player).contains(item.itemid());
    return IsOneOfAKind(item.itemid()) && GetBalance(player, item.itemid()) > 0;
  });
}

// Returns how often the player can still buy the goods. Negative numbers mean no limit.
int GetBuyLeft(Player& player, const GoodsItem& goods) {
  if (HoldsOwned(player, goods)) return 0;
  if (goods.limittype() == PerSeason) {
    // Without a season, `sid` is 0. If the machine's clock is late, a later season may be paid.
    const auto& pass = GetPush(player, Events::BattlePassSync);
    if (pass.paidseason() >= pass.sid()) return 0;
  }
  if (goods.buyleft() < 0) return goods.buyleft();
  return std::max(goods.buyleft() - CountBought(player, goods), 0);
}

// Whether the player can use the goods: their module must be unlocked, their season must be on, and
// skins need an athlete of their model.
bool IsUseful(Player& player, const std::set<int>& models, int goodsId) {
  const auto& parts = ShopRules::Get().requiredModule;
  const auto* const part = engine::FindValue(parts, goodsId);
  if (part && !IsModuleOpen(player, static_cast<net::ModuleType>(*part))) return false;
  const auto& skins = GetTable<net::CosmeticsCfgBundle>("abCosmeticsCfg").SkinCfg;
  const GoodsItem* const goods = FindGoods(goodsId);
  if (!goods) return true;
  if (goods->limittype() == PerSeason && GetLimitPeriod(player, *goods) == 0) return false;
  return std::ranges::none_of(goods->items(), [&](const Reward& item) {
    const auto* const skin = engine::FindValue(skins, item.itemid());
    return skin && !models.contains(skin->BelongModelId);
  });
}

// Returns the goods that are shown in this period. All goods that the player can use take turns.
std::vector<int> GetShownGoods(Player& player, const ShopRules::Window& window) {
  std::vector<int> all = window.goodsIds;
  std::erase_if(all, [&, models = GetModels(player)](int goodsId) {
    return !IsUseful(player, models, goodsId);
  });
  if (window.show == 0 || std::ssize(all) <= window.show) return all;
  const std::int64_t turn = Period::GetCurrent(window.every).number;
  std::vector<int> goods;
  for (int i = 0; i < window.show; ++i) goods.push_back(all[(turn * window.show + i) % all.size()]);
  return goods;
}

// Returns when the window has last opened.
std::int64_t GetOpening(Player& player, const ShopRules::Window& window) {
  if (window.month != 0) return GetLastDate(window);
  ShopState& state = ShopState::Of(player);
  std::int64_t& opening = window.level == 0 ? state.begun : state.reached[window.level];
  // A time in the future is from before the machine's clock was set back.
  if (opening == 0 || opening > Timers::Now()) opening = Timers::Now();
  return opening;
}

// Returns when the window changes, or 0 if it does not.
std::int64_t GetRefreshTime(Player& player, const ShopRules::Window& window) {
  if (window.lasts) return GetOpening(player, window) + window.lasts;
  return window.every ? Period::GetCurrent(window.every).end : 0;
}

// Windows disappear when their time is over and, outside the main shop, when their goods are sold
// out.
bool IsOpen(Player& player, ShopTabType type, const ShopWindowItem& window) {
  if (window.refreshts() > 0 && window.refreshts() <= Timers::Now()) return false;
  if (window.goodsids().empty()) return false;
  if (type == ShopTabType::MainShop) return true;
  return std::ranges::any_of(window.goodsids(), [&](int goodsId) {
    const GoodsItem* goods = FindGoods(goodsId);
    return goods && GetBuyLeft(player, *goods) != 0;
  });
}

SyncShopResp BuildShop(Player& player) {
  SyncShopResp shop;
  int room = ShopRules::Get().lobbyWindows;
  for (const ShopRules::Tab& rules : ShopRules::Get().tabs) {
    const auto type = static_cast<ShopTabType>(rules.tabType);
    const bool isInLobby = type == ShopTabType::HomeLeft || type == ShopTabType::HomeRight;
    ShopTabItem tab;
    tab.set_tabid(rules.tabId);
    tab.set_tabtype(rules.tabType);
    tab.set_styleid(rules.styleId);
    tab.set_displaynavbar(rules.displayNavbar);
    for (const ShopRules::Window& content : rules.windows) {
      if (GetPlayerLevel(player) < content.level || (isInLobby && room == 0)) continue;
      ShopWindowItem window;
      window.set_windowid(content.windowId);
      window.set_styleid(content.styleId);
      window.set_refreshts(GetRefreshTime(player, content));
      for (const int goodsId : GetShownGoods(player, content)) window.add_goodsids(goodsId);
      if (!IsOpen(player, type, window)) continue;
      *tab.add_windows() = window;
      if (isInLobby) --room;
    }
    if (tab.windows_size() > 0) *shop.add_tabs() = tab;
  }
  return shop;
}

void PushShop(Player& player) {
  const SyncShopResp shop = BuildShop(player);
  std::int64_t next = Period::GetCurrent(Day).end;  // windows with a date open at midnight
  for (const ShopTabItem& tab : shop.tabs()) {
    for (const ShopWindowItem& window : tab.windows()) {
      if (window.refreshts() > 0) next = std::min(next, std::int64_t{window.refreshts()});
    }
  }
  ShopState::Of(player).next = next;
  ShopState::Of(player).level = GetPlayerLevel(player);
  player.Push(Events::ShopSync, shop);
}

// Returns a number that changes when the player gains or loses a model, or one for another, or
// gains clothes.
int SumOwned(Player& player) {
  const std::set<int> models = GetModels(player);
  const auto clothes = std::ranges::count_if(
      GetPush(player, Events::BaseSync).item(),
      [](const auto& item) { return IsOneOfAKind(item.key()) && item.value() > 0; });
  return std::accumulate(models.begin(), models.end(), static_cast<int>(clothes));
}

// Pushes the goods before the windows, because the game shows the goods of a window as soon as the
// window arrives.
void PushAll(Player& player) {
  SyncGoodsResp all = GetCatalogue();
  for (GoodsItem& goods : *all.mutable_goods()) goods.set_buyleft(GetBuyLeft(player, goods));
  player.Push(Events::GoodsSync, all);
  ShopState::Of(player).season = GetPush(player, Events::BattlePassSync).sid();
  ShopState::Of(player).kinds = SumOwned(player);
  PushShop(player);
}
const LoginStep arrive(1, &PushAll);

const StartStep refresh(+[](World& world) {
  world.players.Every(1, [](Player& player) {
    const auto& shop = ReadState<ShopState>(player, "shop");
    const bool isChanging = (shop.next > 0 && shop.next <= Timers::Now()) ||
                            shop.level != GetPlayerLevel(player) || shop.kinds != SumOwned(player);
    if (isChanging || shop.season != GetPush(player, Events::BattlePassSync).sid()) PushAll(player);
  });
});

// Whether an open window has the goods, or the wardrobe, which shows them beside their item.
bool IsOffered(Player& player, int goodsId) {
  const auto& things = GetPush(player, Events::ItemResSourceSync).itemlist();
  if (std::ranges::count(things, goodsId, &ItemResSource::goodsid) > 0) return true;
  const SyncShopResp shop = BuildShop(player);
  return std::ranges::any_of(shop.tabs(), [&](const auto& tab) {
    return std::ranges::any_of(tab.windows(), [&](const auto& window) {
      const auto& ids = window.goodsids();
      return std::ranges::find(ids, goodsId) != ids.end();
    });
  });
}

// Returns null if the player cannot buy the goods now.
const GoodsItem* FindOnSale(Player& player, int goodsId) {
  const GoodsItem* goods = FindGoods(goodsId);
  const bool isOnSale = goods && GetBuyLeft(player, *goods) != 0 && IsOffered(player, goodsId);
  return isOnSale ? goods : nullptr;
}

void PushRemaining(Player& player, const GoodsItem& goods) {
  GoodsChangeResp change;
  change.set_goodsid(goods.goodsid());
  change.set_buyleft(GetBuyLeft(player, goods));
  *change.mutable_extitems() = goods.extitems();
  player.Push(Events::GoodsChange, change);
}

// Gives the player goods that were paid for, then pushes how many are left.
void DeliverGoods(Player& player, const GoodsItem& goods, int count, net::ItemChangeType reason) {
  const int bought = CountBought(player, goods) + count;
  ShopState::Of(player).bought[goods.goodsid()] = {GetLimitPeriod(player, goods), bought};
  Rewards rewards;
  for (const auto* list : {&goods.items(), &goods.extitems()}) {
    for (const Reward& item : *list) AddReward(rewards, item.itemid(), item.itemcnt() * count);
  }
  Grant(player, rewards, reason);
  ActivatePass(player, goods.goodsid());
  PushRemaining(player, goods);
  if (GetBuyLeft(player, goods) == 0) PushShop(player);
}

// Refuses a purchase. Also pushes the balance and how many are left, because the game would not
// have sent the request if its data were up to date.
void RefuseSale(Player& player, int goodsId, Refusal why) {
  player.Refuse(Events::ShopBuy, why);
  const GoodsItem* goods = FindGoods(goodsId);
  if (!goods) return;
  Rewards nothing;
  nothing.Add()->set_itemid(goods->price().itemid());
  ChangeBalances(player, nothing);
  PushRemaining(player, *goods);
}

void Buy(Player& player, const ShopBuyReq& request) {
  constexpr int Most = 1000;
  const GoodsItem* goods = FindOnSale(player, request.goodsid());
  const int left = goods ? GetBuyLeft(player, *goods) : 0;
  const bool isPossible = goods && goods->sku().empty() && !goods->items().empty() &&
                          request.count() >= 1 && request.count() <= (left < 0 ? Most : left);
  if (!isPossible) return RefuseSale(player, request.goodsid(), NotPossible);
  Rewards cost;
  AddReward(cost, goods->price().itemid(), goods->price().itemcnt() * request.count());
  if (!Charge(player, cost)) return RefuseSale(player, request.goodsid(), TooExpensive);
  DeliverGoods(player, *goods, request.count(), net::ItemChangeType::ShopBuyType);
}
const Route buy(Events::ShopBuy, &Buy);

void Convert(Player& player, const ShopItemConvertReq& request) {
  const auto& rates = GetTable<net::ResourceCfgBundle>("resourceCfg_min1540").ItemConvert;
  const auto* const found = engine::FindValue(rates, request.convertid());
  const bool isPossible = found && found->CostId == request.consumeid() &&
                          request.convertcnt() > 0 && request.convertcnt() % found->ItemCnt == 0;
  if (!isPossible) return player.Refuse(Events::ShopItemConvert, NotPossible);
  Rewards cost, gain;
  AddReward(cost, request.consumeid(),
            std::int64_t{request.convertcnt()} / found->ItemCnt * found->CostCnt);
  AddReward(gain, request.convertid(), request.convertcnt());
  if (!Charge(player, cost)) return player.Refuse(Events::ShopItemConvert, TooExpensive);
  Grant(player, gain, net::ItemChangeType::ItemConvert);
}
const Route convert(Events::ShopItemConvert, &Convert);

// Orders are kept for some weeks, because payments may be reported late.
void CreateOrder(Player& player, const IapCreateRep& request) {
  constexpr std::int64_t Kept = 30 * Day;
  constexpr std::size_t Most = 500;
  const GoodsItem* goods = FindOnSale(player, request.goodid());
  if (!goods || goods->sku().empty()) return player.Refuse(Events::IapOrderCreate, NotPossible);
  auto& orders = ShopState::Of(player).orders;
  std::erase_if(orders,
                [](const auto& order) { return order.second.time <= Timers::Now() - Kept; });
  if (orders.size() >= Most)
    orders.erase(
        std::ranges::min_element(orders, {}, [](const auto& order) { return order.second.time; }));
  engine::Random& random = player.GetWorld().random;
  const auto part = [&] { return random.Range(0, std::numeric_limits<int>::max()); };
  const int first = part();
  const std::string orderId = fmt::format("{:08x}{:08x}", first, part());
  orders[orderId].time = Timers::Now();
  IapCreateResp answer;
  answer.set_orderid(orderId);
  player.Push(Events::IapOrderCreate, answer);
}
const Route createOrder(Events::IapOrderCreate, &CreateOrder);

// Delivers what was bought in the app store. Does not check the payment, because the practice store
// charges no money. Each order is delivered only once.
void Verify(Player& player, const IapVerifyRep& request) {
  constexpr auto Event = Events::IapOrderVerify;
  constexpr std::string_view StoreMark = "GPA.";
  constexpr int AlreadyDone = 1;
  const std::string& transaction = request.transactionid();
  auto& orders = ShopState::Of(player).orders;
  const auto order = transaction.starts_with(StoreMark)
                         ? orders.find(transaction.substr(StoreMark.size()))
                         : orders.end();
  const auto& all = GetCatalogue().goods();
  const auto goods = std::ranges::find_if(
      all, [&](const GoodsItem& one) { return !one.sku().empty() && one.sku() == request.sku(); });
  if (order == orders.end() || goods == all.end() || request.token().empty()) {
    return player.Refuse(Event, NotPossible);
  }
  if (order->second.isDone) return player.Push(Event, IapCreateResp(), AlreadyDone);
  // A season's pass is worth nothing if it is paid twice. The store refunds it, or keeps it for the
  // next season and reports it at each login, so the order must last until then.
  if (goods->items().empty() && GetBuyLeft(player, *goods) == 0) {
    order->second.time = Timers::Now();
    return player.Refuse(Event, NotPossible);
  }
  order->second.isDone = true;
  player.Push(Event);
  DeliverGoods(player, *goods, 1, net::ItemChangeType::IapOrderType);
}
const Route verify(Events::IapOrderVerify, &Verify);

// Does nothing, because nothing was paid, or the payment will be reported later.
const Route paymentFail(
    Events::IapPaymentFail, +[](Player&, const IapFailRep&) {});

}  // namespace

bool HasWindow(Player& player, int windowId) {
  const SyncShopResp shop = BuildShop(player);
  return std::ranges::any_of(shop.tabs(), [&](const ShopTabItem& tab) {
    return std::ranges::count(tab.windows(), windowId, &ShopWindowItem::windowid) > 0;
  });
}

}  // namespace racer::server
