#include "athletes/roster/athlete_skill_panel.h"

#include "core/services/context.h"
#include "engine/base/find_value.h"
#include "engine/data/localisation.h"
#include "engine/text/icon.h"
#include "engine/text/language_rules.h"
#include "engine/text/text.h"
#include "engine/ui/shape.h"
#include "net/config/boot_config_manager.h"
#include "roster/athletes/athlete.h"
#include "roster/athletes/athlete_utils.h"

namespace racer::athletes {

using engine::Ease;
using engine::Localise;
using engine::Tween;
using roster::AthleteUtils;

RACER_COMPONENT(AthleteSkillDetailItem);
RACER_COMPONENT(AthleteSkillPanel);
RACER_COMPONENT(AthletePanelMini);

namespace {

std::int32_t GetEffect(const net::SkillLvInfo& level) {
  return level.EffectList.empty() ? 0 : level.EffectList.front().EffectValue;
}

}  // namespace

void AthleteSkillDetailItem::SetValue(const std::string& value) { skillValueText->SetText(value); }

void AthleteSkillDetailItem::ShowValueAdd(const std::string& added) {
  grow.Kill();
  shiny->SetActive(true);
  textBg->SetColor(textBgColor.at(1));
  skillValueAddText->GetObject().SetActive(true);
  skillValueAddText->SetText(added);
  skillValueAddText->GetTransform().SetLocalScale(0);
  grow = Tween::Scale(*skillValueAddText, 1, 0.8f).SetEase(Ease::InOutBack);
}

void AthleteSkillDetailItem::DisableValueAdd() {
  grow.Kill();
  shiny->SetActive(false);
  textBg->SetColor(textBgColor.at(0));
  skillValueAddText->GetObject().SetActive(false);
}

void AthleteSkillPanel::Setup(const roster::AthleteInfo& athlete) {
  DisableValueAdd();
  if (athlete.Skills.empty()) return;
  const auto& [id, lv] = athlete.Skills.front();
  if (const net::SkillInfoCfg* skill = AthleteUtils::GetSkillCfg(id)) {
    skillName->SetText(Localise(skill->NameTerm));
    if (skillDes) skillDes->SetText(Localise(skill->DescTerm));
    if (skillIcon) skillIcon->SetIcon(AthleteUtils::GetSkillIcon(*skill));
  }
  skillLv->SetText(fmt::format("Lv.{}", lv));
  const net::SkillLvInfo* level = AthleteUtils::GetSkillLvInfo(id, lv);
  if (!level || !speedItem) return;
  speedItem->SetValue(fmt::format("{}%", GetEffect(*level)));
  timesItem->SetValue(std::to_string(level->EffectCnt));
  durationItem->SetValue(engine::Format("{0:0.##}s", level->EffectTime));
}

void AthleteSkillPanel::ShowValueAdd(const roster::AthleteInfo& athlete) {
  DisableValueAdd();
  if (athlete.Skills.empty()) return;
  const auto& [id, lv] = athlete.Skills.front();
  const net::SkillLvInfo* now = AthleteUtils::GetSkillLvInfo(id, lv);
  const net::SkillLvInfo* before = AthleteUtils::GetSkillLvInfo(id, lv - 1);
  if (!now || !before) return;
  upIcon->GetObject().SetActive(true);
  upAnim = Tween::LocalMoveY(*upIcon, upIcon->GetLocalPosition().y - 6, 0.3f)
               .SetEase(Ease::OutCubic)
               .SetLoops(engine::Endless, engine::LoopType::BackAndForth);
  if (const int more = GetEffect(*now) - GetEffect(*before)) {
    speedItem->ShowValueAdd(fmt::format("+{}%", more));
  }
  if (const int more = now->EffectCnt - before->EffectCnt) {
    timesItem->ShowValueAdd(fmt::format("+{}", more));
  }
  if (!engine::Approximately(now->EffectTime, before->EffectTime)) {
    durationItem->ShowValueAdd(engine::Format("+{0:0.##}s", now->EffectTime - before->EffectTime));
  }
}

void AthleteSkillPanel::DisableValueAdd() {
  upAnim.Rewind();
  upAnim.Kill();
  if (upIcon) upIcon->GetObject().SetActive(false);
  for (const auto& value : {speedItem, timesItem, durationItem}) {
    if (value) value->DisableValueAdd();
  }
}

void AthletePanelMini::ShowDetail(std::int32_t athId) {
  const auto athlete = core::Context::Services<roster::Athlete>().Find(athId);
  std::int32_t skillId = 0, lv = 1;
  if (athlete) {
    if (!athlete->Skills.empty()) {
      skillId = athlete->Skills.front().Id;
      lv = athlete->Skills.front().Lv;
    }
    LvText->SetText(fmt::format("Lv.{}", lv));
    nameText->SetText(athlete->GetDisplayName());
  } else {
    const auto& species = net::BootConfigManager::Animal->AnimalBasic;
    if (const auto* const found = engine::FindValue(species, athId)) skillId = found->NaturalSkill;
    nameText->SetText(engine::ToUpperCase(Localise("label_athlate")));
    toUpgradeText->SetText(engine::ToUpperCase(Localise("label_go_1")));
  }
  LvObj->SetActive(athlete != nullptr);
  btnObj->SetActive(!athlete);
  const net::SkillInfoCfg* skill = AthleteUtils::GetSkillCfg(skillId);
  skillNameText->SetText(skill ? Localise(skill->NameTerm) : "");
  skillDescText->SetText(skill ? Localise(skill->DescTerm) : "");
  const net::SkillLvInfo* level = AthleteUtils::GetSkillLvInfo(skillId, lv);
  speedValueText->SetText(level ? fmt::format("{} %", GetEffect(*level)) : "--");
  acceleraValueText->SetText(level ? engine::Format("{0:0.##} s", level->EffectTime) : "--");
  countValueText->SetText(level ? std::to_string(level->EffectCnt) : "--");
}

}  // namespace racer::athletes
