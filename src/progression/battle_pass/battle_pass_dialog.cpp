/*
 * Runs the season pass screen: the level bar, the rewards of the tiers, the time left and the way
 * to the offer. Show takes the configuration and the player's record into viewModel, from which
 * SetContext fills the header and InitPanel the rewards, with an animation if the level has risen
 * since the player last looked. Each EventBattlePassUpdate then replaces viewModel and redraws
 * both. The season needs a configuration before the dialog opens, which
 * BattlePassManager::ShowPass checks.
 */
#include "progression/battle_pass/battle_pass_dialog.h"

#include "core/events/event_bus.h"
#include "core/kits/time_kit.h"
#include "core/loading/loading_panel.h"
#include "core/services/context.h"
#include "engine/data/localisation.h"
#include "engine/data/templates.h"
#include "engine/scene/copy.h"
#include "net/analytics/page_open_report.h"
#include "progression/guide/guide_manager.h"
#include "progression/guide/guide_util.h"
#include "ui/toolkit/count_down_center.h"

namespace racer::progression {

using core::Context;
using engine::Bind;
using engine::Tween;
using ui::CountDownCenter;

RACER_COMPONENT(BattlePassDialog);

namespace {

BattlePassManager& GetManager() { return Context::Services<BattlePassManager>(); }

void TriggerIntroduction() {
  if (auto* const guide = Context::FindService<GuideManager>()) {
    guide->Trigger(net::GuidePipelineType::IntroductionBp, 1);
  }
}

}  // namespace

void BattlePassDialog::Show() {
  Dialog::Show();
  net::PageOpenReport::Report(net::PageOpenEvent::BattlePass);
  const auto& manager = GetManager();
  viewModel = {manager.GetConfig(), manager.GetNowBp(), manager.GetNowBp()->BpLv};
  if (const auto* art = engine::FindOptionalTemplate(manager.GetNowBpStyleCfg().DetailBannerBg)) {
    engine::Instantiate(*art, banner.Get());
  }
  SetContext();
  InitPanel();
  // The season's end time doubles as the key of the countdown. OnDestroyed needs the same key to
  // leave it.
  countDownKey = std::to_string(viewModel.config->endTime);
  CountDownCenter::DefaultCenter().JoinCountDown(
      viewModel.config->endTime - core::TimeKit::GetServerTime(), countDownKey,
      Bind<&BattlePassDialog::ShowTimeLeft>(this));
  core::Bus().Subscribe<EventBattlePassUpdate>(Bind<&BattlePassDialog::OnInfoChanged>(this));
  TriggerIntroduction();
}

void BattlePassDialog::ShowLevel(std::int32_t level, std::int32_t progress) {
  const std::int32_t most = viewModel.data->BpLvMaxProg;
  levelText->SetText(std::to_string(level));
  // The divisor is at least 1, because the maximum is 0 in a record that has not been filled.
  // Progress 30 of 120 sets the bar to 0.25.
  levelSlider->SetValue(static_cast<float>(progress) / static_cast<float>(std::max(most, 1)));
  levelSlider->progressText->SetText(fmt::format("{}/{}", progress, most));
}

void BattlePassDialog::SetContext() {
  // Once the fill animation exists, the level is left to it. Its OnKill callback reads viewModel,
  // so it ends on the newest record.
  if (!bpUpgradeSeq) ShowLevel(viewModel.data->BpLv, viewModel.data->BpLvProg);
  titleText->SetText(engine::Localise(viewModel.config->TitleKey));
  activated->SetActive(viewModel.data->IsPaid());
  activate->SetActive(!viewModel.data->IsPaid());
}

void BattlePassDialog::InitPanel() {
  BattlePassManager& manager = GetManager();
  const std::int32_t displayed = manager.DisplayedLv;
  // DisplayedLv counts from 0 and lv from 1. If the player last saw level 3, DisplayedLv is 2; at
  // level 5 of ten tiers, 3 < 5 and 2 < 9, so the animation plays. At level 3 it doesn't.
  const bool isDue = displayed + 1 < viewModel.lv && displayed < viewModel.GetTierCount() - 1;
  if (!isDue) return rewardPanel->Setup(viewModel);
  constexpr float EnterTime = 1;
  inputMask->SetActive(true);
  PlayEnterAnim();
  rewardPanel->SetupAnimated(viewModel, displayed, EnterTime,
                             [this] { inputMask->SetActive(false); });
  // Must come after PlayEnterAnim, which starts the bar from the old values.
  manager.DisplayedLv = viewModel.data->BpLv - 1;
  manager.DisplayedLvProExp = viewModel.data->BpLvProg;
}

// Fills the bar from the progress that the player last saw.
void BattlePassDialog::PlayEnterAnim() {
  const BattlePassManager& manager = GetManager();
  ShowLevel(manager.DisplayedLv + 1, manager.DisplayedLvProExp);
  // The bar fills to the end in one second, then bar and icon are squeezed and spring back
  // together. OnKill replaces the full bar with the real level and progress.
  bpUpgradeSeq = engine::Sequence(*this)
                     .Append(Tween::To(
                                 *this, [this] { return levelSlider->GetValue(); },
                                 [this](float value) { levelSlider->SetValue(value); }, 1, 1)
                                 .SetEase(engine::Ease::Linear))
                     .Append(Tween::Scale(*levelSlider, {1, 1.5f, 1}, 1 / 15.0f))
                     .Join(Tween::Scale(*levelIcon, {0.3f, 1, 1}, 1 / 15.0f))
                     .Append(Tween::Scale(*levelSlider, 1, 0.1f))
                     .Join(Tween::Scale(*levelIcon, 1, 0.1f))
                     .OnComplete([this] { levelParticle->SetActive(true); })
                     .OnKill([this] { ShowLevel(viewModel.data->BpLv, viewModel.data->BpLvProg); });
}

void BattlePassDialog::ShowTimeLeft(std::int32_t seconds) {
  timeDown->SetText(seconds < 1 ? "--" : core::TimeKit::TimeLeftFormat(seconds));
}

void BattlePassDialog::OnInfoChanged(const EventBattlePassUpdate& update) {
  core::LoadingPanel::EndLoading();
  // The record is shared, so it outlives the event. The configuration is a plain pointer into the
  // data that BattlePassManager holds.
  viewModel = {&update.Config, update.NowBp, update.NowBp->BpLv};
  SetContext();
  rewardPanel->Refresh(viewModel);
}

void BattlePassDialog::OnActivateClick() { GetManager().ShowOffer(); }

void BattlePassDialog::OnIntroductionClick() { GameIntroductionTool::ShowBpIntroduction(); }

void BattlePassDialog::OnDestroyed() {
  // An empty key means that Show never joined a countdown.
  if (countDownKey.empty()) return;
  CountDownCenter::DefaultCenter().ExitCountDown(countDownKey,
                                                 Bind<&BattlePassDialog::ShowTimeLeft>(this));
}

}  // namespace racer::progression
