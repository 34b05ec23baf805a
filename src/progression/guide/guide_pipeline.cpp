/*
 * Defines the table of guides and carries out a single step of one. GuideManager checks
 * IsConditionMet() before a guide starts or resumes, then calls Execute(). That either hands over
 * to the guide's own Start function or turns a GuideStep into a dialog through GuideUtil. The
 * small functions at the top supply the extra conditions and the Start functions, and they read
 * their state afresh on each call, so a guide can become ready at any time during a session.
 */
#include "progression/guide/guide_pipeline.h"

#include "core/dialog/dialog.h"
#include "core/platform/device_features.h"
#include "core/services/context.h"
#include "core/settings/player_prefs.h"
#include "economy/resources/currency_manager.h"
#include "engine/data/localisation.h"
#include "progression/guide/first_race.h"
#include "progression/guide/guide_screens.h"
#include "progression/guide/guide_util.h"
#include "progression/tasks/task_manager.h"
#include "roster/athletes/athlete.h"

namespace racer::progression {

using Type = net::GuidePipelineType;

namespace {

constexpr core::DeviceKey RateUsKey{"RateUs"};

bool IsConsentMissing() {
  return !core::CPlayerPrefs::GetBool(PrivacyPolicyDialogCtx::AgreePrivacyPolicyKey);
}
void AskForConsent(std::function<void()> complete) {
  // The dialog runs the callback when the player agrees, so the step is not completed before that.
  core::Open<PrivacyPolicyDialog>(PrivacyPolicyDialogCtx{{}, std::move(complete)});
}

bool CanBeAskedToRate() {
  // Requires that no other dialog is showing, so the request does not cover one. The stored key
  // rules out a second request.
  return core::CanSendFeedback() && core::Dialog<>::CheckDialogShowingCount() < 1 &&
         !core::CPlayerPrefs::GetBool(RateUsKey);
}
void AskToRate(std::function<void()>) {
  core::OpenOnce<RateUsDialog>();
  // Stored as soon as the dialog has been requested, not after an answer, so a player who closes
  // it without rating is not asked again.
  core::CPlayerPrefs::SetBool(RateUsKey, true);
}

bool CanTrainForStar() {
  const auto* const athletes = core::Context::FindService<roster::Athlete>();
  // Without the service the guide is simply not ready, and a later trigger checks again.
  return athletes && athletes->ReachUpgradeGuideCond();
}

bool HasPrizeOfTask() {
  const auto* const tasks = core::Context::FindService<TaskManager>();
  return tasks && tasks->HasClaimableReward();
}

// IsReady is a plain function pointer and cannot carry captured values, so the resource is a
// template argument.
template <core::ResType item>
bool Has() {
  return economy::ResHandler::GetResCnt(item) > 0;
}

// Adapts a function without parameters to the signature of Start. The function is a template
// argument for the same reason as in Has().
template <void (*Show)()>
void Introduce(std::function<void()>) {
  Show();
}

}  // namespace

bool GuidePipeline::IsConditionMet() const {
  // Skips the table for the privacy policy, which is shown before any table has been loaded.
  const bool isAllowed = Type == Type::PrivacyPolicy || GuideUtil::CfgConditionMet(Type);
  // Both conditions must hold, and a null IsReady adds none. The table is checked first, so
  // IsReady() is not called for a guide that the table still locks.
  return isAllowed && (!IsReady || IsReady());
}

void GuidePipeline::Execute(int step, std::function<void()> complete) {
  // Start receives no step and CurStep stays 0, so such a guide is never in progress and does not
  // block the others.
  if (Start) return Start(std::move(complete));
  // Steps count from 1, so step 1 is Steps[0]. A number outside the list makes at() throw.
  const GuideStep& shown = Steps.at(step - 1);
  // The last step takes the guide out of progress as soon as it is shown. With the six steps of
  // PvpMatch, step 5 sets CurStep to 5 and step 6 sets it to 0; a guide with one step never is in
  // progress. This must come before the dialog, because a missing target runs `complete` at once,
  // and that callback may already trigger the next step.
  CurStep = step < std::ssize(Steps) ? step : 0;
  // A step without a text keeps an empty string, which hides the text, instead of looking up an
  // empty key.
  std::string text = *shown.GuideText ? engine::Localise(shown.GuideText) : std::string();
  // Only the text, its offset and the callback are passed on here. The other options of the step
  // have no effect without a target, and a tap anywhere completes it.
  if (!shown.HasTarget) {
    return GuideUtil::ShowGuideDialog(std::move(text), shown.TextPosOffset, std::move(complete));
  }
  CommonGuideDialogContext context;
  context.GuideText = std::move(text);
  context.TextPosOffset = shown.TextPosOffset;
  context.TextPosIgnoreTrs = shown.TextPosIgnoreTrs;
  context.BgTransparent = shown.BgTransparent;
  context.ClickAnyClose = shown.ClickAnyClose;
  context.PointerDownClose = shown.PointerDownClose;
  context.ClosesAtFinish = shown.ClosesAtFinish;
  // The target is looked up when the step runs, so its screen must have registered it by then.
  // Otherwise the step completes without being shown.
  GuideUtil::ShowGuideDialog(CommonGuideClick::GetClick(Type, step), std::move(context),
                             std::move(complete));
}

// A step's position in Steps is the number that screens trigger, that targets carry and that the
// server stores. Inserting or removing a step therefore shifts the numbers of those after it, and
// all of these must change together. Each type should appear once, because a search by type stops
// at the first match.
std::vector<GuidePipeline> MakeGuidePipelines() {
  // Designated initializers must follow the order in which the members are declared. Omitted
  // members keep their defaults, so a step points at a target unless it sets HasTarget to false.
  return {
      {.Type = Type::PrivacyPolicy,
       .IsReady = &IsConsentMissing,
       .Start = &AskForConsent,
       .IsFinishedWhenNotReady = true},
      {.Type = Type::FirstTimeGaming, .Start = &FirstRace::Start},
      {.Type = Type::FirstTimeOperate,
       .Steps = {{.GuideText = "label_guide_speed_up",
                  .TextPosOffset = {0, 300},
                  .BgTransparent = true,
                  .PointerDownClose = true,
                  .ClosesAtFinish = true},
                 {.BgTransparent = true}}},
      {.Type = Type::RateUs, .IsReady = &CanBeAskedToRate, .Start = &AskToRate},
      {.Type = Type::PvpMatch,
       .Steps =
           {{.GuideText = "label_guide_match_1", .TextPosOffset = {0, 300}},
            {.GuideText = "label_guide_match_2", .TextPosOffset = {0, 100}, .HasTarget = false},
            {.GuideText = "label_guide_match_3", .TextPosOffset = {0, 100}, .HasTarget = false},
            {.GuideText = "label_guide_match_4", .TextPosOffset = {0, 300}, .BgTransparent = true},
            {.GuideText = "label_guide_match_5", .TextPosOffset = {0, 300}, .BgTransparent = true},
            {.BgTransparent = true}}},
      {.Type = Type::TaskClaim,
       .IsReady = &HasPrizeOfTask,
       .Steps = {{.GuideText = "label_guide_quest_1", .TextPosOffset = {0, -700}},
                 {.TextPosOffset = {0, 300}}}},
      {.Type = Type::AthleteRec,
       .Steps = {{.GuideText = "label_guide_crane_1", .TextPosOffset = {0, 300}},
                 {.GuideText = "label_guide_crane_2", .TextPosOffset = {0, 1000}},
                 {.BgTransparent = true}}},
      {.Type = Type::AthleteSelect,
       .Steps = {{.GuideText = "label_guide_select_1", .TextPosOffset = {0, 300}}}},
      {.Type = Type::AthleteStar,
       .IsReady = &CanTrainForStar,
       .Steps = {{.GuideText = "label_guide_upgrade_1",
                  .TextPosOffset = {0, -400},
                  .TextPosIgnoreTrs = true}}},
      {.Type = Type::AthleteStarUpgrade,
       .IsReady = &CanTrainForStar,
       .Steps = {{.GuideText = "label_guide_upgrade_2",
                  .TextPosOffset = {0, -600},
                  .HasTarget = false},
                 {.GuideText = "label_guide_upgrade_3",
                  .TextPosOffset = {0, -600},
                  .ClickAnyClose = true,
                  .TextPosIgnoreTrs = true}}},
      {.Type = Type::ItemRocket,
       .IsReady = &Has<core::ResType::ItemRocket>,
       .Steps = {{.GuideText = "label_guide_rocket",
                  .BgTransparent = true,
                  .TextPosIgnoreTrs = true,
                  .ClosesAtFinish = true}}},
      {.Type = Type::ItemGoldWhistle,
       .IsReady = &Has<core::ResType::ItemGoldWhistle>,
       .Steps = {{.GuideText = "label_guide_gold_whistle_1",
                  .TextPosOffset = {0, -220},
                  .TextPosIgnoreTrs = true},
                 {.GuideText = "label_guide_gold_whistle_2",
                  .TextPosOffset = {0, -220},
                  .ClickAnyClose = true,
                  .TextPosIgnoreTrs = true},
                 {.BgTransparent = true, .ClickAnyClose = true}}},
      {.Type = Type::IntroductionBp,
       .Start = &Introduce<&GameIntroductionTool::ShowBpIntroduction>},
      {.Type = Type::IntroductionStarRace,
       .Start = &Introduce<&GameIntroductionTool::ShowStarRaceIntroduction>},
      {.Type = Type::IntroductionRelayRace,
       .Start = &Introduce<&GameIntroductionTool::ShowRelayRaceIntroduction>},
      {.Type = Type::IntroductionTimeRace,
       .Start = &Introduce<&GameIntroductionTool::ShowTimeRaceIntroduction>},
      {.Type = Type::IntroductionArenaRace,
       .Start = &Introduce<&GameIntroductionTool::ShowArenaRaceIntroduction>},
  };
}

}  // namespace racer::progression
