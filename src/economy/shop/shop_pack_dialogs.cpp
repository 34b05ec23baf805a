/*
 * Fills the pop-up offers of the shop and keeps them current while they are open. The dialogs
 * build on ShopPackDialog, whose Show() runs first and makes the dialog close once its offer is
 * over. They then look up their goods, fill their views and report the opening. Purchases go
 * through ShopHandler. The Valentine's items and the double-animal panel also listen for changes
 * to goods and to the shop, so that a purchase shows at once.
 */
#include "economy/shop/shop_pack_dialogs.h"

#include "core/dialog/tips_dialog.h"
#include "core/events/event_bus.h"
#include "core/kits/collection_kit.h"
#include "core/services/context.h"
#include "economy/payment/payment_handler.h"
#include "economy/resources/res_3d_render.h"
#include "economy/resources/resource_cost_tips.h"
#include "economy/resources/reward_display_item.h"
#include "economy/shop/shop_handler.h"
#include "economy/shop/shop_manager.h"
#include "engine/data/assets.h"
#include "engine/data/localisation.h"
#include "engine/data/text_form.h"
#include "engine/scene/copy.h"
#include "engine/text/text.h"
#include "engine/ui/image.h"
#include "engine/ui/shape.h"
#include "net/analytics/page_open_report.h"
#include "ui/widgets/animated_button.h"

