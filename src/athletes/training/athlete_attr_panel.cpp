#include "athletes/training/athlete_attr_panel.h"

#include "core/audio/audio_controller.h"
#include "core/dialog/tips_dialog.h"
#include "engine/effects/particle_system.h"
#include "engine/text/icon.h"
#include "engine/text/text.h"
#include "engine/ui/canvas_group.h"
#include "engine/ui/shape.h"
#include "net/push/map_entries.h"
#include "roster/athletes/athlete_utils.h"
#include "ui/widgets/wrapped_slider.h"

namespace racer::athletes {

using core::AudioConstant;
using core::AudioController;
using engine::Ease;
using engine::Sequence;
using engine::Tween;
using roster::AthleteAttrType;
using roster::AthleteUtils;

RACER_COMPONENT(AthleteAttrItem);
RACER_COMPONENT(AthleteAttrPanel);

namespace {

constexpr float Step = 0.2f;  // seconds per movement, and between the starts of two rows

struct AttrLook {
  const char *icon, *bar;
};
constexpr std::array<AttrLook, 4> looks{
    AttrLook{"speed", "bar sky"}, AttrLook{"power", "bar track"}, AttrLook{"stamina", "bar grass"},
    AttrLook{"intelligence", "bar grape"}};
constexpr int Kinds = static_cast<int>(looks.size());

std::string GetGradeIcon(std::int32_t value) {
  const net::StatsRangeCfg* range = AthleteUtils::GetStatsRangeCfg(value);
  return range ? range->Icon : std::string();
}

// The progress of the value within its range, from 0 to 1. Always 1 in the last range.
float GetProgress(std::int32_t value) {
  const net::StatsRangeCfg* range = AthleteUtils::GetStatsRangeCfg(value);
  if (!range || range->End <= range->Start) return 1;
  return static_cast<float>(value - range->Start) / static_cast<float>(range->End - range->Start);
}

std::int32_t GetValue(const google::protobuf::RepeatedPtrField<pb::Int32Entry>& map,
                      AthleteAttrType type) {
  const auto entries = net::UniqueEntries(map);
  const auto entry = entries.find(static_cast<std::int32_t>(type));
  return entry == entries.end() ? 0 : entry->second->value();
}

}  // namespace

void AthleteAttrItem::OnCreated() {
  upMarkFinalPos = upMarkCanvas->GetRect().GetAnchoredPosition();
}

void AthleteAttrItem::Setup(AthleteAttrType attrType, std::int32_t value) {
  AttrType = attrType;
  const AttrLook& look = looks.at(static_cast<std::size_t>(attrType) - 1);
  icon->SetIcon(look.icon);
  dynamic_cast<engine::Shape&>(*bar->fillImage).SetStyle(look.bar);
  nameText->SetText(AthleteUtils::GetName(attrType));
  if (rest) {
    nameText->SetColor(rest->name);
    valueText->SetColor(rest->value);
    bgImg->SetColor(rest->ground);
  }
  upMarkCanvas->SetAlpha(0);
  levelImg->SetIcon(GetGradeIcon(value));
  levelImg->GetTransform().SetLocalEuler({0, 0, 0});
  content->SetLocalScale(1);
  content->SetAnchoredX(0);
  bar->SetValue(GetProgress(value));
  ShowValue(value);
}

void AthleteAttrItem::ShowValue(std::int32_t value) {
  valueText->SetText(std::to_string(value / 100));
}

const AthleteAttrItem::Colors& AthleteAttrItem::GetRestColors() {
  if (!rest) rest = {nameText->GetColor(), valueText->GetColor(), bgImg->GetColor()};
  return *rest;
}

Tween AthleteAttrItem::PrepareAnim() {
  GetRestColors();
  nameText->SetColor({});
  valueText->SetColor({});
  Tween flicker = Sequence(*this);
  for (const AttrItemAnimData& grade : animData) {
    flicker.Append(Tween::Tint(*bgImg, grade.BgPrepareColor, 0.15f));
  }
  return flicker.SetLoops(engine::Endless);
}

Tween AthleteAttrItem::ReadyAnim(int upPoint, std::int32_t upValue, std::int32_t finalValue) {
  const int grade = std::clamp(upPoint, 1, static_cast<int>(animData.size()));
  const AttrItemAnimData& look = animData.at(grade - 1);
  engine::RectTransform& mark = upMarkCanvas->GetRect();
  upMarkCanvas->SetAlpha(0);
  upMarkImg->SetFill(look.UpMarkSprite);
  upValueText->SetFace(look.UpMarkSprite);
  upValueText->SetText(fmt::format("+{}", upValue / 100));
  mark.SetAnchoredPosition(upMarkFinalPos + engine::Vector2(look.UpMarkStartX, 0));

  Tween result = Sequence(*this);
  result.AppendCallback([this, grade, finalValue] {
    const AttrItemAnimData& data = animData[grade - 1];
    if (data.UpMarkParticle) data.UpMarkParticle->Restart();
    ShowValue(finalValue);
    nameText->SetColor(GetRestColors().name);
    valueText->SetColor(data.TextReadyColor);
    const auto& sounds = AudioConstant::SFXAthleteLvUp;
    AudioController::PlayShotWithLoad(sounds[std::min<std::size_t>(grade, sounds.size()) - 1]);
  });
  result.AppendInterval(0.1f)
      .Append(Tween::Tint(*bgImg, look.BgReadyColor, Step))
      .Join(Tween::AnchoredMove(mark, upMarkFinalPos, Step).SetEase(Ease::OutBack))
      .Join(Tween::Fade(*upMarkCanvas, 1, Step))
      .Join(Tween::To(
          *this, [this] { return bar->GetValue(); }, [this](float value) { bar->SetValue(value); },
          GetProgress(finalValue), Step))
      .Join(Sequence()
                .Append(Tween::Scale(*content, 1.1f, Step).SetEase(Ease::OutBack))
                .Append(Tween::Scale(*content, 1, Step).SetEase(Ease::OutBack)));
  const std::string icon = GetGradeIcon(finalValue);
  if (icon != GetGradeIcon(finalValue - upValue)) result.Join(LevelAnim(icon));
  if (grade == std::ssize(animData)) {
    result.Join(Sequence()
                    .Append(Tween::AnchoredMoveX(*content, -30, Step).SetEase(Ease::OutBack))
                    .Append(Tween::AnchoredMoveX(*content, 0, Step).SetEase(Ease::OutBack)));
  }
  return result;
}

Tween AthleteAttrItem::LevelAnim(const std::string& icon) {
  return Sequence(*this)
      .AppendCallback([this] { levelParticle->Restart(); })
      .Append(Tween::Scale(*levelImg, 1.2f, Step))
      .Append(Tween::LocalRotate(*levelImg, {0, -90, 0}, Step))
      .AppendCallback([this, icon] { levelImg->SetIcon(icon); })
      .Append(Tween::LocalRotate(*levelImg, {0, 0, 0}, Step))
      .Append(Tween::Scale(*levelImg, 1, Step));
}

Tween AthleteAttrItem::CompleteAnim() {
  const float away = animData.empty() ? 0 : animData.front().UpMarkStartX;
  const Colors& colors = GetRestColors();
  return Sequence(*this)
      .Append(Tween::Tint(*bgImg, colors.ground, Step))
      .Join(Tween::Tint(*nameText, colors.name, Step))
      .Join(Tween::Tint(*valueText, colors.value, Step))
      .Join(Tween::AnchoredMoveX(*upMarkCanvas, upMarkFinalPos.x + away, Step))
      .Join(Tween::Fade(*upMarkCanvas, 0, Step));
}

void AthleteAttrItem::OnClick() { core::TipsDialog::ShowDialog(AthleteUtils::GetDesc(AttrType)); }

void AthleteAttrPanel::CreateAttr(const roster::AthleteBasicInfo& basicInfo) {
  ClearAnim();
  if (!itemPool) itemPool.emplace(itemPerf);
  std::map<std::int32_t, std::int32_t> stats(basicInfo.StatsCurrMap.begin(),
                                             basicInfo.StatsCurrMap.end());
  // Ignores stats that this version does not know, because a newer server may send them.
  std::erase_if(stats, [](const auto& stat) { return stat.first < 1 || stat.first > Kinds; });
  const auto rows = itemPool->InstantiateAll(static_cast<int>(stats.size()), *itemParent);
  auto row = rows.begin();
  for (const auto& [type, value] : stats) {
    (*row++)->Setup(static_cast<AthleteAttrType>(type), value);
  }
}

void AthleteAttrPanel::ShowPrepareAnim(float animTimeScale) {
  StopPrepare();
  completeSeq.Complete();
  seqTimeScale = animTimeScale;
  for (AthleteAttrItem* row : itemPool->GetAllActivationItem()) {
    prepareSeq.push_back(row->PrepareAnim().SetTimeScale(seqTimeScale));
  }
  AudioController::PlayShotWithLoad(AudioConstant::SFXAthleteLvUpStart);
}

void AthleteAttrPanel::ShowReadyAnim(const pb::AthleteUpgradeLvResp& resp,
                                     std::function<void()> onPointComplete) {
  readySeq.Kill();
  readySeq = Sequence(*this);
  const Tween first = prepareSeq.empty() ? Tween() : prepareSeq.front();
  if (first && first.GetCompletedLoops() < 1) readySeq.AppendInterval(first.GetLoopDuration());
  readySeq.AppendCallback([this] { completeSeq.Kill(); });
  const float start = readySeq.GetDuration();
  const auto rows = itemPool->GetAllActivationItem();
  for (std::size_t i = 0; i < rows.size(); ++i) {
    const AthleteAttrType type = rows[i]->GetAttrType();
    const float at = start + static_cast<float>(i) * Step;
    readySeq.InsertCallback(at, [this, i] {
      if (i < prepareSeq.size()) prepareSeq[i].Kill();
    });
    readySeq.Insert(at, rows[i]->ReadyAnim(GetValue(resp.upstatslvmap(), type),
                                           GetValue(resp.upstatsvaluemap(), type),
                                           GetValue(resp.resvaluemap(), type)));
  }
  readySeq
      .AppendCallback([onPointComplete = std::move(onPointComplete)] {
        AudioController::PlayShotWithLoad(AudioConstant::SFXAthleteLvUpEnd);
        if (onPointComplete) onPointComplete();
      })
      .AppendInterval(1.5f)
      .AppendCallback([this] { ShowCompleteAnim(); })
      .SetTimeScale(seqTimeScale);
}

void AthleteAttrPanel::ShowCompleteAnim() {
  if (completeSeq || IsPreparing()) return;
  readySeq.Kill();
  completeSeq = Sequence(*this).SetTimeScale(seqTimeScale);
  for (AthleteAttrItem* row : itemPool->GetAllActivationItem()) {
    completeSeq.Join(row->CompleteAnim());
  }
}

void AthleteAttrPanel::CancelPrepareAnim() {
  StopPrepare();
  ShowCompleteAnim();
}

void AthleteAttrPanel::StopPrepare() {
  for (Tween& row : prepareSeq) row.Kill();
  prepareSeq.clear();
}

void AthleteAttrPanel::ClearAnim() {
  StopPrepare();
  readySeq.Kill();
  completeSeq.Kill();
}

}  // namespace racer::athletes
