/*
 * Shows how much of a skill's duration is left and sets the mask that dims its icon. SetUp hides
 * the skill until its card activates it.
 */
#include "race/hud/match_state_skill.h"

#include "engine/text/icon.h"
#include "engine/ui/canvas_group.h"
#include "roster/athletes/athlete_utils.h"

namespace racer::race {

RACER_COMPONENT(MatchStateSkill);

void MatchStateSkill::SetUp(int skillId) {
  remainCd = -1;
  const net::SkillInfoCfg* skill = roster::AthleteUtils::GetSkillCfg(skillId);
  if (skill) skillIcon->SetIcon(roster::AthleteUtils::GetSkillIcon(*skill));
  GetObject().SetActive(false);
}

void MatchStateSkill::UpdateSkillSlide(float newRemainCd, float allCd) {
  constexpr float Dim = 0.4755f, FadeSeconds = 0.3f;
  remainCd = newRemainCd;
  // With 3 of 12 left the ratio is 0.25. A total of 0 is replaced by 1 to avoid a division by
  // zero.
  const float ratio = remainCd / (allCd == 0 ? 1 : allCd);
  skillSlider->SetAnchors({0, 0}, {1, engine::Clamp01(ratio)});
  const bool isUsed = ratio > 0;
  // Acts only on a change, since restarting the fade at each update would keep it from finishing.
  if (std::exchange(isDimmed, isUsed) == isUsed) return;
  fade.Kill();
  if (isUsed) {
    skillMask->SetAlpha(Dim);
  } else {
    fade = engine::Tween::Fade(*skillMask, 0, FadeSeconds);
  }
}

void MatchStateSkill::ChangeSkillMask(bool hide) { skillMask->GetObject().SetActive(!hide); }

}  // namespace racer::race
