/*
 * Checks a guide's unlock condition in the boot config and opens the dialogs that guides show.
 * Both ShowGuideDialog() overloads fill a context and pass the callback along as
 * GuidePositiveAction, for a text alone or for a target to press. The introductions differ only in
 * their title and image names, and share one helper.
 */
#include "progression/guide/guide_util.h"

#include "core/services/context.h"
#include "engine/base/find_value.h"
#include "engine/data/localisation.h"
#include "net/config/boot_config_manager.h"
#include "progression/battle_pass/battle_pass_manager.h"
#include "progression/unlock/unlock_check.h"
#include "ui/widgets/animated_button.h"

namespace racer::progression {

using engine::Localise;

bool GuideUtil::CfgConditionMet(net::GuidePipelineType type) {
  // Until the boot config is there, no guide meets its condition.
  if (!net::BootConfigManager::Module.GetValue()) return false;
  const auto& guides = net::BootConfigManager::Module->GuideCfg;
  const auto* const guide = engine::FindValue(guides, type);
  // A guide without an entry in the table stays locked, so a new type needs an entry as well.
  return guide && UnlockCheck::CheckUnlock(guide->UnlockCondition);
}

void GuideUtil::ShowGuideDialog(std::string text, engine::Vector2 textOffset,
                                std::function<void()> complete) {
  CommonGuideDialogContext context;
  context.GuideText = std::move(text);
  context.TextPosOffset = textOffset;
  // There is no target to press, so a tap anywhere has to complete the step.
  context.ClickAnyClose = true;
  context.GuidePositiveAction = std::move(complete);
  core::Open<CommonGuideDialog>(std::move(context));
}

void GuideUtil::ShowGuideDialog(ICommonGuideClick* target, CommonGuideDialogContext context,
                                std::function<void()> complete) {
  const ui::AnimatedButton* const button = target ? target->GetClickButton() : nullptr;
  // Waiting for a press that cannot happen would leave the player stuck, so the step counts as
  // completed. A target without a button is still shown, since only a button can be disabled.
  if (!target || (button && !button->IsInteractable())) {
    if (complete) complete();
    return;
  }
  // Replaces any target or callback that the caller has put into the context.
  context.GuideClick = target;
  context.GuidePositiveAction = std::move(complete);
  core::Open<CommonGuideDialog>(std::move(context));
}

namespace {

void ShowIntroduction(std::string title, std::string pages, std::string rewards) {
  // The empty braces initialize the DialogContext base, which comes before the members in
  // aggregate initialization.
  core::OpenOnce<GameIntroductionDialog>(
      GameIntroductionCtx{{}, std::move(title), std::move(pages), std::move(rewards)});
}

}  // namespace

void GameIntroductionTool::ShowBpIntroduction() {
  const auto* const pass = core::Context::FindService<BattlePassManager>();
  // The title comes from the config of the pass, so without it there is nothing to introduce.
  if (pass && pass->GetConfig()) {
    ShowIntroduction(Localise(pass->GetConfig()->TitleKey), "bp", "unlock_rewards");
  }
}
void GameIntroductionTool::ShowStarRaceIntroduction() {
  ShowIntroduction(Localise("label_league_title"), "star", "win_rewards");
}
void GameIntroductionTool::ShowTimeRaceIntroduction() {
  ShowIntroduction(Localise("label_event_title_time"), "time", "claim_rewards");
}
void GameIntroductionTool::ShowRelayRaceIntroduction() {
  ShowIntroduction(Localise("label_event_title_relay"), "relay", "claim_rewards");
}
void GameIntroductionTool::ShowArenaRaceIntroduction() {
  ShowIntroduction(Localise("label_arena_title"), "arena", "arena_rewards");
}

}  // namespace racer::progression
