/*
 * Draws the background of the career road, with its coloured bands, progress bar and flying
 * trophies. CareerRoadBg::Setup builds the bands and passes the view model on to the slider, which
 * needs it to turn an amount into a position; so Setup comes before SetExp and SmoothScrollTo.
 * SetExp jumps to a value. SmoothScrollTo first lets trophies fly on a gain, then moves the bar
 * and counts the number. Both kill sliderAnimSeq first, so two bar animations never compete.
 */
#include "progression/career_road/career_road_bg.h"

#include "core/kits/collection_kit.h"
#include "core/kits/string_kit.h"
#include "core/platform/vibration.h"
#include "engine/scene/copy.h"

namespace racer::progression {

using engine::Ease;
using engine::Random;
using engine::Tween;

RACER_COMPONENT(CareerRoadTrophyAnim);
RACER_COMPONENT(CareerRoadBgSlider);
RACER_COMPONENT(CareerRoadBg);

void CareerRoadTrophyAnim::PlayAnim(std::int32_t trophyCount) {
  // One item flies for every two trophies, within the limits. With limits of 3 and 20, a gain of
  // 30 gives 15 items, a gain of 2 gives 3, and a gain of 100 gives 20.
  const int count = std::max(std::min(trophyCount / 2, maxItemCount), minItemCount);
  for (int i = 0; i < count; ++i) Fly(i);
}

void CareerRoadTrophyAnim::Fly(int number) {
  Random& random = Random::Shared();
  const BezierPathData path = core::CollectionKit::GetRandomValue(bezierPath);
  std::vector<engine::Vector3> points;
  // The positions are read at launch, so an item keeps its path even if the points move later.
  for (const auto& point : path.BezierPathList) points.push_back(point->GetPosition());
  auto& item = engine::Instantiate(*animItemPre, trophyContent.Get());
  auto& group = item.Require<engine::CanvasGroup>();
  item.GetTransform().SetPosition(path.StartPoint->GetPosition());
  item.GetTransform().SetLocalScale(random.Range(0.5f, 1.0f));
  item.GetTransform().SetLocalEuler({0, 0, random.Range(0.0f, 360.0f)});
  group.SetAlpha(0);
  // Staggers the items: with itemInternal 0.05, item 3 starts after 0.15 seconds.
  const float start = itemInternal * static_cast<float>(number);
  const float show = itemShowTime * random.Range(0.8f, 1.2f);
  const float hide = itemHideTime * random.Range(0.8f, 1.2f);
  // Timed so that the item vanishes just as it arrives. With animDuration 1 and hide 0.3, it
  // begins to shrink 0.7 seconds after its start.
  const float leave = start + animDuration - hide;
  engine::Sequence(group)
      .Insert(start,
              Tween::MoveAlong(item, std::move(points), animDuration).SetEase(Ease::InOutSine))
      .Insert(start,
              Tween::LocalRotateThrough(item, {0, 0, random.Range(0.0f, 360.0f)}, animDuration))
      .Insert(start, Tween::Fade(group, 1, show).SetEase(Ease::InSine))
      .Insert(leave, Tween::Scale(item, 0, hide).SetEase(Ease::InSine))
      .Insert(leave, Tween::Fade(group, 0, hide).SetEase(Ease::InSine))
      .OnComplete([flown = engine::Ref(&item)] { engine::Destroy(flown); });
}

void CareerRoadTrophyAnim::PlayVibrateSeq() {
  constexpr int Pulses = 5;
  // Runs as a sequence of its own, so the bar doesn't wait for the pulses.
  Tween pulses = engine::Sequence(*this);
  for (int i = 0; i < Pulses; ++i) {
    pulses.AppendCallback([] { core::PlatformVibration::Vibrate(50, core::ImpactStyle::Rigid); });
    pulses.AppendInterval(0.2f);
  }
}

void CareerRoadBgSlider::Setup(const CareerRoadBgVm& vm) {
  roadBgVm = vm;
  slider->GetRect().SetAnchoredY(vm.GetSliderStart());
  slider->SetMaxSize(vm.GetSliderSize());
}

void CareerRoadBgSlider::ShowValue(float value) {
  slider->SetValue(value);
  runner->SetAnchoredY(roadBgVm.GetSliderStart() + roadBgVm.GetSliderSize() * value);
}

void CareerRoadBgSlider::ShowExp(std::int32_t exp) {
  for (const auto& text : {expText, countText}) text->SetText(core::StringKit::NumberStr(exp));
}

void CareerRoadBgSlider::SetExp(std::int32_t exp) {
  currentExp = exp;
  sliderAnimSeq.Kill();
  ShowExp(exp);
  ShowValue(roadBgVm.CalSliderValue(exp));
}

void CareerRoadBgSlider::SmoothScrollTo(std::int32_t exp, float animDelay, float duration,
                                        std::function<void()> onComplete) {
  // Nothing is animated if the amount is unchanged, and onComplete isn't called in that case.
  if (exp == currentExp) return;
  // The target is stored at once, not when the animation ends. If a move from 100 to 160 is
  // interrupted by one to 200, the second gain counts as 40.
  const std::int32_t before = std::exchange(currentExp, exp);
  sliderAnimSeq.Kill();
  sliderAnimSeq = engine::Sequence(*this).AppendInterval(animDelay);
  const bool isGain = before < exp;
  if (isGain) {
    sliderAnimSeq.AppendCallback([this, gain = exp - before] { trophyAnim->PlayAnim(gain); });
    // Holds the bar back until the trophies have had their time to fly.
    sliderAnimSeq.AppendInterval(trophyAnim->GetAnimDuration());
    sliderAnimSeq.AppendCallback([this] {
      trophyAnim->PlayVibrateSeq();
      figure->SetTrigger("Run");
    });
  }
  sliderAnimSeq.Append(Tween::To(
      *this, [this] { return slider->GetValue(); }, [this](float value) { ShowValue(value); },
      roadBgVm.CalSliderValue(exp), duration));
  // Joined to the bar's tween with the same duration, so that number and bar arrive together.
  sliderAnimSeq.Join(
      Tween::Run(*this, before, exp, duration, [this](std::int32_t value) { ShowExp(value); }));
  sliderAnimSeq.OnComplete([this, isGain, onComplete = std::move(onComplete)] {
    if (isGain) figure->SetTrigger("Victory");
    if (onComplete) onComplete();
  });
}

void CareerRoadBg::Setup(const CareerRoadBgVm& vm) {
  constexpr float Beyond = 2000;  // extra length at both ends of the road, for overscrolling
  frontRect->SetHeight(vm.TotalHeight);
  // Loops over a copy, because destroying a child may change the list of children.
  for (engine::SceneObject* old : std::vector(itemRoot->GetChildren())) engine::Destroy(old);
  for (const CareerRoadBgVm::Band& band : vm.ColorRangeList) {
    // The ends are recognised by address, so band has to stay a reference. A first band at 0 with
    // height 500 starts at -2000 and is 2500 high; a single band is extended at both ends.
    const float below = &band == &vm.ColorRangeList.front() ? Beyond : 0;
    const float above = &band == &vm.ColorRangeList.back() ? Beyond : 0;
    engine::SceneObject& fill = engine::Instantiate(*itemPre, itemRoot.Get());
    fill.GetRect()->SetAnchoredY(band.AnchorY - below);
    fill.GetRect()->SetHeight(band.Height + below + above);
    const auto paint = [&](const char* area, const std::string& color) {
      const engine::SceneObject* const object = fill.Find(area);
      engine::Ref(object ? object->GetComponent<engine::Shape>() : nullptr)->SetFill(color);
    };
    paint("darkArea", band.ColorCfg->DarkAreaColor);
    paint("lightArea", band.ColorCfg->LightAreaColor);
  }
  bgSlider->Setup(vm);
}

// Copies the list's scroll position late in the frame, so that scrolling done earlier in the same
// frame is included and the road doesn't lag behind.
void CareerRoadBg::OnLateUpdate() { frontRect->SetAnchoredY(listContent->GetAnchoredPosition().y); }

}  // namespace racer::progression
