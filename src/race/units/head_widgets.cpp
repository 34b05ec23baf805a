/*
 * Animates the widgets that float over athletes: a power number that grows and shrinks, and a
 * skill bar with a rolling count of uses. For the bar, Setup has to run first, since it records
 * the rest positions that the animations return to. SetTimeDown stores the latest counts, and
 * ShowPlayerSlider and HidePlayerSlider turn the difference from the count on display into motion.
 * Separate flags track whether the skill runs, whether the bar is visible and whether it is fading
 * out.
 */
#include "race/units/head_widgets.h"

#include "athletes/traits/athlete_trait_tip.h"
#include "core/kits/collection_kit.h"
#include "engine/data/assets.h"
#include "engine/scene/copy.h"
#include "net/config/boot_config_manager.h"

namespace racer::race {

RACER_COMPONENT(AthletePowerTip);
RACER_COMPONENT(AthleteSkillSliderTip);
RACER_COMPONENT(AthleteUnitTip);

using engine::Tween;
using engine::Vector3;
using engine::WorldText;

namespace {

constexpr float PowerScale = 1.5f, PowerSeconds = 0.3f;
constexpr int ParrotModel = 402;
constexpr float parrotYEx = 1.2f;  // extra height, because the parrot flies during its skill
constexpr float timeDownDuration = 0.3f, playerSliderFadeTime = 0.2f, TimeDownStep = 0.2f;

Tween FadeText(WorldText& text, float alpha, float seconds) {
  return Tween::To(
      text, [&text] { return text.GetColor().a; },
      [&text](float value) { text.SetColor(text.GetColor().WithAlpha(value)); }, alpha, seconds);
}

}  // namespace

// A power of 0 or less keeps the old number, and a negative level keeps the old icon.
void AthletePowerTip::ShowPower(int power, int powerLv, float scale) {
  if (power > 0) powerText->SetText(std::to_string(power));
  if (powerLv >= 0) {
    const auto& levels = net::BootConfigManager::Animal->PowerLvRangeCfg;
    powerLvIcon->sprite = engine::FindAsset<engine::Sprite>(
        core::CollectionKit::GetElementSafe(levels, powerLv).Icon);
  }
  GetTransform().SetLocalScale(scale);
  GetObject().SetActive(true);
}

void AthletePowerTip::ShowPowerAnim() {
  if (std::exchange(showing, true)) return;
  GetTransform().SetLocalScale(0);
  GetObject().SetActive(true);
  // A hide that is still running would shrink the tip and then deactivate it, so it is stopped
  // before the growth starts.
  powerAnim.Kill();
  powerAnim = Tween::Scale(*this, PowerScale, PowerSeconds).SetDelay(PowerSeconds);
}

void AthletePowerTip::HidePower(bool immediately) {
  if (!std::exchange(showing, false)) return;
  // Also stops a show that is still waiting out its delay, which would otherwise grow the tip
  // again.
  powerAnim.Kill();
  if (immediately) return GetObject().SetActive(false);
  powerAnim =
      Tween::Scale(*this, 0, PowerSeconds).OnComplete([this] { GetObject().SetActive(false); });
}

void AthleteSkillSliderTip::Setup() {
  timeDownDefaultY = timeDownText->GetTransform().GetLocalPosition().y;
  normalSliderPos = playerSlider->GetTransform().GetLocalPosition();
  sliderRenderers.clear();
  for (auto* part : playerSlider->GetComponentsInChildren<engine::SpriteRenderer>(true)) {
    sliderRenderers.push_back(part);
  }
}

void AthleteSkillSliderTip::OnDestroyed() {
  for (Tween* tween : {&sliderShowAni, &sliderCloseAni, &timeDownAni}) tween->Kill();
}

void AthleteSkillSliderTip::SetTimeDown(int times, int exTimes) {
  timeDown = times;
  exTimeDown = exTimes;
  // Later calls leave the shown count alone, so that ShowPlayerSlider can compare old and new. A
  // first call with 2 uses left during an active skill gives 3.
  if (lastTimeDown != -1) return;
  // Adds the use that is in progress, because the server has already subtracted it.
  lastTimeDown = GetAllTimes() + (playerSliderShowing ? 1 : 0);
  lastExTimeDown = exTimes;
}

void AthleteSkillSliderTip::ShowPlayerSlider(float progress) {
  playerSliderShowing = true;
  const float raise = ModelId == ParrotModel ? parrotYEx : 0;
  playerSlider->GetTransform().SetLocalPosition(normalSliderPos + Vector3(0, raise, 0));
  playerSlider->SetSlider(progress);
  // Uses were gained since the count was last shown, say from 2 to 3, so the number rolls up even
  // while the bar is visible.
  if (lastTimeDown >= 0 && lastTimeDown < GetAllTimes()) {
    UpTimeDown();
    lastExTimeDown = exTimeDown;
  }
  // A call during the fade-out brings the bar back, so it has to pass through the whole setup
  // below again.
  if (std::exchange(timeDownHide, false)) playerSliderShow = false;
  if (playerSliderShow || lastTimeDown == -1) return;

  // Has to be computed before the shown counts are overwritten. Going from 3 to 2 with no extra
  // uses before or after gives the normal color, while spending the last extra use still gives the
  // other one.
  timeDownAdd = GetAllTimes() >= lastTimeDown || exTimeDown >= 1 || exTimeDown < lastExTimeDown;
  lastTimeDown = GetAllTimes();
  lastExTimeDown = exTimeDown;
  timeDownText->SetText(std::to_string(lastTimeDown));
  engine::Color color = GetTextColor(timeDownAdd);
  color.a = timeDownText->GetColor().a;
  timeDownText->SetColor(color);
  timeDownText->GetObject().SetActive(true);

  // The callback that would destroy the copy made by HidePlayerSlider is lost when its tween is
  // killed on the next line.
  engine::Destroy(newTextObj);
  for (Tween* tween : {&timeDownAni, &sliderShowAni, &sliderCloseAni}) tween->Kill();
  playerSliderShow = true;
  Vector3 place = timeDownText->GetTransform().GetLocalPosition();
  place.y = timeDownDefaultY;
  timeDownText->GetTransform().SetLocalPosition(place);
  sliderShowAni = Tween::Run(*this, color.a, 1.0f, playerSliderFadeTime,
                             [this](float alpha) { SetSliderFade(alpha); });
  playerSlider->GetObject().SetActive(true);
}

void AthleteSkillSliderTip::UpTimeDown() {
  // A copy carries the old number up and out, while the real text takes the new number and rises
  // into place from TimeDownStep below.
  WorldText& old = CopyText(lastTimeDown, 1, timeDownDefaultY);
  Tween::LocalMoveY(old, timeDownDefaultY + TimeDownStep, timeDownDuration);
  FadeText(old, 0, timeDownDuration).OnComplete([&old] { engine::Destroy(&old.GetObject()); });

  lastTimeDown = GetAllTimes();
  timeDownText->SetText(std::to_string(lastTimeDown));
  timeDownText->SetColor(GetTextColor(true));
  Vector3 place = timeDownText->GetTransform().GetLocalPosition();
  place.y = timeDownDefaultY - TimeDownStep;
  timeDownText->GetTransform().SetLocalPosition(place);
  sliderShowAni.Kill();
  sliderShowAni = engine::Sequence(*this)
                      .Append(Tween::LocalMoveY(*timeDownText, timeDownDefaultY, timeDownDuration))
                      .Append(Tween::Run(*this, timeDownText->GetColor().a, 1.0f, timeDownDuration,
                                         [this](float alpha) { SetSliderFade(alpha); }));
}

void AthleteSkillSliderTip::HidePlayerSlider() {
  playerSliderShowing = false;
  // Stays true until ShowPlayerSlider resets it, so repeated calls do not restart the animation.
  if (std::exchange(timeDownHide, true)) return;
  // Nothing to fade out: no use was left, or the bar was never shown.
  if (lastTimeDown == 0 || !playerSliderShow) return DoHidePlayerSlider();
  // Rolls the opposite way to UpTimeDown: with 3 shown, the 3 sinks and fades while a copy with 2
  // comes down from above. The roll takes 0.3 s, the pause 0.3 s and the fade in HideSliderAnim
  // 0.2 s.
  WorldText& next = CopyText(lastTimeDown - 1, 0, timeDownDefaultY + TimeDownStep);
  newTextObj = &next.GetObject();
  sliderShowAni.Kill();
  sliderCloseAni.Kill(true);
  timeDownAni.Kill(true);
  const auto down =
      Tween::LocalMoveY(*timeDownText, timeDownDefaultY - TimeDownStep, timeDownDuration);
  timeDownAni = engine::Sequence(*this)
                    .Append(down)
                    .Join(FadeText(*timeDownText, 0, timeDownDuration))
                    .Join(FadeText(next, 1, timeDownDuration))
                    .Join(Tween::LocalMoveY(next, timeDownDefaultY, timeDownDuration))
                    .AppendInterval(timeDownDuration)
                    .AppendCallback([this, copy = engine::Ref(&next)] { HideSliderAnim(copy); });
}

void AthleteSkillSliderTip::HideSliderAnim(engine::Ref<WorldText> copy) {
  timeDownText->GetObject().SetActive(false);
  sliderCloseAni = Tween::Run(*this, 1.0f, 0.0f, playerSliderFadeTime, [this, copy](float alpha) {
                     SetSliderFade(alpha);
                     if (copy) copy->SetColor(GetTextColor(false).WithAlpha(alpha));
                   }).OnComplete([this, copy] {
    if (copy) engine::Destroy(&copy->GetObject());
    DoHidePlayerSlider();
  });
}

void AthleteSkillSliderTip::DoHidePlayerSlider() {
  playerSlider->GetObject().SetActive(false);
  timeDownText->GetObject().SetActive(false);
  playerSlider->GetTransform().SetLocalPosition(normalSliderPos);
  // Without the limit, a count of 0 would turn into -1.
  timeDownText->SetText(std::to_string(std::max(0, lastTimeDown - 1)));
  playerSliderShow = false;
}

void AthleteSkillSliderTip::SetSliderFade(float alpha) {
  for (const auto& part : sliderRenderers) {
    if (part) part->color.a = alpha;
  }
  timeDownText->SetColor(timeDownText->GetColor().WithAlpha(alpha));
}

WorldText& AthleteSkillSliderTip::CopyText(int shownTimes, float alpha, float height) {
  WorldText& copy = engine::Instantiate(*timeDownText, timeDownText->GetObject().GetParent());
  copy.GetObject().SetActive(true);
  copy.SetText(std::to_string(shownTimes));
  copy.SetColor(GetTextColor(false).WithAlpha(alpha));
  Vector3 place = timeDownText->GetTransform().GetLocalPosition();
  place.y = height;
  copy.GetTransform().SetLocalPosition(place);
  return copy;
}

engine::Color AthleteSkillSliderTip::GetTextColor(bool isAdded) const {
  // `isAdded` serves as the index: false is 0, the normal color, and true is 1.
  return timeDownColor.empty() ? engine::Color()
                               : core::CollectionKit::GetElementSafe(timeDownColor, isAdded);
}

}  // namespace racer::race
