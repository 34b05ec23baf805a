/*
 * Plays the result of an attempt to gain a star. Show builds one sequence, anim, step by step: the
 * title, then for a success the rows, the new stars and the counting numbers, and at the end the
 * step that allows the player to continue. The athlete's model arrives through a callback and runs
 * on its own sequence, animalAnim, so the two don't wait for each other. OnContinue closes the
 * dialog, shows any compensation and then calls OnClose.
 */
#include "athletes/training/athlete_upgrade_res_dialog.h"

#include "athletes/training/upgrade_res_scene.h"
#include "core/audio/audio_controller.h"
#include "economy/resources/res_anim_handler.h"
#include "engine/data/localisation.h"
#include "engine/effects/particle_system.h"
#include "engine/scene/copy.h"
#include "engine/text/icon.h"
#include "engine/text/text.h"
#include "engine/ui/canvas_group.h"
#include "net/config/boot_config_manager.h"
#include "roster/athletes/athlete_utils.h"
#include "roster/model/anim_hero_anim.h"
#include "roster/model/soldier_run_base.h"
#include "ui/items/reward_data_ext.h"

namespace racer::athletes {

using core::AudioConstant;
using core::AudioController;
using engine::Ease;
using engine::Tween;

RACER_COMPONENT(AttrUpgradeItem);
RACER_COMPONENT(AthleteUpgradeResDialog);

namespace {

constexpr float StartDelay = 0.8f, FadeTime = 0.4f;

struct Row {
  const char *name, *format;
};
// The index of a row is also the index of its number in Values. The fourth value, the grade, has
// no row and is drawn as icons in row 0.
constexpr std::array<Row, 3> rows{Row{"label_power_1", "{0}"},
                                  Row{"label_upgrade_stats_gain", "+{0}"},
                                  Row{"label_upgrade_skill_level", "Lv.{0}"}};

// The cast drops the fraction, so a grade going from 3 to 4 stays at 3 until the proportion
// reaches 1. Power going from 1868 to 1961 shows 1914 halfway.
int GetBetween(int from, int to, float proportion) {
  return static_cast<int>(static_cast<float>(from) + static_cast<float>(to - from) * proportion);
}

}  // namespace

// Levels below 0 hide the icon and skip the icon lookup, while 0 is a valid grade.
void AttrUpgradeItem::Setup(const std::string& name, const std::string& oldText,
                            const std::string& newText, int oldLevel, int newLevel) {
  fieldName->SetText(name);
  fieldOld->SetText(oldText);
  fieldNew->SetText(newText);
  const auto show = [](engine::Icon& grade, int level) {
    grade.GetObject().SetActive(level >= 0);
    if (level >= 0) grade.SetIcon(roster::AthleteUtils::GetPowerLvIcon(level));
  };
  show(*oldPowerLv, oldLevel);
  show(*newPowerLv, newLevel);
}

// The order matters. InitData creates the scene and the sequence that the later steps use, the
// rows must exist before SuccessAnim counts them up, and AllowToContinue must come last because it
// attaches to the end of the sequence.
void AthleteUpgradeResDialog::Show() {
  ShowBase();
  InitData();
  TitleAnim();
  scene->CreateAnimal(dialogContext.AthleteId, [this] { AfterCreate(); });
  attrPanel->GetObject().SetActive(IsSuccess());
  if (IsSuccess()) {
    SetSuccessAttr();
    SuccessAnim();
  }
  AllowToContinue();
}

void AthleteUpgradeResDialog::InitData() {
  bgCanvas->SetAlpha(0);
  scene = &engine::Instantiate(*scenePreb);
  anim = engine::Sequence(*this).SetDelay(StartDelay);
}

// The title stays hidden during the start delay, then appears at three times its size, shrinks to
// 0.74 and settles at 1 with a slight overshoot.
void AthleteUpgradeResDialog::TitleAnim() {
  for (const auto& other : titles) other->GetObject().SetActive(false);
  const auto title = titles.at(IsSuccess() ? 0 : 1);
  title->SetLocalScale(3);
  anim.AppendCallback([title] { title->GetObject().SetActive(true); })
      .Append(Tween::Scale(*title, 0.74f, 0.3f))
      .Append(Tween::Scale(*title, 1, 0.2f).SetEase(Ease::OutBack, 2));
}

// Divides by 100 in whole numbers, so a power of 186'800 becomes 1868. A star without a config
// entry gives 0 for the stat gain and the skill level.
AthleteUpgradeResDialog::Values AthleteUpgradeResDialog::GetValues(
    const pb::UpgradeStarChange& info) {
  const net::AthleteStarCfg* star = roster::AthleteUtils::GetStarCfg(info.star());
  return {info.power() / 100, star ? star->StatsGainValue / 100 : 0, star ? star->NatureSkillLv : 0,
          info.powerlv()};
}

void AthleteUpgradeResDialog::SetSuccessAttr() {
  oldAttrValue = GetValues(dialogContext.Resp.oldinfo());
  newAttrValue = GetValues(dialogContext.Resp.newinfo());
  for (int row = 0; row < std::ssize(rows); ++row) {
    attrItems.emplace_back(&engine::Instantiate(*attrPreb, attrContent.Get()));
    attrItems.back()->GetObject().SetActive(true);
    // Proportion 0 makes the new column start at the old value. The item must already be in
    // attrItems, because SetAttr looks it up by row.
    SetAttr(row, 0);
  }
}

// Sets the whole row again on each call, with the old column fixed and the new one at the given
// proportion between old and new.
void AthleteUpgradeResDialog::SetAttr(int row, float proportion) {
  const bool hasGrade = row == 0;
  const int value = GetBetween(oldAttrValue[row], newAttrValue[row], proportion);
  attrItems[row]->Setup(engine::Localise(rows[row].name),
                        engine::Format(rows[row].format, oldAttrValue[row]),
                        engine::Format(rows[row].format, value), hasGrade ? oldAttrValue[3] : -1,
                        hasGrade ? GetBetween(oldAttrValue[3], newAttrValue[3], proportion) : -1);
}

void AthleteUpgradeResDialog::SuccessAnim() {
  const float rest = attrPanel->GetAnchoredPosition().y;
  // Starts 80 units below the resting place, which was read first so that the tween can bring the
  // panel back to it.
  attrPanel->SetAnchoredY(rest - 80);
  attrCanvas->SetAlpha(0);
  anim.Append(Tween::AnchoredMoveY(*attrPanel, rest, FadeTime))
      .Join(Tween::Fade(*attrCanvas, 1, FadeTime));
  // Adds its steps here, between the panel's entrance and the counting, so the numbers start only
  // after the last new star.
  ShowStar();
  anim.Append(Tween::Run(*this, 0.0f, 1.0f, FadeTime, [this](float proportion) {
    for (int row = 0; row < std::ssize(rows); ++row) SetAttr(row, proportion);
  }));
}

// Stars below the old count show at once, and those from the old count up to the new one pop in
// one after another. Going from 3 to 4, stars 0 to 2 are there from the start and star 3 is
// animated. Slots beyond MaxStar are hidden.
void AthleteUpgradeResDialog::ShowStar() {
  const int oldStar = dialogContext.Resp.oldinfo().star();
  const int newStar = dialogContext.Resp.newinfo().star();
  for (int i = 0; i < std::ssize(startList); ++i) {
    const engine::Ref<engine::SceneObject> star = startList[i];
    const engine::Ref<engine::RectTransform> place = startContentList.at(i);
    star->SetActive(i < oldStar);
    place->GetObject().SetActive(i < net::BootConfigManager::Animal->MaxStar);
    if (i < oldStar || i >= newStar) continue;
    anim.AppendCallback([] { AudioController::PlayShotWithLoad(AudioConstant::SFXNewStar); })
        .Append(Tween::Scale(*place, 1.6f, 0.2f))
        .AppendCallback([this, star] {
          star->SetActive(true);
          starParticle->GetTransform().SetPosition(star->GetTransform().GetPosition());
          engine::DelayedCall(*this, 0.1f, [this] { starParticle->Restart(); }).SetUnscaled();
        })
        .Append(Tween::Scale(*place, 1, 0.15f).SetEase(Ease::OutBack));
  }
}

// Does not wait for the model, which may fail to load.
void AthleteUpgradeResDialog::AllowToContinue() {
  const Tween fade = Tween::Fade(*bgCanvas, 1, FadeTime);
  // On success the fade runs alongside the counting, the last step added. On failure it follows
  // the title, as there is nothing else to accompany. With one new star the player can continue
  // after about 2.45 seconds, and after a failure at about 1.7.
  IsSuccess() ? anim.Join(fade) : anim.Append(fade);
  anim.AppendCallback([this] { toContinue = true; });
}

// Runs when the model is ready, whatever the state of anim. The body grows from half size while
// the model makes one full turn, and only then does it react to the result.
void AthleteUpgradeResDialog::AfterCreate() {
  constexpr float GrowTime = 0.8f;
  AudioController::PlayShotWithLoad(AudioConstant::SFXPopUp2);
  roster::SoldierRunBase& model = *scene->RunBase;
  model.body->GetTransform().SetLocalScale(0.5f);
  animalAnim = engine::Sequence(*this)
                   .Append(Tween::Scale(*model.body, 1, GrowTime))
                   .Join(Tween::LocalRotateThrough(model, {0, 360, 0}, GrowTime))
                   .AppendCallback([this] {
                     roster::AnimHeroAnim& moves = *scene->RunBase->anim;
                     if (!IsSuccess()) return moves.Lose();
                     AudioController::PlayShotWithLoad(AudioConstant::SFXSoft3);
                     moves.Victory();
                     scene->flowers->SetActive(true);
                   });
}

void AthleteUpgradeResDialog::OnContinue() {
  if (!toContinue) return;
  const auto rewards = ui::RewardDataExt::ToRewardData(dialogContext.Resp.compensation());
  // Copied, like the rewards, before Close, so that nothing is read from the dialog's context
  // afterwards.
  const auto onClose = dialogContext.OnClose;
  Close();
  economy::ResAnimHandler::ShowAnim(rewards, pb::ResourceAnimationNone);
  if (onClose) onClose();
}

// Returns true even when OnContinue ignored the press because the animation was still running.
bool AthleteUpgradeResDialog::HandleBackEvent() {
  OnContinue();
  return true;
}

// The sequences go first, because their callbacks use the scene. The scene was instantiated
// without a parent, so it has to be destroyed here, unless Show never created it.
void AthleteUpgradeResDialog::OnDestroyed() {
  anim.Kill();
  animalAnim.Kill();
  if (scene) engine::Destroy(&scene->GetObject());
}

}  // namespace racer::athletes
