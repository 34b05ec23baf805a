/*
 * Fills the dialog that lists the drop rates of athletes and traits. The trait rows are created
 * directly when the dialog opens, whereas the athlete list is set up once the dialog has finished
 * showing. Its panel flattens the rate groups into one row of entries, headings included, and the
 * list view asks by index for the template and the content of each.
 */
#include "athletes/capture/capture_gacha_rate_dialog.h"

#include "athletes/capture/capture_by_random.h"
#include "core/services/context.h"
#include "economy/resources/reward_ratio_ex.h"
#include "economy/resources/reward_widgets.h"
#include "engine/data/localisation.h"
#include "engine/text/icon.h"
#include "engine/text/text.h"
#include "engine/ui/shape.h"
#include "engine/widgets/list_view.h"
#include "net/config/boot_config_manager.h"
#include "progression/stages/stage_handler.h"
#include "progression/unlock/unlock_check.h"
#include "ui/widgets/tab_button_hub.h"

namespace racer::athletes {

using economy::RewardRatioEx;
using engine::Bind;
using engine::Localise;
using progression::StageHandler;
using progression::UnlockCheck;
using ui::ResDisplayHandler;

RACER_COMPONENT(GachaRateGroupView);
RACER_COMPONENT(CaptureRateItem);
RACER_COMPONENT(GachaAnimalItem);
RACER_COMPONENT(GachaAnimalRatePanel);
RACER_COMPONENT(GachaRarityItem);
RACER_COMPONENT(GachaRarityPanel);
RACER_COMPONENT(CaptureGachaRateDialog);

void GachaRateGroupView::Setup(const GachaRateGroup& group) {
  // Takes the style from the first athlete, so a group must not be empty.
  bg->SetStyle("cell " + ResDisplayHandler::GetRarityStyle(group.Animals.front().Id));
  nameText->SetText(
      Localise(fmt::format("label_accessory_rarity_{}", static_cast<int>(group.Rarity))));
  // GetDisRate expects a whole ratio, so the combined rate is wrapped in one whose other fields
  // are zero.
  title->SetText(RewardRatioEx::GetDisRate({0, 0, group.Rate}));
  stars->CreateStar(group.StarNum);
}

void CaptureRateItem::Setup(const net::RewardRatio& cfg) {
  rateText->SetText(RewardRatioEx::GetDisRate(cfg));
  stars->CreateStar(cfg.Id);
}

void GachaAnimalItem::Setup(const net::RewardRatio& data, std::int32_t maxTrophy) {
  bg->SetStyle("cell " + ResDisplayHandler::GetRarityStyle(data.Id));
  item->SetIcon(ResDisplayHandler::IconAddress(data.Id));
  // Every athlete in the rates needs an entry in AnimalBasic, because at() throws if the ID is
  // missing.
  const std::int32_t needed =
      net::BootConfigManager::Animal->AnimalBasic.at(data.Id).UnlockHistoryTrophy;
  // The limit is inclusive: an athlete that needs 500 trophies is open at exactly 500.
  const bool isOpen = maxTrophy >= needed;
  nameText->GetObject().SetActive(isOpen);
  nameText->SetText(ResDisplayHandler::GetNameText(data.Id));
  lockObj->SetActive(!isOpen);
  const net::StageCfg* stage = StageHandler::ConfigByTrophy(needed);
  if (stage) unlockMsg->SetText(progression::StageDisplayHandler::GetStageName(*stage));
}

void GachaAnimalRatePanel::Setup() {
  // Read once and kept, so that the grouping and the rows judge by the same value even if the list
  // is scrolled later.
  maxTrophy = progression::ConditionUtil::GetProgress(net::ConditionType::MaxTrophy);
  groups = GetAnimalRates(CaptureByRandom::Config(), maxTrophy);
  entries.clear();
  for (std::size_t group = 0; group < groups.size(); ++group) {
    // Starts at -1 for the heading, so groups of two and one athletes give five entries.
    // std::ssize is signed; compared with an unsigned size, -1 would become huge and the loop
    // would not run.
    for (int i = -1; i < std::ssize(groups[group].Animals); ++i) entries.push_back({group, i});
  }
  // Both callbacks are set before the count, so the list can already build rows when it learns how
  // many there are.
  list->pickTemplate = Bind<&GachaAnimalRatePanel::PickTemplate>(this);
  list->bind = Bind<&GachaAnimalRatePanel::Show>(this);
  list->SetCount(static_cast<int>(entries.size()));
}

void GachaAnimalRatePanel::Show(engine::SceneObject& row, int item) {
  const auto [group, animal] = entries[item];
  // Must agree with PickTemplate, which returns 1 for headings and 0 for athletes, so that the row
  // has the component required here.
  if (animal < 0) return row.Require<GachaRateGroupView>().Setup(groups[group]);
  row.Require<GachaAnimalItem>().Setup(groups[group].Animals[animal], maxTrophy);
}

void GachaRarityItem::Setup(const net::RewardRatio& cfg, int index) {
  constexpr std::array descKeys{"label_trait_rarity_no", "label_trait_rarity_1",
                                "label_trait_rarity_2", "label_trait_rarity_3",
                                "label_trait_rarity_4"};
  // Rows beyond the known rarities use the last one: index 6 is shown as rarity 4.
  const int rarity = std::min(index, static_cast<int>(descKeys.size()) - 1);
  rarityText->SetText(RewardRatioEx::GetDisRate(cfg));
  descText->SetText(Localise(descKeys[rarity]));
  bg->SetActive(index % 2 == 0);
  // Uses the icon of any trait of this rarity.
  const auto& traits = *net::BootConfigManager::AnimalTrait;
  const auto example = std::ranges::find_if(
      traits, [&](const auto& trait) { return static_cast<int>(trait.second.Rarity) == rarity; });
  // Also covers a rarity without any trait, since example must not be dereferenced at the end of
  // the map.
  const bool isNone = rarity == 0 || example == traits.end();
  mark->SetFill(isNone ? "none" : ResDisplayHandler::GetRarityStyle(example->second.Id));
  icon->SetIcon(isNone ? "resting" : ResDisplayHandler::IconAddress(example->second.Id));
}

void GachaRarityPanel::Setup() {
  const bool isOpen = UnlockCheck::ModelUnlock(net::ModuleType::GachaTrait);
  lockObj->SetActive(isOpen);
  lockMsg->GetObject().SetActive(!isOpen);
  if (!isOpen) {
    lockMsg->SetText(UnlockCheck::GetModuleLockMsg(net::ModuleType::GachaTrait));
    return;
  }
  // The pool is created on the first unlocked setup and kept for later ones.
  if (!items) items.emplace(itemPreb->GetComponent<GachaRarityItem>());
  const auto& rates = CaptureByRandom::Config().AnimalTraitRate;
  const auto rows = items->InstantiateAll(static_cast<int>(rates.size()), *itemContent);
  // The position in AnimalTraitRate serves as the rarity, so the order of the configuration
  // matters.
  for (std::size_t i = 0; i < rows.size(); ++i) rows[i]->Setup(rates[i], static_cast<int>(i));
}

void CaptureGachaRateDialog::Show() {
  Dialog::Show();
  rarityPanel->Setup();
  tabs->Init();
  tabs->Select(0);
}

}  // namespace racer::athletes