namespace racer::economy {

using core::RewardData;
using engine::Bind;
using engine::Localise;

RACER_COMPONENT(ShopStarResItem);
RACER_COMPONENT(ShopNewBeastAnimalDialog);
RACER_COMPONENT(ShopSkinPackDialog);
RACER_COMPONENT(ShopDiscountGiftDialog);
RACER_COMPONENT(ShopValentinesItem);
RACER_COMPONENT(ShopValentinesPanel);
RACER_COMPONENT(ShopValentinesDialog);
RACER_COMPONENT(ShopSpringDialog);
RACER_COMPONENT(ShopDoubleAnimalPanel);
RACER_COMPONENT(ShopDoubleAnimalDialog);

namespace {

std::vector<Goods> GetGoodsOf(const WindowViewModel& window) {
  return core::Context::Services<GoodsManager>().GetGoodsViewModels(window.GoodsIds);
}

// The overloads give CloseIfOver() the goods IDs for either kind of dialog context.
std::vector<std::int32_t> GetGoodsIds(const WindowViewModelsContext& offer) {
  return offer.WindowViewModel.GoodsIds;
}
std::vector<std::int32_t> GetGoodsIds(const GoodsViewModelContext& offer) {
  // An offer without goods yields an empty list. GetSaleState() calls that sold out, so
  // CloseIfOver() leaves the dialog open.
  if (!offer.ViewModel) return {};
  return {offer.ViewModel->GoodsId};
}

void Render(const engine::Ref<Res2DRender>& stage, const RewardData& reward) {
  // The stage is optional, and without one nothing is drawn.
  if (stage) stage->CreateReward(reward, [](engine::SceneObject*) {});
}

}  // namespace

// Derived dialogs call this before they fill their views, so the offer is watched even if they
// return early for lack of goods.
template <class Context>
void ShopPackDialog<Context>::Show() {
  core::Dialog<Context>::Show();
  refresh.Follow<EventShopTabUpdate>(*this, [this] { CloseIfOver(); });
  // A purchase that has begun is still delivered.
  refresh.WaitWhile([] { return PaymentHandler::Instance().IsUnderWay(); });
}

template <class Context>
void ShopPackDialog<Context>::CloseIfOver() {
  // If the goods are sold out, the offer stays open and shows what the player owns.
  const auto& shop = core::Context::Services<ShopManager>();
  // Both OnSale and SoldOut keep the dialog open. In a window with several goods, one that is
  // still on sale is enough, but one sold out and one ended count as Ended and close it.
  if (shop.GetSaleState(GetGoodsIds(this->dialogContext)) != SaleState::Ended) return;
  core::TipsDialog::ShowDialog(Localise("tip_offer_over"));
  this->Close();
}

template <class Context>
void ShopPackDialog<Context>::ReportOpening(const GoodsViewModel& goods) {
  net::PageOpenReport::Report(net::PageOpenEvent::Pack, goods.GoodsId, goods.StyleId);
}

void ShopStoreGoodsDialog::Show() {
  ShopPackDialog::Show();
  // This return leaves only the base part, so derived dialogs must repeat the check before they
  // use the goods.
  if (!GetGoods()) return;
  ReportOpening(*GetGoods());
  resource->Setup(*GetGoods());
  const std::int32_t discount = GetGoods()->Discount;
  // A discount of 0 hides the badge, while 30 shows it with the text "30%".
  if (discountObj) discountObj->SetActive(discount > 0);
  if (discountText) discountText->SetText(fmt::format("{}%", discount));
}

void ShopStoreGoodsDialog::OnConfirmClick() {
  const Goods& goods = GetGoods();
  // Calls DoPurchase() and not OnPurchaseClick(), so no second confirmation opens. The dialog
  // closes in either case, and if the offer is over, CheckOnSale() has told the player.
  if (goods && ShopHandler::CheckOnSale({goods->GoodsId})) ShopHandler::DoPurchase(goods);
  BackBtnClick();
}

// Exactly one of the two views is active afterwards. OnClick() reads that state to choose whose
// tip to show, so this must run first.
void ShopStarResItem::SetUp(const RewardData& reward) {
  const bool isAnimal = reward.GetMainType() == core::ResMainType::Animal;
  item->GetObject().SetActive(!isAnimal);
  animal->GetObject().SetActive(isAnimal);
  (isAnimal ? animal : item)->Setup(reward);
}

void ShopStarResItem::OnClick() {
  (animal->GetObject().IsActive() ? animal : item)->ShowBubbleTip();
}

void ShopNewBeastAnimalDialog::Show() {
  ShopStoreGoodsDialog::Show();
  if (!GetGoods()) return;
  // Adds one entry for each item in the goods, while the stage and the texts below show only the
  // main item.
  for (const RewardData& reward : GetGoods()->DisplayItems) {
    engine::Instantiate(*rewardPreb, rewardParent.Get()).SetUp(reward);
  }
  const RewardData newcomer = GetGoods()->GetMainItem();
  Render(resRender, newcomer);
  if (titleText) titleText->SetText(ui::ResDisplayHandler::GetNameText(newcomer.ItemId));
  // The text is chosen by item ID, so item 102 needs the key "label_newbeast_desc_102".
  if (subtitle) subtitle->SetText(Localise(fmt::format("label_newbeast_desc_{}", newcomer.ItemId)));
}

void ShopSkinPackDialog::Show() {
  ShopStoreGoodsDialog::Show();
  if (!GetGoods()) return;
  const RewardData skin = GetGoods()->GetMainItem();
  subtitle->SetText(Localise(fmt::format("subtitle_skin_pack_{}", skin.ItemId)));
  if (titleText) {
    titleText->SetText(Localise(fmt::format("label_newbeast_skin_{}", skin.ItemId)));
  }
  const std::string picture = fmt::format("SkinPack_Popup_{}", skin.ItemId);
  // Not every skin needs a picture of its own. Without one, the background is hidden so that it
  // does not show a wrong image.
  const bool hasPicture = engine::HasAsset<engine::Sprite>(picture);
  if (bg) bg->GetObject().SetActive(hasPicture);
  if (bg && hasPicture) bg->SetSprite(engine::FindAsset<engine::Sprite>(picture));
  Render(resRender, skin);
  timeLeft.Start(*refreshTime, "shop_skin_pack_dialog_cd", dialogContext.WindowRefreshTime);
}

void ShopDiscountGiftDialog::Show() {
  constexpr std::string_view Style = "home_discount_";
  ShopPackDialog::Show();
  const WindowViewModel& window = dialogContext.WindowViewModel;
  const std::vector<Goods> goods = GetGoodsOf(window);
  int number = 0;
  // Without goods, or with a style of another kind, the dialog stays open but unfilled.
  if (goods.empty() || !window.StyleId.starts_with(Style)) return;
  if (!engine::ParseText(std::string_view(window.StyleId).substr(Style.size()), number)) return;
  // Styles count from 1 and the gift index from 0, so "home_discount_2" gives index 1.
  SetUp(goods.front(), number - 1);
}

void ShopDiscountGiftDialog::SetUp(const Goods& goods, int giftIndex) {
  ReportOpening(*goods);
  bg->SetFill(core::CollectionKit::GetElementSafe(bgs, giftIndex));
  // The prefix and the end time are set before Init(), so that they are in place when it runs.
  goodView->countDownPrefix = "ShopDiscountGiftDialog";
  goodView->WindowRefreshTime = dialogContext.WindowViewModel.RefreshTs;
  // The qualified name calls the base class version, even if the view's own class overrides
  // Init().
  goodView->ShopGoodsItemBase::Init(goods, &ShopHandler::OnPurchaseClick, 0);
  goodView->SetGiftType(giftIndex);
  costView->Setup(*goods);
}

void ShopDiscountGiftDialog::OnClick() {
  // There is no view model if Show() returned before SetUp(). The click then only closes the
  // dialog.
  if (goodView->GetViewModel()) goodView->OnButtonClick();
  BackBtnClick();
}

void ShopValentinesItem::OnCreated() {
  // Events may arrive before SetUp() has set `data`, so both handlers check it for null.
  core::Bus().Subscribe(Bind<&ShopValentinesItem::OnGoodsUpdate>(this));
  core::Bus().Subscribe(Bind<&ShopValentinesItem::OnShopUpdate>(this));
}

// Also serves as the refresh: the handlers below call it again with newer goods. Sold-out goods
// lose their price and get a disabled button with the term for purchased goods.
void ShopValentinesItem::SetUp(const Goods& goods) {
  data = goods;
  const bool isOnSale = !goods->IsSoldOut();
  costView->Setup(*goods);
  item->Setup(goods->GetMainItem());
  costView->GetObject().SetActive(isOnSale);
  purchased->SetActive(!isOnSale);
  btn->SetInteractable(isOnSale);
  btnText->SetText(Localise(isOnSale ? "label_purchase" : goods->GetPurchasedTerm()));
}

void ShopValentinesItem::OnGoodsUpdate(const EventGoodsUpdate& update) {
  if (data && data->GoodsId == update.GoodsViewModel->GoodsId) SetUp(update.GoodsViewModel);
}

void ShopValentinesItem::OnShopUpdate(const EventShopTabUpdate&) {
  const auto& shop = core::Context::Services<GoodsManager>();
  // If the manager no longer has the goods, the item keeps showing its last state.
  if (const Goods now = data ? shop.GetGoodsViewModel(data->GoodsId) : nullptr) SetUp(now);
}

void ShopValentinesItem::ClickBtn() { ShopHandler::OnPurchaseClick(data); }

void ShopValentinesPanel::SetUp(const std::vector<Goods>& goods, const WindowViewModel& window) {
  for (const Goods& one : goods) engine::Instantiate(*mainPerb, mainParent.Get()).SetUp(one);
  timeLeft.Start(*refreshTime, GetObject().GetName(), window.RefreshTs,
                 Localise("label_league_finished"));
}

void ShopValentinesDialog::Show() {
  ShopPackDialog::Show();
  const std::vector<Goods> goods = GetGoodsOf(dialogContext.WindowViewModel);
  panel->SetUp(goods, dialogContext.WindowViewModel);
  // The opening is reported once, under the first goods of the window.
  if (!goods.empty()) ReportOpening(*goods.front());
}

void ShopDoubleAnimalPanel::OnCreated() {
  core::Bus().Subscribe(Bind<&ShopDoubleAnimalPanel::OnGoodsUpdate>(this));
  core::Bus().Subscribe(Bind<&ShopDoubleAnimalPanel::OnShopUpdate>(this));
}

// A single item fills the panel itself, and two items get a card each. For any other number only
// the countdown starts. The cards are added to cacheObj, so this is meant to run once per panel.
void ShopDoubleAnimalPanel::SetUp(std::vector<Goods> goods, const WindowViewModel& window,
                                  std::function<void()> onBuy) {
  onBuyCallback = std::move(onBuy);
  viewModels = std::move(goods);
  if (viewModels.size() == 1) ShowOne(*viewModels.front());
  if (viewModels.size() == 2) {
    for (const Goods& one : viewModels) {
      cacheObj.push_back(&engine::Instantiate(*mainPrefab, mainParent.Get()));
      cacheObj.back()->Init(one);
    }
  }
  timeLeft.Start(*refreshTime, GetObject().GetName(), window.RefreshTs,
                 Localise("label_league_finished"));
}

void ShopDoubleAnimalPanel::ShowOne(const GoodsViewModel& goods) {
  const RewardData first = goods.GetMainItem();
  if (resource) resource->Setup(goods);
  Render(resRender, first);
  if (subTitle) subTitle->SetText(Localise(fmt::format("label_newbeast_desc_{}", first.ItemId)));
}

// Updates the card that shows the goods. The models in viewModels stay as SetUp() received them,
// which is enough because they are compared by ID.
void ShopDoubleAnimalPanel::OnGoodsUpdate(const EventGoodsUpdate& update) {
  const Goods& goods = update.GoodsViewModel;
  for (const auto& card : cacheObj) {
    if (card->GetViewModel()->GoodsId == goods->GoodsId) card->Init(goods);
  }
  const bool isMine = !viewModels.empty() && viewModels.front()->GoodsId == goods->GoodsId;
  // An empty cacheObj means that the panel shows a single item. Only then does selling out end the
  // offer. With two cards, the panel stays for the other item.
  if (cacheObj.empty() && isMine && goods->IsSoldOut()) onBuyCallback();
}

void ShopDoubleAnimalPanel::OnShopUpdate(const EventShopTabUpdate&) {
  const auto& shop = core::Context::Services<GoodsManager>();
  // Loops over a copy, because OnGoodsUpdate() may run onBuyCallback, which closes the dialog.
  for (const Goods& shown : std::vector(viewModels)) {
    if (const Goods now = shop.GetGoodsViewModel(shown->GoodsId)) OnGoodsUpdate({now});
  }
}

void ShopDoubleAnimalPanel::OnConfirmBtnClick() {
  // The model may be older than the shop's state, but OnPurchaseClick() looks the goods up again.
  if (!viewModels.empty()) ShopHandler::OnPurchaseClick(viewModels.front());
}

void ShopDoubleAnimalDialog::Show() {
  ShopPackDialog::Show();
  const std::vector<Goods> goods = GetGoodsOf(dialogContext.WindowViewModel);
  // The panel does not know its dialog and can close it only through this callback.
  panel->SetUp(goods, dialogContext.WindowViewModel, [this] { Close(); });
  if (!goods.empty()) ReportOpening(*goods.front());
}

}  // namespace racer::economy
