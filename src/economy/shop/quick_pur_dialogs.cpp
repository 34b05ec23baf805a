/*
 * Builds the dialogs that offer goods for a missing item, either one suggestion or the whole
 * selection. The shared base subscribes to purchase events on creation, fills the titles and
 * creates cards from the template of the goods' style. Adding a card also records the player's
 * balance, which later tells whether a purchase arrived during a reconnect. The template's bodies
 * live here, so a dialog with another context must be instantiated here too.
 */
#include "economy/shop/quick_pur_dialogs.h"

#include "core/events/event_bus.h"
#include "economy/resources/currency_manager.h"
#include "economy/resources/image_loader.h"
#include "economy/shop/shop_goods_item.h"
#include "economy/shop/shop_handler.h"
#include "engine/scene/copy.h"
#include "engine/scene/rect_transform.h"
#include "engine/text/text.h"
#include "engine/ui/image.h"
#include "engine/ui/layout_element.h"

namespace racer::economy {

RACER_COMPONENT(QuickPurSingleDialog);
RACER_COMPONENT(QuickPurCollectionDialog);

template <class Context>
void QuickPurDialog<Context>::OnCreated() {
  core::Bus().Subscribe(engine::Bind<&QuickPurDialog::OnIapSuccess>(this));
  core::Bus().Subscribe(engine::Bind<&QuickPurDialog::OnShopSuccess>(this));
  core::Bus().Subscribe(engine::Bind<&QuickPurDialog::OnStateReceived>(this));
}

// Closes the dialog if a purchase went through although the connection dropped.
template <class Context>
void QuickPurDialog<Context>::OnStateReceived(const core::EventStateReceived&) {
  // A balance above the recorded one counts as a purchase; an equal or lower one leaves the dialog
  // open.
  if (ResHandler::GetResCnt(balance.GetResType()) > balance.ItemCnt) this->Close();
}

template <class Context>
void QuickPurDialog<Context>::Show() {
  core::Dialog<Context>::Show();
  titleText->SetText(this->dialogContext.TitleText);
  subTitleText->SetText(this->dialogContext.SubTitleText);
}

template <class Context>
ShopGoodsItemBase* QuickPurDialog<Context>::AddCard(const Goods& goods, engine::SceneObject& parent,
                                                    std::int32_t index) {
  const ShopGoodsItemBase* const source = ShopHandler::TryGetGoodsItem(goods->StyleId);
  if (!source) return nullptr;
  // Recorded again for each card, so with several cards the main item of the last one decides what
  // OnStateReceived compares.
  balance = ResHandler::GetRes(goods->GetMainItem().GetResType());
  ShopGoodsItemBase& card = engine::Instantiate(*source, &parent);
  card.GetRect().SetAnchoredPosition({0, 0});
  card.Init(goods, this->dialogContext.OnClickPurchase, index);
  return &card;
}

void QuickPurSingleDialog::Show() {
  constexpr std::int32_t Heap = 2;  // a card with this index shows the icon of a larger pile
  QuickPurDialog::Show();
  const Goods& goods = dialogContext.GoodsViewModel;
  // The plain item icon is the fallback. It stays if the style has no card or the card has no
  // reward image.
  ImageLoader::SetResIconSprite(*rewardIcon, goods->GetMainItem().ItemId);
  const auto* const card = AddCard(goods, *itemRoot, Heap);
  if (card && card->GetRewardImage()) rewardIcon->SetSprite(card->GetRewardImage()->GetSprite());
}

void QuickPurSingleDialog::OnCollectionClick() {
  // Moved out first, because closing may destroy the context. The collection then opens after this
  // dialog has closed.
  const auto showAll = std::move(dialogContext.OnClickCollection);
  Close();
  if (showAll) showAll();
}

void QuickPurCollectionDialog::Show() {
  QuickPurDialog::Show();
  std::int32_t index = 0;
  for (const Goods& goods : dialogContext.GoodsViewModels) {
    // Checked before the slot is created, since AddCard would otherwise return null and leave an
    // empty slot in the row.
    if (ShopHandler::TryGetGoodsItem(goods->StyleId)) {
      AddCard(goods, engine::Instantiate(*itemLayoutElement, itemRoot.Get()), index);
    }
    // Counts skipped goods as well, so a card's index is its position in the context's list.
    ++index;
  }
  // Grows with the cards, up to the height that the template gives it.
  engine::RectTransform& cards = *itemRoot->GetRect();
  // The new cards have not been laid out yet, so the height read below would be out of date
  // without this.
  engine::RebuildLayout(cards);
  // With a template height of 600, cards of 400 shrink the shelf to 400, while cards of 900 leave
  // it at 600.
  shelf->SetPreferredHeight(std::min(shelf->GetPreferredHeight(), cards.GetHeight()));
}

}  // namespace racer::economy
