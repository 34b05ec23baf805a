/*
 * Turns progress states into bars with a moving fill, a formatted value and arrows, and shows a
 * rank beside a total. MatchStatsInfo creates a bar when a type first arrives and hands later
 * states of that type to the same bar. The bar applies its preset once. Each update then sets a
 * target for the fill, and OnUpdate moves the fill there over the following frames.
 */
#include "race/hud/match_stats.h"

#include "engine/data/format.h"
#include "engine/loop/time.h"
#include "engine/scene/copy.h"
#include "race/units/game_core_setting.h"
#include "ui/widgets/face.h"
#include "ui/widgets/wrapped_slider.h"

namespace racer::race {

using namespace engine;

RACER_COMPONENT(MatchProgressArrow);
RACER_COMPONENT(MatchProgressSlider);
RACER_COMPONENT(MatchStatsInfo);
RACER_COMPONENT(MatchStateRank);

void MatchProgressArrow::Setup(bool left) {
  const std::size_t look = left ? 0 : 1;
  arrowImg->SetColor(color.at(look));
  arrowImg->GetTransform().SetLocalEuler(rotation.at(look));
}

const MatchProgSliderPreset& MatchProgressSlider::FindPreset(int type) const {
  const auto found =
      std::ranges::find_if(presetArray, [&](const auto& preset) { return preset.Type == type; });
  // A type without a preset gets the first one. `at` throws if the array is empty, so a bar needs
  // at least one preset.
  return found == presetArray.end() ? presetArray.at(0) : *found;
}

void MatchProgressSlider::Setup(const response::ProgressState& progress) {
  const MatchProgSliderPreset& preset = FindPreset(progress.progresstype());
  iconImg->SetIcon(preset.Icon);
  ui::ApplyFace(slider->fillImage->GetObject(), preset.Face);
  // Has to be set before UpdateProgress, which formats the value with it.
  textFormat = preset.TextFormat.empty() ? "{0}" : preset.TextFormat;
  UpdateProgress(progress);
}

void MatchProgressSlider::UpdateProgress(const response::ProgressState& progress) {
  const float ratio = GetRatio(progress.progressvalue(), progress.progressmaxvalue());
  // A repeated ratio leaves the running movement alone. A new one starts from the value on screen,
  // so the fill does not jump.
  if (ratio != value.GetTarget()) {
    value.Start(slider->GetValue(), ratio, GameCoreSetting::FrameTimeSeconds());
  }
  SetProgressText(progress);
  UpdateArrow(progress.arrowtype());
}

void MatchProgressSlider::OnUpdate() {
  if (value.Advance(Time::Delta())) slider->SetValue(value.Get());
}

void MatchProgressSlider::SetProgressText(const response::ProgressState& progress) {
  constexpr int Fraction = 1;  // value type that is shown in percent
  // A value of 0.25 is shown as 25 for this value type, and as 0.25 for the others.
  const double shown = progress.progressvalue() * (progress.valuetype() == Fraction ? 100 : 1);
  slider->progressText->SetText(Format(textFormat, shown));
}

void MatchProgressSlider::UpdateArrow(int arrowType) {
  // The sign is the direction and the size is the count: -3 gives three falling arrows, -25 gives
  // ten. Clamping first also keeps std::abs from overflowing on the smallest int.
  const int count = std::abs(std::clamp(arrowType, -MaxArrows, MaxArrows));
  // The list only grows. Surplus arrows are hidden below and used again when the count rises.
  while (std::ssize(arrowList) < count) {
    arrowList.push_back(&Instantiate(*arrowPre, arrowParent.Get()));
  }
  for (int i = 0; i < std::ssize(arrowList); ++i) {
    if (i < count) arrowList[i]->Setup(arrowType < 0);
    arrowList[i]->GetObject().SetActive(i < count);
  }
}

void MatchStatsInfo::UpdateSlider(const response::ProgressState& progress) {
  const int type = progress.progresstype();
  const auto found = sliderDict.find(type);
  if (found != sliderDict.end()) return found->second->UpdateProgress(progress);
  if (type < 1) return;
  MatchProgressSlider& slider = Instantiate(*sliderPre, sliderParent.Get());
  slider.Setup(progress);
  const auto added = sliderDict.emplace(type, &slider).first;
  // Puts the bar at its place in the sorted map: if types 1 and 4 exist, type 3 gets index 1. This
  // relies on the bars being the first children of sliderParent.
  slider.GetObject().SetSiblingIndex(static_cast<int>(std::distance(sliderDict.begin(), added)));
}

void MatchStatsInfo::ClearSlider() {
  for (const auto& [type, slider] : sliderDict) {
    if (slider) Destroy(&slider->GetObject());
  }
  // Without this, UpdateSlider would still find the destroyed bars instead of creating new ones.
  sliderDict.clear();
}

void MatchStateRank::SetRank(int rank, int totalCount) {
  rankNumberText->SetText(std::to_string(std::max(rank, 0)));
  rankTotalText->SetText(Format("/{0}", totalCount));
}

}  // namespace racer::race
