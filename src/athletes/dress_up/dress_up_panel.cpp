/*
 * Runs one athlete's wardrobe screen. MakeHandlers creates a handler per tab in the order of
 * tabBtnList, so one index serves tabBtnList, handlers and tabRotationList. A tap or an equip
 * changes the shared AnimalData, then ShowLook passes that look to the model, and UpdateCurHandler
 * reads the selection back from it and redraws. Because the selection lives in the look, events
 * can rebuild the handlers without losing what is tried on. handlers is empty while the athlete
 * cannot be found, and code that reads handlers.at(curTab) relies on its callers to have ruled
 * that out.
 */
#include "athletes/dress_up/dress_up_panel.h"

#include "athletes/boutique/boutique_mgr.h"
#include "athletes/boutique/boutique_screens.h"
#include "athletes/dress_up/athlete_dress_up.h"
#include "athletes/dress_up/dress_up_source.h"
#include "core/audio/audio_controller.h"
#include "core/kits/string_kit.h"
#include "core/services/context.h"
#include "economy/resources/currency_manager.h"
#include "economy/resources/resource_cost_tips.h"
#include "economy/resources/source_manager.h"
#include "economy/shop/shop_manager.h"
#include "engine/data/localisation.h"
#include "engine/text/icon.h"
#include "engine/text/text.h"
#include "engine/ui/shape.h"
#include "engine/widgets/list_view.h"
#include "progression/unlock/unlock_check.h"
#include "roster/athletes/athlete.h"
#include "roster/model/asset_rarity_view.h"
#include "roster/model/dress_up_handler.h"
#include "roster/model/dress_up_util.h"
#include "roster/model/soldier_run_base.h"
#include "ui/items/res_display_handler.h"
#include "ui/widgets/animated_button.h"

