/*
 * Runs the item buttons of the race HUD, each with a count, a price and a cooldown shade.
 * AthleteItemView creates them from the battle config, and UpdateView passes each frame's item
 * states on to them. A tap goes from AthleteItem::OnClick through the callback in Vm to the view's
 * static OnClick, which sends a release event or shows a tip; the count changes only with later
 * frames. InitView must run first, because creation and updates depend on the unlock flag it
 * reads.
 */
#include "race/hud/athlete_item_view.h"

#include "core/dialog/tips_dialog.h"
#include "core/events/event_bus.h"
#include "core/services/context.h"
#include "economy/resources/currency_manager.h"
#include "engine/data/localisation.h"
#include "engine/loop/time.h"
#include "engine/scene/copy.h"
#include "engine/text/text.h"
#include "engine/ui/canvas_group.h"
#include "net/account/login_helper.h"
#include "net/config/boot_config_manager.h"
#include "progression/guide/guide_manager.h"
#include "progression/unlock/unlock_check.h"
#include "race/room/battle_events.h"
#include "race/room/battle_room_manager.h"
#include "race/room/game_analyzer.h"
#include "race/units/game_core_manager.h"
#include "race/units/game_core_setting.h"
#include "ui/widgets/animated_button.h"
#include "ui/widgets/canvas_group_fade.h"

