/*
 * Builds the manager of redirects, which lead from links to screens, and registers it as a
 * service. Each redirect tells whether its feature is unlocked, shows the condition if it is not,
 * tells whether there is something to open, and opens it. Most are a module with plain functions
 * for the last two tasks, while timed and relay races choose among activities. Redirect and
 * RedirectTo do not check the lock in DoRedirect, so IsOpen has to be asked first.
 */
#include "home/redirect/redirect_integrated.h"

#include "athletes/boutique/boutique_screens.h"
#include "athletes/capture/capture_screens.h"
#include "core/dialog/dialog.h"
#include "core/services/context.h"
#include "economy/shop/shop_handler.h"
#include "economy/shop/shop_manager.h"
#include "economy/shop/shop_screens.h"
#include "home/beat_run/re_beat_run.h"
#include "modes/pvp/pvp_screens.h"
#include "modes/relay_race/relay_race_manager.h"
#include "modes/relay_race/relay_race_screens.h"
#include "modes/timing_race/timing_race_manager.h"
#include "modes/timing_race/timing_race_screens.h"
#include "progression/activity/activity_redirect_data.h"
#include "progression/battle_pass/battle_pass_manager.h"
#include "progression/unlock/unlock_check.h"
#include "ui/home/home_ui.h"
#include "ui/redirect/redirect_manager.h"

namespace racer::home {

using core::Context;
using economy::Goods;
using economy::WindowViewModel;
using net::ModuleType;
using progression::ActivityDataUtil;
using progression::BattlePassManager;
using progression::RdActivity;
using ui::HomeUI;
using ui::RedirectType;

namespace {

// The default -1 stands for no particular tab, and GoToShop passes the same value for a link
// without parameters.
struct RdDataShop : ui::IRedirectData {
  std::int32_t TabId = -1;
  BOOST_DESCRIBE_CLASS(RdDataShop, (), (TabId), (), ())
};
struct RdDataShopWindow : ui::IRedirectData {
  std::int32_t WindowId = 0;
  BOOST_DESCRIBE_CLASS(RdDataShopWindow, (), (WindowId), (), ())
};
struct RdDataGood : ui::IRedirectData {
  std::int32_t GoodId = 0;
  BOOST_DESCRIBE_CLASS(RdDataGood, (), (GoodId), (), ())
};

// Leads to a feature that may still be locked. ModuleType::None is never locked.
class RedirectToModule : public ui::RedirectBase {
 public:
  explicit RedirectToModule(ModuleType module) : module(module) {}
  bool IsOpen() const override {
    return module == ModuleType::None || progression::UnlockCheck::ModelUnlock(module);
  }
  void ShowUnlockCondition() const override { progression::UnlockCheck::MayEnter(module); }

 private:
  const ModuleType module;
};

// A redirect without parameters.
class Redirect : public RedirectToModule {
 public:
  explicit Redirect(ModuleType module, void (*go)(), bool (*isThere)())
      : RedirectToModule(module), go(go), isThere(isThere) {}
  using RedirectBase::DoRedirect;
  // There are no parameters, so the data is ignored. The using-declaration above keeps the base
  // class's other overloads visible, which this override would otherwise hide.
  void DoRedirect(const ui::IRedirectData*) override { go(); }
  // A locked feature counts as having no content, and isThere is not even called for it.
  bool HasContent(const std::string&) const override { return IsOpen() && (!isThere || isThere()); }

 private:
  void (*const go)();
  bool (*const isThere)();  // whether there is something to open; null if always
};

// A redirect with parameters. `go` gets null if the link has none.
template <class Data>
class RedirectTo : public RedirectToModule {
 public:
  RedirectTo(ModuleType module, void (*go)(const Data*), bool (*isThere)(const Data*))
      : RedirectToModule(module), go(go), isThere(isThere) {}
  // The base class does not know the type of the record, so it is named here.
  void DoRedirect(const std::string& text) override { RedirectBase::DoRedirect<Data>(text); }
  // The cast gives null both for null and for a record of another type, so `go` treats the two
  // alike.
  void DoRedirect(const ui::IRedirectData* data) override { go(dynamic_cast<const Data*>(data)); }
  bool HasContent(const std::string& text) const override {
    // The record lasts only until the end of this expression, so isThere must not keep the
    // pointer.
    return IsOpen() && (!isThere || isThere(RedirectBase::Read<Data>(text).get()));
  }

