/*
 * Draws one stage badge, with the stage taken either from a score or from a promotion. Slider and
 * text are both written in UpdateProgress, which is also the step function of the tween from
 * SliderAnimSeq, so they change together.
 */
#include "modes/arena/arena_stage_item.h"

#include "modes/arena/arena_util.h"
#include "progression/stages/stage_display_item.h"
#include "progression/stages/stage_promotion.h"

namespace racer::modes {

using progression::StagePromoVm;

RACER_COMPONENT(ArenaStageItem);

namespace {

// Whether this is the last stage, which has no upper limit.
bool IsOpen(const net::ArenaStageCfg& cfg) { return cfg.End < 1; }

}  // namespace

void ArenaStageItem::Setup(std::int32_t score, bool isShowSlider) {
  const net::ArenaStageCfg* cfg = ArenaUtil::GetStageByScore(score);
  // A score without a stage hides the object and keeps its old contents. A later call with a
  // matching score shows it again.
  GetObject().SetActive(cfg != nullptr);
  if (!cfg) return;
  SetStageIcon(*cfg);
  UpdateProgress(score, *cfg);
  // The flag affects only the slider, so progress text outside it stays visible.
  if (wrappedSlider) wrappedSlider->GetObject().SetActive(isShowSlider);
}

void ArenaStageItem::Setup(const StagePromoVm& promoVm, bool isShowSlider) {
  SetStageIcon(promoVm.BeforePromCfg);
  wrappedSlider->GetObject().SetActive(isShowSlider);
  if (isShowSlider) UpdateProgress(promoVm.BeforePromTrophy, promoVm.BeforePromCfg);
}

engine::Tween ArenaStageItem::SliderAnimSeq(const StagePromoVm& promoVm) {
  constexpr float Seconds = 8 / 30.0f;
  const std::int32_t before = promoVm.BeforePromTrophy, after = promoVm.AfterPromTrophy;
  const net::ArenaStageCfg& cfg = promoVm.AfterPromCfg;
  // The lambda holds its own copy of the row, because the tween runs on after promoVm may be gone.
  const auto show = [this, cfg](std::int32_t amount) { UpdateProgress(amount, cfg); };
  // A closed stage fills from its start: for 1000 to 1500 and a new score of 1040, it counts from
  // 1000 to 1040. An open stage counts from the old score.
  return engine::Tween::Run(*this, IsOpen(cfg) ? before : cfg.Start, after, Seconds, show);
}

void ArenaStageItem::SetStageIcon(const net::ArenaStageCfg& cfg) { stageIcon->Setup(cfg); }

void ArenaStageItem::SetProgressText(const std::string& text) {
  if (progressText) progressText->SetText(text);
}

void ArenaStageItem::UpdateProgress(std::int32_t amount, const net::ArenaStageCfg& cfg) {
  if (wrappedSlider) wrappedSlider->SetValue(StagePromoVm::GetProgress(amount, cfg));
  SetProgressText(IsOpen(cfg) ? std::to_string(amount) : fmt::format("{}/{}", amount, cfg.End));
}

}  // namespace racer::modes