namespace racer::race {

using core::EventBasicResChange;

using namespace engine;
using net::GuidePipelineType;

RACER_COMPONENT(AthleteItem);
RACER_COMPONENT(AthleteItemView);

namespace {

constexpr int RocketGuideStep = 1;

std::string GetItemIcon(int itemId) { return fmt::format("icon_item_{}", itemId); }

}  // namespace

void AthleteItem::Setup(AthleteItemVm vm) {
  Vm = std::move(vm);
  iconImg->SetIcon(GetItemIcon(Vm.ItemCfg.Id));
  SetCostView();
  SetCountText();
  ShowCooldown(0);
  // The button stays invisible until ShowAnim scales the content up to 1.
  content->GetTransform().SetLocalScale(0);
}

void AthleteItem::SetCountText() {
  constexpr int MaxShown = 99;
  // An unowned item that can be bought shows its price instead of a count, while one that cannot
  // be bought still shows its 0. A count of 99 appears as it is, and 100 becomes 99+.
  countRoot->SetActive(Vm.PropCount >= 1 || !Vm.ItemCfg.AllowBuy);
  countText->SetText(Vm.PropCount > MaxShown ? "99+" : std::to_string(Vm.PropCount));
}

void AthleteItem::SetCostView() {
  const net::GameItemCfg& cfg = Vm.ItemCfg;
  costRoot->SetActive(cfg.AllowBuy && Vm.PropCount < 1 && !cfg.Costs.empty());
  if (cfg.Costs.empty()) return;
  costIconImg->SetIcon(GetItemIcon(cfg.Costs[0].ItemId));
  costText->SetText(std::to_string(cfg.Costs[0].ItemCnt));
  costText->SetColor(costTextColor.at(Vm.EnoughCostFunc(cfg) ? 1 : 0));
}

void AthleteItem::UpdateCount(int propCount, float ratio) {
  if (propCount != Vm.PropCount) {
    // A drop in the count confirms that many taps: with taken at 2, a change from 5 to 4 leaves 1.
    // The clamp ignores a rise and keeps taken from going below 0.
    taken -= std::clamp(Vm.PropCount - propCount, 0, taken);
    Vm.PropCount = propCount;
    SetCostView();
    SetCountText();
  }
  // Restarts only for a new target and from the value now shown, so the shade does not jump.
  if (ratio != rest.GetTarget()) {
    rest.Start(rest.Get(), ratio, GameCoreSetting::FrameTimeSeconds());
  }
}

void AthleteItem::OnUnlisted() {
  // The item is used up only if the unconfirmed taps cover the whole stock. With 1 left and 1 tap
  // the count goes to 0; with 3 left and 1 tap it stays.
  if (taken > 0 && taken >= Vm.PropCount) UpdateCount(0, 0);
}

void AthleteItem::OnClick() {
  // Only a tap on an owned item whose last known cooldown is over counts as a use, since
  // OnUnlisted relies on this number. The action runs in either case.
  if (Vm.PropCount > 0 && rest.GetTarget() <= 0) ++taken;
  Vm.OnClickAction(Vm);
}

void AthleteItem::OnUpdate() {
  if (rest.Advance(Time::Delta())) ShowCooldown(rest.Get());
}

void AthleteItem::ShowCooldown(float ratio) {
  sliderImg->GetObject().SetActive(ratio > 0);
  // Covers the given share of the parent's height, so 0.25 shades a quarter. Zero offsets put the
  // edges exactly on the anchors.
  sliderImg->SetAnchors({0, 0}, {1, ratio});
  sliderImg->SetOffsets({0, 0}, {0, 0});
}

Tween AthleteItem::ShowAnim() {
  constexpr float Seconds = 0.3f, Overshoot = 2;
  return Tween::Scale(*content, 1, Seconds).SetEase(Ease::OutBack, Overshoot);
}

void AthleteItem::RegisterGuide(GuidePipelineType type, int step) {
  guideType = type;
  guideStep = step;
  progression::CommonGuideClick::Register(*this);
}

void AthleteItemView::InitView() {
  itemUnlocked = progression::UnlockCheck::ModelUnlock(net::ModuleType::InBattleItem);
  CreateItem();
  core::Bus().Subscribe<EventBasicResChange>(Bind<&AthleteItemView::BasicResChange>(this));
}

void AthleteItemView::DisposeView() {
  // The delayed call refers to this view and to the rocket's button, so it must not outlive them.
  guideTween.Kill();
  core::Bus().Unsubscribe<EventBasicResChange>(Bind<&AthleteItemView::BasicResChange>(this));
  showAnim.Kill();
}

void AthleteItemView::CreateItem() {
  if (!itemUnlocked) return;
  for (const net::GameItemCfg& cfg : net::BootConfigManager::Battle->ItemSkillCfg) {
    if (cfg.ItemType != net::GameItemType::InBattle) continue;
    const int count = economy::ResHandler::GetResCnt(static_cast<core::ResType>(cfg.Id));
    if (count > 0 || cfg.AllowBuy) CreateItem(cfg, count);
  }
}

void AthleteItemView::CreateItem(const net::GameItemCfg& cfg, int propCount) {
  AthleteItem& item = Instantiate(*itemPre, &itemParent->GetObject());
  item.Setup({propCount, cfg, &AthleteItemView::OnClick, &AthleteItemView::EnoughCost});
  itemDict[cfg.Id] = &item;
}

void AthleteItemView::DestroyAllItem() {
  for (const auto& [id, item] : itemDict) {
    if (item) Destroy(&item->GetObject());
  }
  itemDict.clear();
}

bool AthleteItemView::EnoughCost(const net::GameItemCfg& cfg) {
  // Looks only at the first cost entry, as SetCostView does. An item without costs counts as not
  // affordable.
  return cfg.AllowBuy && !cfg.Costs.empty() &&
         BattleRoomManager::Room().ResEnough(cfg.Costs[0].ItemId, cfg.Costs[0].ItemCnt);
}

void AthleteItemView::OnClick(const AthleteItemVm& vm) {
  if (vm.PropCount > 0 || EnoughCost(vm.ItemCfg)) {
    BattleEventsSender::ItemRelease(vm.ItemCfg.Id);
  } else {
    core::TipsDialog::ShowDialog(Localise("tip_no_resource"));
  }
}

void AthleteItemView::BasicResChange(const EventBasicResChange& change) {
  if (!net::LoginHelper::IsSelf(change.UserId)) return;
  for (const auto& [id, item] : itemDict) item->SetCostView();
}

// Recreates the items if HideView has destroyed them. This happens if an extrapolated frame lets
// the athlete finish too early.
void AthleteItemView::ShowView() {
  GetObject().SetActive(true);
  // A fade still running from HideView would end by destroying the buttons. It may also have left
  // the group half transparent, so alpha and touches are reset.
  fade.Kill();
  canvasGroup->SetAlpha(1);
  canvasGroup->blocksTouches = true;
  if (itemDict.empty()) CreateItem();
  CheckRocketGuide();
  showAnim.Kill();
  showAnim = Sequence();
  for (const auto& [id, item] : itemDict) showAnim.Join(item->ShowAnim());
}

void AthleteItemView::HideView() {
  constexpr float Seconds = 0.25f;
  fade = ui::SetCanvasGroupActiveAnim(*canvasGroup, false, Seconds, Ease::Linear,
                                      [this] { DestroyAllItem(); });
}

void AthleteItemView::UpdateView(const UnitStateMap& unitStateMap) {
  if (!Active || !itemUnlocked) return;
  const response::UnitState* state =
      FindUnitState(unitStateMap, GameCoreManager::Instance().GetTrackedUnit());
  if (!state) return;
  // Starts with the ids of the last frame and loses each id found in this one. If the last frame
  // had 1 and 2 and this one has 2 and 3, only 1 remains. OnUnlisted thus runs once when an item
  // drops out, not in every later frame.
  engine::OrderedSet<int> unlisted = std::exchange(listed, {});
  for (const response::ItemStateEntry& entry : state->itemmap()) {
    const response::ItemState& itemState = entry.value();
    listed.insert(itemState.id());
    unlisted.erase(itemState.id());
    const auto item = itemDict.find(itemState.id());
    if (item == itemDict.end()) continue;
    item->second->UpdateCount(static_cast<int>(itemState.count()),
                              GetRatio(itemState.itemcd(), itemState.itemallcd()));
    GameAnalyzer::RecordItemUsed(itemState);
  }
  for (const int id : unlisted) {
    if (const auto item = itemDict.find(id); item != itemDict.end()) item->second->OnUnlisted();
  }
}

// If the player sees the rocket for the first time, it appears later, together with its guide.
void AthleteItemView::CheckRocketGuide() {
  constexpr float WaitSeconds = 4;
  const auto rocket = itemDict.find(static_cast<int>(core::ResType::ItemRocket));
  if (rocket == itemDict.end() || !ReachRocketGuide()) return;
  AthleteItem& item = *rocket->second;
  item.RegisterGuide(GuidePipelineType::ItemRocket, RocketGuideStep);
  item.GetObject().SetActive(false);
  guideTween = DelayedCall(item, WaitSeconds, [this, &item] { TriggerRocketGuide(item); });
  guideTween.SetUnscaled();
}

bool AthleteItemView::ReachRocketGuide() {
  // Without the guide service the result is false, and the rocket appears at once with the other
  // items.
  auto* const guides = core::Context::FindService<progression::GuideManager>();
  return guides && !guides->IsFinished(GuidePipelineType::ItemRocket) &&
         guides->IsConditionMet(GuidePipelineType::ItemRocket, RocketGuideStep);
}

void AthleteItemView::TriggerRocketGuide(AthleteItem& rocket) {
  // The button returns even if the tracked athlete has finished; only the guide is dropped then.
  rocket.GetObject().SetActive(true);
  RebuildLayout(*itemParent);
  const AthleteCoreData& athletes = GameCoreManager::Instance().AthleteData;
  auto* const guides = core::Context::FindService<progression::GuideManager>();
  if (guides && !athletes.IsFinish(athletes.TrackedUnit)) {
    guides->Trigger(GuidePipelineType::ItemRocket, RocketGuideStep);
  }
}

}  // namespace racer::race