 private:
  void (*const go)(const Data*);
  bool (*const isThere)(const Data*);  // whether there is something to open; null if always
};

// The tab is a template argument because Redirect takes a plain function pointer, which could not
// carry it. Without a lobby nothing happens.
template <ModuleType Tab>
void ShowTab() {
  if (const auto home = HomeUI::InsHome()) home->ModuleShowImmediately(Tab);
}

// The dialogs have to go, because a change of tab alone would leave them in front of the lobby.
void GoHome() {
  core::Dialog<>::CloseAllDialogs();
  ShowTab<ModuleType::Pvp>();
}

// The order matters: closing all dialogs after opening this one would close it too.
void GoToCapsules() {
  core::Dialog<>::CloseAllDialogs();
  core::Open<athletes::CaptureGachaDialog>(athletes::CaptureGachaCtx{});
}

void GoToBoutique() {
  core::Dialog<>::CloseAllDialogs();
  core::Open<athletes::BoutiqueDialog>(athletes::BoutiqueCtx{});
}

void GoToShop(const RdDataShop* data) {
  if (const auto home = HomeUI::InsHome()) home->ShopScrollToOrOpen(data ? data->TabId : -1);
}

// Returns the shop window of the offer, or nullopt if the offer is over.
std::optional<WindowViewModel> FindWindow(const RdDataShopWindow* data) {
  // Null data is looked up as id 0, the default of a record that names no window.
  const std::int32_t id = data ? data->WindowId : 0;
  const auto& windows = Context::Services<economy::ShopManager>().WindowViewModelList;
  const auto window = std::ranges::find(windows, id, &WindowViewModel::WindowId);
  // The window is copied, so the result stays valid when the manager's list changes.
  return window == windows.end() ? std::nullopt : std::optional(*window);
}

// Show is fixed at compile time, so that each offer yields a plain function for addOffer. Nothing
// is shown when the window is no longer listed.
template <void (*Show)(const WindowViewModel&)>
void GoToOffer(const RdDataShopWindow* data) {
  if (const auto window = FindWindow(data)) Show(*window);
}

bool IsOnSale(const std::vector<std::int32_t>& goodsIds) {
  const auto& shop = Context::Services<economy::ShopManager>();
  return shop.GetSaleState(goodsIds) == economy::SaleState::OnSale;
}

// Asks for more than GoToOffer does: the window must be listed and its goods must be on sale as
// well.
bool IsWindowOnSale(const RdDataShopWindow* data) {
  const auto window = FindWindow(data);
  return window && IsOnSale(window->GoodsIds);
}

template <class TDialog>
void OpenOffer(const WindowViewModel& window) {
  core::OpenOnce<TDialog>(economy::WindowViewModelsContext{{}, window});
}

// Does nothing if the link does not name a window.
void GoToDiscount(const RdDataShopWindow* data) {
  // GoToOffer alone would go on with id 0 when there is no data.
  if (data) GoToOffer<&OpenOffer<economy::ShopDiscountGiftDialog>>(data);
}

// Only the first of the window's goods is shown, together with the window's own refresh time. If
// none of the goods are found, nothing opens, as front() needs at least one.
void OpenSkinPack(const WindowViewModel& window) {
  const auto& shop = Context::Services<economy::GoodsManager>();
  const std::vector<Goods> goods = shop.GetGoodsViewModels(window.GoodsIds);
  if (goods.empty()) return;
  core::Open<economy::ShopSkinPackDialog>(
      economy::GoodsViewModelContext{{}, goods.front(), window.RefreshTs});
}

void GoToNewAthlete(const RdDataGood* data) {
  const auto& shop = Context::Services<economy::GoodsManager>();
  // Stays null for a link without parameters, and then no dialog opens.
  const Goods goods = data ? shop.GetGoodsViewModel(data->GoodId) : nullptr;
  if (goods)
    core::Open<economy::ShopNewBeastAnimalDialog>(economy::GoodsViewModelContext{{}, goods});
}

// Without a record no good is named, so there is no content.
bool IsGoodOnSale(const RdDataGood* data) { return data && IsOnSale({data->GoodId}); }

// Leads to the activity that the link names, or to the first unlocked one. Does nothing if there is
// no activity.
template <class Manager, class TDialog>
class RedirectToRaces : public ui::RedirectBase {
 public:
  // Having no activities counts as open. False therefore means that there are activities and all
  // of them are locked, which ShowUnlockCondition relies on.
  bool IsOpen() const override {
    const auto* const races = Find();
    return !races || std::ranges::any_of(races->DataDict, &IsUnlocked);
  }
  // Call this only after IsOpen has returned false. Otherwise Find may return null, which is not
  // checked here. The condition shown is that of the first activity in DataDict.
  void ShowUnlockCondition() const override {
    progression::UnlockCheck::ShowUnlockCondition(
        Find()->DataDict.begin()->second.ActivityBasicData.UnlockCheck);
  }
  // Asks about the same activity that DoRedirect would choose for this text.
  bool HasContent(const std::string& text) const override {
    const auto* const activity = Choose(Read<RdActivity>(text).get());
    return activity && ActivityDataUtil::IsAvailable(*activity);
  }
  void DoRedirect(const std::string& text) override { RedirectBase::DoRedirect<RdActivity>(text); }
  void DoRedirect(const ui::IRedirectData* data) override {
    const auto* const activity = Choose(dynamic_cast<const RdActivity*>(data));
    if (!activity) return;
    // Choose falls back only to unlocked activities, so a locked one was named by the link, and
    // its own condition is shown.
    if (activity->LockState)
      return progression::UnlockCheck::ShowUnlockCondition(activity->UnlockCheck);
    core::OpenOnce<TDialog>(modes::ActivityRaceCtx{{}, activity->ActivityId});
  }