namespace racer::athletes {

using core::StringKit;
using engine::Bind;
using engine::Localise;
using roster::FashionPartType;
using roster::SkinUtil;
using roster::SoldierRunBase;
using ui::ResDisplayHandler;

RACER_COMPONENT(DressUpItem);
RACER_COMPONENT(DressUpTab);
RACER_COMPONENT(DressUpPanel);

// Sets each mark on or off, not only on, so a cell that is given another item keeps nothing from
// the last one.
void DressUpItem::Setup(std::shared_ptr<DressUpVm> value) {
  vm = std::move(value);
  icon->SetIcon(ResDisplayHandler::IconAddress(vm->ItemId));
  bg->SetStyle("cell " + ResDisplayHandler::GetRarityStyle(vm->ItemId));
  lockMark->SetActive(!vm->Unlocked);
  selectMark->SetActive(vm->Selected);
  wornMark->SetActive(vm->Worn);
  redDot->SetActive(vm->RedDot);
  newMark->SetActive(vm->NewObtain);
  // An owned item shows no discount even if the shop has one. A locked item with Discount 20 shows
  // "20%".
  discountMark->SetActive(vm->Discount >= 1 && !vm->Unlocked);
  discountText->SetText(fmt::format("{}%", vm->Discount));
}

void DressUpItem::OnItemClick() {
  if (click && vm) click(*vm);
}

void DressUpTab::SetSelect(bool isSelected) { selected->SetActive(isSelected); }
void DressUpTab::SetRedDot(int count) { redDot->SetActive(count > 0); }

void DressUpPanel::OnCreated() {
  refresh.Follow<EventNewDressUpAdd, EventNewDressUpDel, economy::EventBalanceChanged,
                 economy::EventSourceTaskRedDot, economy::EventGoodsUpdate,
                 economy::EventShopTabUpdate>(*this, [this] {
    // Empty until Setup has found an athlete. SetView would throw then, because it reads
    // handlers.at(curTab).
    if (handlers.empty()) return;
    MakeHandlers();
    if (!handlers.empty()) SetView();  // empty if the athlete has left
  });
  refresh.Follow(core::Context::Services<roster::Athlete>().Listener.AthleteInfoChange);
  list->rowMade += Bind<&DressUpPanel::OnRowMade>(this);
  list->bind = Bind<&DressUpPanel::ShowRow>(this);
}

// MakeHandlers has to come first, because OnTabClick returns at once when there are no handlers.
void DressUpPanel::Setup(DressUpPanelVm value) {
  vm = std::move(value);
  MakeHandlers();
  OnTabClick(0);
}

void DressUpPanel::MakeHandlers() {
  handlers.clear();
  const auto athlete = vm.TabVm.AthInfo();
  if (!athlete) return;
  for (const auto& tab : tabBtnList) {
    // Skins belong to a species, so their handler needs the athlete's model id. Fashion items are
    // picked by body part alone.
    if (tab->partType == FashionPartType::None) {
      handlers.push_back(std::make_unique<DressUpHandlerSkin>(athlete->BasicInfo.ModelId));
    } else {
      handlers.push_back(std::make_unique<DressUpHandlerFashion>(tab->partType));
    }
    handlers.back()->Update(*athlete, vm.TabVm.AnimalData());
  }
}

void DressUpPanel::OnTabClick(int tabIndex) {
  if (handlers.empty()) return;
  // Set before the calls below, which all read curTab.
  curTab = tabIndex;
  for (int i = 0; i < std::ssize(tabBtnList); ++i) tabBtnList[i]->SetSelect(i == curTab);
  // The look may have changed in another tab since this handler was last updated. A skin with its
  // own hat, for example, replaces the worn hat.
  UpdateHandlerData();
  SetView(false);
  TurnModel();
}

void DressUpPanel::TurnModel() {
  constexpr float TurnTime = 0.8f;
  // Stops a turn that is still running, so that two tweens never drive the rotation at once.
  rotation.Kill();
  if (SoldierRunBase* model = vm.TabVm.RunBase()) {
    // tabRotationList needs an entry for every tab, because at throws if the index is out of
    // range.
    rotation = engine::Tween::LocalRotate(*model, tabRotationList.at(curTab), TurnTime);
  }
}

// If the athlete is gone, the handler keeps its last values.
void DressUpPanel::UpdateHandlerData() {
  if (const auto athlete = vm.TabVm.AthInfo()) {
    handlers.at(curTab)->Update(*athlete, vm.TabVm.AnimalData());
  }
}

// Updates the open tab only. The red dots of the other tabs are redrawn from the counts their
// handlers already hold.
void DressUpPanel::UpdateCurHandler() {
  if (handlers.empty()) return;
  UpdateHandlerData();
  SetView();
}

void DressUpPanel::OnRowMade(engine::SceneObject& row) {
  // The handler is looked up at the time of the tap, not when the row is made, so the same row
  // works for whichever tab is open.
  row.Require<DressUpItem>().click = [this](DressUpVm& item) { AfterItemClickHandle(item); };
}

void DressUpPanel::ShowRow(engine::SceneObject& row, int item) {
  // The row shares ownership of the view model, so it stays valid when MakeHandlers discards the
  // handler. The index is not checked and must be below the count last given to the list.
  row.Require<DressUpItem>().Setup(handlers.at(curTab)->ItemVmList[item]);
}

// The order matters: the handler changes the look, ShowLook puts it on the model, and only then
// can UpdateCurHandler read the new selection from it.
void DressUpPanel::AfterItemClickHandle(DressUpVm& item) {
  handlers.at(curTab)->HandlerItemClick(item, vm.TabVm.AnimalData());
  ShowLook();
  UpdateCurHandler();
}

void DressUpPanel::ShowLook() {
  SoldierRunBase* model = vm.TabVm.RunBase();
  if (!model) return;
  // Must be set before RefreshDressUp, which is not passed a look.
  model->BigAnimalData = vm.TabVm.AnimalData();
  model->DressUpHandler->RefreshDressUp();
}

// Starts from the athlete's own fashion and then overwrites each part that has a tab with that
// tab's selection. Parts without a tab keep what the athlete wears.
void DressUpPanel::SetAnimal() {
  const auto athlete = vm.TabVm.AthInfo();
  if (!athlete || handlers.empty()) return;
  roster::BigAnimalData& look = vm.TabVm.AnimalData();
  look.FashionDict = athlete->GetFashionDict();
  for (std::size_t i = 0; i < handlers.size(); ++i) {
    const FashionPartType part = tabBtnList[i]->partType;
    const std::int32_t chosen = handlers[i]->SelectedItem;
    const bool isEmpty = chosen == DressUpHandlerBase::EmptyID;
    if (part == FashionPartType::None) {
      // The look uses 0 for no skin while the handlers use EmptyID, which is -1, so the value has
      // to be converted.
      look.SkinId = isEmpty ? 0 : chosen;
    } else if (isEmpty) {
      // An empty selection removes the part, even if the athlete wears something there.
      look.FashionDict.erase(part);
    } else {
      look.FashionDict[part] = chosen;
    }
  }
  ShowLook();
}

void DressUpPanel::Close() {
  // Comes first, or a running turn could move the model again after the reset below.
  rotation.Kill();
  if (!vm.TabVm.RestoreOwnClothes) return;
  vm.TabVm.RestoreOwnClothes();
  if (SoldierRunBase* model = vm.TabVm.RunBase()) {
    model->GetTransform().SetLocalRotation({1, 0, 0, 0});
  }
}

// Also false for an id that has no assets model, so rarity and description are not requested for
// it. Needs a non-empty handlers.
bool DressUpPanel::HasSelected() const {
  const std::int32_t selected = handlers.at(curTab)->SelectedItem;
  return selected != DressUpHandlerBase::EmptyID && ResDisplayHandler::GetAssetsModel(selected);
}

// Only draws what the handlers hold, so they must be updated before this is called.
void DressUpPanel::SetView(bool keepsPlace) {
  const DressUpHandlerBase& handler = *handlers.at(curTab);
  list->SetCount(static_cast<int>(handler.ItemVmList.size()), keepsPlace);
  for (std::size_t i = 0; i < handlers.size(); ++i) {
    tabBtnList[i]->SetRedDot(handlers[i]->RedDotCount);
  }
  rarityView->GetObject().SetActive(HasSelected());
  if (HasSelected()) rarityView->Setup(handler.SelectedItem);
  SetBtnView();
  ShowBoutiqueDot();
}

// An empty text hides its line, so two empty texts clear both.
void DressUpPanel::ShowTips(const std::string& up, const std::string& down) {
  for (const auto& [tip, text] : {std::pair(upTip.Get(), up), {downTip.Get(), down}}) {
    tip->SetText(text);
    tip->GetObject().SetActive(!text.empty());
  }
}

// First hides what only some cases use, then lets the matching case show its own parts. Otherwise
// the price of one item would remain when an owned one is selected.
void DressUpPanel::SetBtnView() {
  ShowTips("", "");
  resourceTip->SetActive(false);
  sourceText->GetObject().SetActive(false);
  btn->GetObject().SetActive(HasSelected());
  descText->GetObject().SetActive(HasSelected());
  if (!HasSelected()) return;
  const std::int32_t selected = handlers.at(curTab)->SelectedItem;
  descText->SetText(ResDisplayHandler::GetDescText(selected));
  // OnBtnClick makes the same test, so the label and the action agree.
  if (core::Context::Services<AthleteDressUp>().ItemSet.contains(selected)) {
    ShowOwned();
  } else {
    ShowSource(DressUpSource(selected));
  }
}

void DressUpPanel::ShowOwned() {
  const DressUpHandlerBase& handler = *handlers.at(curTab);
  const bool isWorn = handler.SelectedItem == handler.WornItem;
  isWorn ? SetBtn("label_unequip", "paper") : SetBtn("label_equip", "sun");
  // Taking off the default skin would change nothing.
  const std::int32_t modelId = SkinUtil::SkinToAnimal(handler.SelectedItem);
  const bool isDefault = handler.SelectedItem == SkinUtil::GetDefaultSkin(modelId);
  // Hidden only when both are true. A default skin that is not worn still gets the equip button.
  btn->GetObject().SetActive(!isWorn || !isDefault);
}

// Checks task, shop and other screen in the same order as DressUpSource::Go, so the label matches
// what a press does. If none applies, the button is hidden and a note says so.
void DressUpPanel::ShowSource(const DressUpSource& source) {
  SetBtn("label_go_1", "grass");
  if (source.TaskSource) return ShowTask(source);
  if (source.ShopSource) return ShowPrice(*source.ShopSource);
  if (source.LeadsElsewhere()) {
    const std::int32_t where = source.GeneralSource->redirecttype();
    sourceText->GetObject().SetActive(true);
    // A redirect type of 3 gives the key "label_accessory_model_3".
    return sourceText->SetText(Localise(fmt::format("label_accessory_model_{}", where)));
  }
  btn->GetObject().SetActive(false);
  ShowTips(Localise("label_accessory_unavailable"), "");
}

void DressUpPanel::ShowTask(const DressUpSource& source) {
  // Go does nothing for a task that cannot be claimed yet, so the name and progress, such as
  // (3/10), replace the button.
  btn->GetObject().SetActive(source.CanClaim());
  if (source.CanClaim()) return SetBtn("label_idle_collect", "grass");
  const progression::TaskData& task = *source.TaskSource;
  ShowTips(progression::TaskExt::GetTaskName(task),
           fmt::format("({}/{})", StringKit::NumberFormat(task.CurProg),
                       StringKit::NumberFormat(task.Prog)));
}

void DressUpPanel::ShowPrice(const economy::GoodsViewModel& goods) {
  SetBtn("label_purchase", "grass");
  resourceTip->SetActive(true);
  resourceCostTips->Setup(goods);
  // The app store only reports the current price, so its goods never show an earlier price.
  const bool isLowered = goods.Discount > 0 && goods.Discount < 100 && !goods.IsSkuPurchase();
  earlier->SetActive(isLowered);
  if (!isLowered) return;
  // The price already includes the discount, so dividing by the remaining share restores the
  // earlier one: 75 at 25 percent off gives 75 / 0.75 = 100. isLowered keeps Discount under 100,
  // so rest is not zero.
  const float rest = 1 - static_cast<float>(goods.Discount) / 100;
  earlierText->SetText(StringKit::NumberFormat(
      static_cast<std::int64_t>(static_cast<float>(goods.Price.ItemCnt) / rest)));
}

void DressUpPanel::SetBtn(const char* term, const char* face) {
  btnText->SetText(Localise(term));
  btn->SetFace(face);
}

void DressUpPanel::OnBtnClick() {
  if (handlers.empty() || !HasSelected()) return;
  DressUpHandlerBase& handler = *handlers.at(curTab);
  const auto athlete = vm.TabVm.AthInfo();
  if (core::Context::Services<AthleteDressUp>().ItemSet.contains(handler.SelectedItem)) {
    if (athlete) handler.HandlerWorn(athlete->Id, vm.TabVm.AnimalData());
    ShowLook();
    UpdateCurHandler();
  } else {
    // Nothing is redrawn here. The events followed in OnCreated do that.
    DressUpSource(handler.SelectedItem).Go();
  }
}

void DressUpPanel::OnBoutiqueClick() {
  if (!progression::UnlockCheck::MayEnter(net::ModuleType::Boutique)) return;
  vm.TabVm.PanelHide(true);
  // The callback holds its own copy of PanelHide instead of this panel, so it does not depend on
  // the panel still existing when it runs.
  core::Open<BoutiqueDialog>(BoutiqueCtx{{[show = vm.TabVm.PanelHide] { show(false); }}});
}

void DressUpPanel::ShowBoutiqueDot() { boutiqueDot->SetActive(BoutiqueMgr::CouldCost()); }

}  // namespace racer::athletes
