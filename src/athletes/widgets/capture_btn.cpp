/*
 * Matches a row of draw buttons to a list of prices and passes the price of the clicked button to
 * the owner's callback. CaptureBtns keeps the prices and fills its buttons again whenever a
 * balance changes, so each CaptureBtn::Setup must be repeatable.
 */
#include "athletes/widgets/capture_btn.h"

#include "athletes/capture/capture_by_random.h"
#include "core/events/event_bus.h"
#include "core/services/context.h"
#include "economy/resources/currency_manager.h"
#include "economy/resources/resource_cost_tips.h"
#include "engine/data/localisation.h"
#include "engine/scene/copy.h"
#include "engine/text/language_rules.h"
#include "engine/text/text.h"
#include "progression/guide/guide_manager.h"
#include "ui/widgets/animated_button.h"

namespace racer::athletes {

using progression::CommonGuideClick;

RACER_COMPONENT(CaptureBtn);
RACER_COMPONENT(CaptureBtns);

void CaptureBtn::Setup(const net::CaptureCostCfg& costCfg, std::function<void()> onClick) {
  onClickAction = std::move(onClick);
  const std::string label = engine::ToUpperCase(engine::Localise(term));
  // A single draw shows the label alone, and ten draws add " x10".
  btnText->SetText(costCfg.ClawCnt == 1 ? label : fmt::format("{} x{}", label, costCfg.ClawCnt));
  captureCostTips->GetObject().SetActive(!costCfg.ClawCosts.empty());
  // The button shows just the first cost. The check is needed because front() requires an entry.
  if (!costCfg.ClawCosts.empty()) captureCostTips->Setup(costCfg.ClawCosts.front());
  redDot->SetActive(CaptureByRandom::BtnCfgRedDot(costCfg));
}

void CaptureBtn::OnCreated() {
  button = GetComponent<ui::AnimatedButton>();
  CommonGuideClick::Register(*this);
}

void CaptureBtn::OnEnabled() {
  tipAnim.Kill();
  // The price grows from nothing each time the button is enabled.
  captureCostTips->GetTransform().SetLocalScale(0);
  tipAnim = engine::Tween::Scale(*captureCostTips, 1, 0.2f);
}

void CaptureBtn::OnDestroyed() { tipAnim.Kill(); }

void CaptureBtns::OnCreated() {
  for (CaptureBtn* button : GetComponentsInChildren<CaptureBtn>(true)) buttons.emplace_back(button);
  core::Bus().Subscribe<economy::EventBalanceChanged>(engine::Bind<&CaptureBtns::OnBalance>(this));
}

void CaptureBtns::Setup(const Rows& rows, std::function<void(const net::CaptureCostCfg&)> onClick) {
  costs = rows;
  onCapture = std::move(onClick);
  // Comes before the guide, so the buttons are filled in when the guide starts.
  Refresh();
  if (auto* const guide = core::Context::FindService<progression::GuideManager>()) {
    guide->Trigger(net::GuidePipelineType::AthleteRec, CaptureBtn::GuideStep);
  }
}

void CaptureBtns::Refresh() {
  // With 2 buttons and 3 prices, one copy is made. The template needs at least one button to copy,
  // or at() throws.
  while (buttons.size() < costs.size()) {
    buttons.emplace_back(&engine::Instantiate(*buttons.at(buttons.size() - 1), &GetObject()));
  }
  for (std::size_t i = 0; i < buttons.size(); ++i) {
    // Surplus buttons are hidden, not destroyed, so a longer list can use them again.
    buttons[i]->GetObject().SetActive(i < costs.size());
    // Captures the index instead of the price, so a click reads the current entry of `costs`.
    if (i < costs.size()) buttons[i]->Setup(costs[i], [this, i] { onCapture(costs[i]); });
  }
}

}  // namespace racer::athletes