 private:
  // A named activity wins even if it is locked; an unknown id counts as none. With activity 7
  // locked and 9 unlocked, a link to 7 gives 7, while a link to 8 or without an id gives 9. If all
  // are locked and none is named, the result is null. The pointer leads into the manager's own
  // data, so it is for immediate use.
  static const progression::ActivityBasicData* Choose(const RdActivity* wanted) {
    const auto* const races = Find();
    if (!races) return nullptr;
    const auto* const named = wanted ? races->GetActivityTotalData(wanted->ActivityId) : nullptr;
    if (named) return &named->ActivityBasicData;
    const auto first = std::ranges::find_if(races->DataDict, &IsUnlocked);
    return first == races->DataDict.end() ? nullptr : &first->second.ActivityBasicData;
  }
  static bool IsUnlocked(const std::pair<const std::int32_t, progression::ActivityTotalData>& one) {
    return !one.second.ActivityBasicData.LockState;
  }
  // A manager without activities is treated as missing, so whoever gets a pointer may read
  // DataDict.begin().
  static const Manager* Find() {
    const auto* const races = Context::FindService<Manager>();
    return races && !races->DataDict.empty() ? races : nullptr;
  }
};

}  // namespace

void RedirectIntegrated::OnInit(core::ServiceContainer& services) {
  // A manager that is already registered stays in use, and nothing is added to it.
  if (services.Resolve<ui::RedirectManager>()) return;
  auto manager = std::make_shared<ui::RedirectManager>();
  // Without isThere, the redirect has content whenever its module is unlocked.
  const auto add = [&](RedirectType type, ModuleType module, void (*go)(),
                       bool (*isThere)() = nullptr) {
    manager->Register(type, std::make_shared<Redirect>(module, go, isThere));
  };
  // Offers depend on no module. Whether they have content is decided by their window being on
  // sale.
  const auto addOffer = [&](RedirectType type, void (*go)(const RdDataShopWindow*)) {
    manager->Register(type, std::make_shared<RedirectTo<RdDataShopWindow>>(ModuleType::None, go,
                                                                           &IsWindowOnSale));
  };
  add(RedirectType::Home, ModuleType::None, &GoHome);
  add(RedirectType::AthleteList, ModuleType::AthleteList, &ShowTab<ModuleType::AthleteList>);
  add(RedirectType::AthleteCapture, ModuleType::Claw, &GoToCapsules);
  // Lambdas without captures convert to the plain function pointers that Redirect stores. The pass
  // has content only while there is a configuration for it.
  add(
      RedirectType::BattlePass, ModuleType::BattlePass,
      [] { Context::Services<BattlePassManager>().ShowPass(); },
      [] { return Context::Services<BattlePassManager>().GetConfig() != nullptr; });
  add(RedirectType::ActivityCenter, ModuleType::Activity, &ShowTab<ModuleType::Activity>);
  add(RedirectType::PvpLeague, ModuleType::PvpLeague,
      [] { core::OpenOnce<modes::PvpLeagueRankDialog>(); });
  add(RedirectType::Boutique, ModuleType::Boutique, &GoToBoutique);
  manager->Register(RedirectType::Shop,
                    std::make_shared<RedirectTo<RdDataShop>>(ModuleType::Shop, &GoToShop, nullptr));
  addOffer(RedirectType::ShopSpring, &GoToOffer<&OpenOffer<economy::ShopSpringDialog>>);
  addOffer(RedirectType::ShopValentines, &GoToOffer<&OpenOffer<economy::ShopValentinesDialog>>);
  addOffer(RedirectType::DiscountGift, &GoToDiscount);
  addOffer(RedirectType::SkinPack, &GoToOffer<&OpenSkinPack>);
  addOffer(RedirectType::AnimalPack, &GoToOffer<&economy::ShopHandler::ShowDoubleAnimalDialog>);
  // This link names a good and not a window, so addOffer does not fit.
  manager->Register(RedirectType::NewBeast, std::make_shared<RedirectTo<RdDataGood>>(
                                                ModuleType::None, &GoToNewAthlete, &IsGoodOnSale));
  manager->Register(
      RedirectType::TimingRace,
      std::make_shared<RedirectToRaces<modes::TimingRaceManager, modes::TimingRaceMainDialog>>());
  manager->Register(
      RedirectType::RelayRace,
      std::make_shared<RedirectToRaces<modes::RelayRaceManager, modes::RelayRaceMainDialog>>());
  manager->Register(RedirectType::BeatRun, std::make_shared<ReBeatRun>());
  // Registered last, so that whoever resolves the manager finds all these redirects in it.
  services.Register(std::move(manager));
}

}  // namespace racer::home
