/*
 * Holds the condition of one athlete during a race and advances it frame by frame. The constructor
 * turns stats, traits and badges into cruising speed, acceleration, stamina and skill uses. Run
 * then updates luck, skill, whistle, passives, boosts and items in this order, before
 * GetSpeedPercent adds up their effects into a target that the real speed follows. Run only reads
 * the surroundings in around, so they must be up to date before it is called. Changes that clients
 * should see are gathered in states by NoteState, and Describe copies them into the frame.
 */
#include "server/battle/runner.h"

#include <algorithm>
#include <cmath>

#include "engine/base/find_value.h"
#include "net/push/map_entries.h"

namespace racer::server {

using race::PathSegmentType;
using race::SkillFlagType;

namespace {

constexpr float PhaseSeconds = 0.4f;  // how long a skill takes to start, and to end
constexpr float DiceSeconds = 1.8f;   // how long it takes to start with a roll of the dice
constexpr float ToastSeconds = 5;     // between two notifications about the same trait or badge
constexpr double StartMeters = 50;    // the part of the track that counts as the start
constexpr int GoldWhistle = 10122;

// An unknown model gets the first species in the table, so callers need no null check. The table
// must not be empty.
const net::AnimalBasicInfoCfg& FindSpecies(int modelId) {
  const auto& all = RaceTables::Get().animals.AnimalBasic;
  const auto* const found = engine::FindValue(all, modelId);
  return found ? *found : all.begin()->second;
}

// Returns null if the skill is unknown or has no levels. The level comes from the athlete's first
// skill, whatever skillId is, and is clamped to the table: level 12 of a skill with 10 levels uses
// the last one.
const net::SkillLvInfo* FindSkill(const Entrant& entrant, int skillId) {
  const auto& skills = RaceTables::Get().animals.SkillViewCfg;
  const auto* const found = engine::FindValue(skills, skillId);
  if (!found || found->SkillLvList.empty()) return nullptr;
  const auto& levels = found->SkillLvList;
  const int level = entrant.athlete.skills_size() ? entrant.athlete.skills(0).lv() : 1;
  return &levels[std::clamp<int>(level, 1, static_cast<int>(levels.size())) - 1];
}

bool HasGoldWhistle(const Entrant& entrant) {
  return std::ranges::any_of(entrant.selectItems, [](const auto& item) {
    return item.itemid() == GoldWhistle && item.itemcnt() > 0;
  });
}

bool IsFavorite(const net::AnimalBasicInfoCfg& species, PathSegmentType ground) {
  // Only the last digit of a preferred track names the ground: 12 and 32 both stand for ground 2.
  return std::ranges::any_of(species.PrefTracks,
                             [&](int track) { return track % 10 == static_cast<int>(ground); });
}

}  // namespace

// With the gold whistle, integer division cuts the extra 15 percent down to whole hundreds, so the
// order of the operations matters: 5050 gives 50 * 15 / 100 = 7, so 700 is added. Below 700
// nothing is added.
int Entrant::GetPower() const {
  const int power = athlete.athletebasicinfo().combatpower();
  // Adds whole points, like the screen on which the player takes the whistle.
  return HasGoldWhistle(*this) ? power + power / 100 * 15 / 100 * 100 : power;
}

// Stats are stored in hundredths: 12000 is 120 points, or 138 with the gold whistle. A stat that
// the athlete does not have gives 0.
float Entrant::GetStat(int stat) const {
  float points = 0;
  for (const auto& entry : athlete.athletebasicinfo().statscurrmap()) {
    if (entry.key() == stat) points = static_cast<float>(entry.value()) / 100;
  }
  return HasGoldWhistle(*this) ? points * 1.15f : points;
}

Runner::Runner(Entrant who, int unitId, float side, engine::Random& random)
    : entrant(std::move(who)),
      unitId(unitId),
      species(FindSpecies(entrant.athlete.athletebasicinfo().modelid())),
      side(side),
      isFollowedByCamera(entrant.hasPlayer),
      random(random),
      isLed(entrant.hasPlayer) {
  const RunnerRules& rules = BattleRules::Get().runner;
  cruise = RunnerRules::Grow(rules.cruise, entrant.GetStat(1));
  acceleration = RunnerRules::Grow(rules.acceleration, entrant.GetStat(2));
  // The base grows with stat 3, then the trait multiplies it, and the stamina badges multiply it
  // again further down.
  maxStamina = rules.stamina.at(0) + rules.stamina.at(1) * entrant.GetStat(3);
  maxStamina *= 1 + GetTrait(net::EffectType::InitEffectMaxHp);
  for (const auto& [id, entry] :
       net::UniqueEntries(entrant.athlete.athletebasicinfo().traitmap())) {
    passives.push_back({id, true});
  }
  for (const int badge : entrant.athlete.badgeinfo().badge()) passives.push_back({badge, false});
  for (const Passive& passive : passives) {
    const auto* const badge = engine::FindValue(BadgeEffects::Get().effect, passive.id);
    if (badge && badge->rule == BadgeRule::stamina) maxStamina *= 1 + badge->percent / 100;
  }
  // Set only after all bonuses are in maxStamina, so that the runner starts with full stamina.
  stamina = maxStamina;
  skill = FindSkill(entrant, species.NaturalSkill);
  skillsLeft = skill ? skill->EffectCnt : 0;
  // Trait values are in ten-thousandths, so 10000 adds one use, and the cast drops any fraction.
  skillsLeft += static_cast<int>(GetTrait(net::EffectType::EffectNaturalSkillCnt));
  if (const auto* const kind = engine::FindValue(SkillRules::Get().skillKind, species.ModelId))
    skillKind = *kind;
  // A share of the track, not a time: at 0.1 the skill normally waits until a tenth of the race is
  // done.
  nextSkill = random.Range(0.04f, 0.14f);
  // Makes an entry for each item in the rules, even if the player owns none, so that UseItem and
  // CanTakeMore can find it.
  for (const auto& [itemId, rule] : BattleRules::Get().items) {
    items[itemId].count = engine::GetValue(entrant.balances, itemId);
  }
}

// Adds up an effect over all traits of the athlete, whether or not IsTraitActive holds for them. A
// value of 10000 becomes 1.0, that is, 100 percent. Without a matching trait the sum is 0, so
// factors such as 1 + GetTrait(...) change nothing.
float Runner::GetTrait(net::EffectType type) const {
  float sum = 0;
  for (const auto& [id, entry] :
       net::UniqueEntries(entrant.athlete.athletebasicinfo().traitmap())) {
    const auto& all = RaceTables::Get().traits;
    const auto* const trait = engine::FindValue(all, static_cast<net::TraitType>(id));
    if (!trait || trait->EffectLvList.empty()) continue;
    const auto& levels = trait->EffectLvList;
    const int level = std::clamp<int>(entry->value(), 1, static_cast<int>(levels.size()));
    for (const net::EffectData& effect : levels[level - 1].EffectList) {
      if (effect.Type == type) sum += static_cast<float>(effect.ParamData.Value) / 10000;
    }
  }
  return sum;
}

bool Runner::IsTraitActive(int trait) const {
  const bool isInSkill = skillPhase == SkillFlagType::SkillEnter;
  switch (trait) {
    case 126:
      return around.rank == 1;
    case 226:
      return around.nearest > 1.5f;
    case 326:
      return around.progress < 1.0f / 3;
    case 426:
      return around.progress > 2.0f / 3;
    case 526:
      return around.ground == PathSegmentType::Uphill;
    case 926:
      return !isWhistling && stamina < maxStamina;
    case 1026:
      return around.ground == PathSegmentType::Curve;
    case 1126:
      return around.ground == PathSegmentType::Downhill;
    case 1226:
      return around.rank == around.field;
    case 1626:
    case 21526:
      return isInSkill;
    case 1726:
      return around.ahead < 3;
    case 2026:
      return isWhistling;
    case 2126:
      // Waits until the start is over, because UpdatePassives can change hasStartedWell until
      // then.
      return hasStartedWell && distance > StartMeters;
    case 626:
    case 826:
    case 1326:
    case 1826:
    case 2726:
      return true;
    default:
      return false;  // the other traits take effect in collisions
  }
}

bool Runner::IsBadgeActive(BadgeRule rule) const {
  switch (rule) {
    case BadgeRule::first5Seconds:
      return around.seconds < 5;
    case BadgeRule::onStraights:
      return around.ground == PathSegmentType::Straight;
    case BadgeRule::uphill:
      return around.ground == PathSegmentType::Uphill;
    case BadgeRule::last100Meters:
      return around.left < 100;
    case BadgeRule::whenBumped:
    case BadgeRule::stamina:
      return false;  // applied in ApplyCollision and in the constructor
  }
  return false;
}

// Adds a change to the list that Describe sends. For whistles and items, flag 1 means on and 2
// means off; for the skill, the flag is its phase.
void Runner::NoteState(int id, race::EffectStateType type, int flag, int value) {
  response::SkillAndBuffState& state = states.emplace_back();
  state.set_skillid(id);
  state.set_triggerid(unitId);
  state.set_statetype(static_cast<int>(type));
  state.set_stateflag(flag);
  state.set_effectvalue(value);
}

// Notes again what is still going on, although it was noted when it began. Finished runners repeat
// nothing.
void Runner::RepeatLastingStates() {
  if (finishSeconds > 0) return;
  if (isWhistling) {
    NoteState(BattleRules::Get().runner.whistle.skillId, race::EffectStateType::Operate, 1);
  }
  for (const auto& [id, item] : items) {
    if (item.working > 0) NoteState(id, race::EffectStateType::Item, 1);
  }
}

void Runner::UpdatePassives() {
  const auto& badges = BadgeEffects::Get().effect;
  // Keeps changing during the first meters, then holds the last value: what counts is a place in
  // the top three at the end of the start.
  if (distance <= StartMeters) hasStartedWell = around.rank <= 3;
  for (Passive& passive : passives) {
    const auto* const badge = engine::FindValue(badges, passive.id);
    const bool isActive =
        passive.isTrait ? IsTraitActive(passive.id) : badge && IsBadgeActive(badge->rule);
    // Notifies only at the moment a passive becomes active, and not again within the pause. After
    // a notification at 3 s, one that switches on at 6 s stays silent, and one at 8 s is shown.
    // The effect itself applies in any case, because isActive is updated below.
    if (isActive && !passive.isActive && around.seconds >= passive.silentUntil) {
      NoteState(passive.id,
                passive.isTrait ? race::EffectStateType::Skill : race::EffectStateType::Buff, 1);
      passive.silentUntil = around.seconds + ToastSeconds;
    }
    passive.isActive = isActive;
  }
}

// Takes the whistle away from the automatic choice in UpdateWhistle, which from now on follows
// isHeld.
void Runner::SetWhistle(bool isOn) {
  isLed = true;
  isHeld = isOn;
}

void Runner::ReleaseWhistle() {
  // Runners without a player go back to whistling by themselves. A player's runner stays led and
  // just stops.
  isLed = entrant.hasPlayer;
  isHeld = false;
}

void Runner::UpdateWhistle(float seconds) {
  const RunnerRules& rules = BattleRules::Get().runner;
  bool wantsWhistle = isHeld;
  if (!isLed) {
    // Blows the whistle in bursts, and uses up all stamina on the last meters.
    const float metersPerStamina = speed / rules.whistle.staminaPerSecond;
    // The two limits lie far apart so that the whistle does not flicker: with 100 stamina and
    // nextWhistle at 0.7, a burst begins above 70 and ends at 20. Near the finish, 30 stamina at 2
    // m each lasts 60 m, so the runner whistles once less than that is left.
    wantsWhistle = stamina > maxStamina * (isWhistling ? 0.2f : nextWhistle) ||
                   stamina * metersPerStamina > around.left;
  }
  // Only starting needs this minimum. A whistle that is already on may use up the rest.
  if (!isWhistling && stamina < maxStamina * rules.whistle.minStamina) wantsWhistle = false;
  // True only in the one frame in which the stamina runs out, while isTired lasts until enough has
  // been recovered.
  hasTired = isWhistling && stamina <= 0;
  if (hasTired) {
    // Also lets go of the button, so a player who is still holding it must press again.
    wantsWhistle = isHeld = false;
    isTired = true;
  }
  if (wantsWhistle != isWhistling) {
    isWhistling = wantsWhistle;
    // Adds 1 when a whistle starts and 0 when it ends.
    whistles += isWhistling;
    nextWhistle = random.Range(0.6f, 0.8f);
    NoteState(rules.whistle.skillId, race::EffectStateType::Operate, isWhistling ? 1 : 2);
  }
  float cost = rules.whistle.staminaPerSecond * (1 - GetTrait(net::EffectType::EffectConsumeHp));
  if (IsUsing(SkillKind::hill)) cost = 0;
  const float gain = rules.recoverPerSecond * (1 + GetTrait(net::EffectType::EffectRecoverHp));
  // The clamp stops at exactly 0, which the next frame recognizes as running out.
  stamina = std::clamp(stamina + (isWhistling ? -cost : gain) * seconds, 0.0f, maxStamina);
  if (stamina >= maxStamina * rules.tired.until) isTired = false;
}

float Runner::GetStartSeconds() const {
  return skillKind == SkillKind::dice ? DiceSeconds : PhaseSeconds;
}

// The skill must not be null. UpdateSkill gets here only after WantsSkill has checked it.
float Runner::GetSkillSeconds() const {
  return skill->EffectTime * (1 + GetTrait(net::EffectType::EffectNaturalSkillTime));
}

bool Runner::WantsSkill() const {
  constexpr float LastMeters = 15;   // too late to begin
  constexpr float SkillPace = 1.3f;  // about how much faster athletes are with their skill
  if (!skill || skillsLeft <= 0 || around.left < LastMeters) return false;
  const float useSeconds = GetStartSeconds() + GetSkillSeconds() + PhaseSeconds;
  // Begins on any ground and without a pause if the remaining uses need all the time that is left.
  const float secondsLeft = (around.left - LastMeters) / (cruise * SkillPace);
  // With two uses of 4 s each, 8 s are needed. At a cruising speed of 10 m/s the skill pace is 13
  // m/s, so with 106 m to go, (106 - 15) / 13 = 7 s are left and the skill begins at once.
  if (secondsLeft < static_cast<float>(skillsLeft) * useSeconds) return true;
  if (around.progress < nextSkill) return false;
  if (skillKind == SkillKind::late) return around.progress > 2.0f / 3;
  if (skillKind == SkillKind::slip) return around.ahead < 4;
  // This trait lifts the rule that the skill waits for a favorite ground.
  const bool suitsAnyGround =
      std::ranges::count(passives, static_cast<int>(net::TraitType::StressReaction), &Passive::id);
  return suitsAnyGround || IsFavorite(species, around.ground);
}

void Runner::EnterPhase(SkillFlagType phase) {
  skillPhase = phase;
  phaseTime = 0;
  // Clients show the result before the skill takes effect.
  if (phase == SkillFlagType::Prepare && skillKind == SkillKind::dice) dice = random.Range(1, 7);
  // A use is spent when the skill takes effect, not when its preparation begins.
  if (phase == SkillFlagType::SkillEnter) --skillsLeft;
  NoteState(species.NaturalSkill, race::EffectStateType::Skill, static_cast<int>(phase), dice);
}

// Goes round from normal to preparing, active, ending and back to normal, with at most one step
// per call. EnterPhase restarts phaseTime, so time beyond the end of a phase is not carried over.
void Runner::UpdateSkill(float seconds) {
  phaseTime += seconds;
  if (skillPhase == SkillFlagType::SkillNormal) {
    if (WantsSkill()) EnterPhase(SkillFlagType::Prepare);
  } else if (skillPhase == SkillFlagType::Prepare && phaseTime >= GetStartSeconds()) {
    // Fixed for the whole use, so that the end of the skill and the time left in Describe agree.
    skillTime = GetSkillSeconds();
    EnterPhase(SkillFlagType::SkillEnter);
  } else if (skillPhase == SkillFlagType::SkillEnter && phaseTime >= skillTime) {
    EnterPhase(SkillFlagType::SkillExit);
  } else if (skillPhase == SkillFlagType::SkillExit && phaseTime >= PhaseSeconds) {
    EnterPhase(SkillFlagType::SkillNormal);
    // Counted from the end of this use, so at least 4 percent of the track lies between two uses,
    // unless WantsSkill has to hurry.
    nextSkill = around.progress + random.Range(0.04f, 0.1f);
  }
}

float Runner::GetSkillEffect(std::size_t index) const {
  if (!skill || index >= skill->EffectList.size()) return 0;
  // Only the first effect depends on the dice: a roll of 3 turns 40 percent into 20. Without a
  // roll the effect is complete.
  const float share = index == 0 && dice > 0 ? static_cast<float>(dice) / 6 : 1;
  return static_cast<float>(skill->EffectList[index].EffectValue) * share;
}

bool Runner::IsFollower() const {
  return around.rank > 1 && around.rank <= 1 + BattleRules::Get().runner.pack.followers;
}

float Runner::GetPackPercent() const {
  const RunnerRules::Pack& pack = BattleRules::Get().runner.pack;
  // The pack leaves a runner only a share of the lead that was earned. A positive value means too
  // far ahead and slows the runner; a negative one speeds the runner up.
  float strayed = around.lead - pack.share * around.earnedLead;
  if (IsFollower()) {
    const float place = pack.followerGap * static_cast<float>(around.rank - 1);
    // Followers are also drawn towards a place behind the first. With a gap of 2 m, rank 3 belongs
    // 4 m behind; at 10 m this gives 2 * (4 - 10) = -12. Because of the minimum, it can only pull
    // a runner forward, never hold one back.
    strayed = std::min(strayed, 2 * (place - around.toFirst));
  }
  return std::clamp(-strayed * pack.percentPerMeter, -pack.maxPercent, pack.maxPercent);
}

// Adds up all effects as percentages of the cruising speed, so they do not multiply each other:
// +10 and -4 make +6.
float Runner::GetSpeedPercent() const {
  const RunnerRules& rules = BattleRules::Get().runner;
  float percent = engine::GetValue(rules.ground, static_cast<int>(around.ground));
  if (around.ground == PathSegmentType::Uphill) {
    const float power = entrant.GetStat(2);
    // Approaches 8 percent but never reaches it: 420 points give 4 percent, and 1260 give 6.
    percent += power / (power + 420) * 8;
  }
  if (IsFavorite(species, around.ground)) percent += rules.favoriteGround;
  percent += luck + GetPackPercent();
  if (around.isSheltered) percent += rules.slipstream.percent;
  if (isWhistling) {
    const bool isCurve = around.ground == PathSegmentType::Curve;
    percent += isCurve ? rules.whistle.percentInCurves : rules.whistle.percent;
  }
  if (isTired) percent += rules.tired.percent;
  for (const Boost& boost : boosts) percent += boost.percent;
  if (skillPhase == SkillFlagType::SkillEnter)
    percent += GetSkillEffect(0) * (1 + GetTrait(net::EffectType::EffectNaturalTargetV));
  for (const Passive& passive : passives) {
    if (!passive.isActive) continue;
    const auto* const badge = engine::FindValue(BadgeEffects::Get().effect, passive.id);
    percent += passive.isTrait ? 100 * GetTrait(net::EffectType::EffectTargetVPer)
               : badge         ? badge->percent
                               : 0;
  }
  return percent;
}

void Runner::Run(float seconds) {
  const RunnerRules::Luck& chance = BattleRules::Get().runner.luck;
  luckTime -= seconds;
  if (luckTime <= 0) {
    luckTime = chance.every;
    luck = random.Range(-chance.percent, chance.percent);
  }
  UpdateSkill(seconds);
  UpdateWhistle(seconds);
  // Must follow the skill and the whistle, because some traits depend on whether these are on in
  // this frame.
  UpdatePassives();
  for (Boost& boost : boosts) boost.seconds -= seconds;
  std::erase_if(boosts, [](const Boost& boost) { return boost.seconds <= 0; });
  for (auto& [id, item] : items) {
    item.coolDown = std::max(0.0f, item.coolDown - seconds);
    // The first check makes sure that the end of an item is noted only once.
    if (item.working > 0 && (item.working -= seconds) <= 0)
      NoteState(id, race::EffectStateType::Item, 2);
  }

  // However strong the penalties are, the target never falls below a fifth of the cruising speed.
  const float target = cruise * std::max(0.2f, 1 + GetSpeedPercent() / 100);
  const float legs = acceleration * (1 + GetTrait(net::EffectType::EffectAccPer));
  // Runners slow down three times as fast as they speed up: with 4 m/s² and a frame of 0.1 s, by
  // up to 1.2 m/s instead of 0.4. The clamp also keeps the speed from overshooting the target.
  const float most = (target > speed ? legs : 3 * legs) * seconds;
  speed += std::clamp(target - speed, -most, most);
  distance += speed * seconds;
  // The distance without the help or the brake of the pack. If the pack's share were left in, it
  // would feed back into the lead that GetPackPercent takes as earned.
  earned += (speed - cruise * GetPackPercent() / 100) * seconds;
}

// The stamina is added at once and never exceeds the maximum. A boost without a duration does
// nothing else.
void Runner::Take(const Boost& boost) {
  stamina = std::min(stamina + boost.stamina, maxStamina);
  if (boost.seconds > 0) boosts.push_back(boost);
}

void Runner::ApplyCollision(const Boost& boost) {
  Boost felt = boost;
  float strength =
      GetTrait(net::EffectType::CollisionSpeedPer) + GetTrait(net::EffectType::CollisionRepelPer);
  for (const Passive& passive : passives) {
    const auto* const badge = engine::FindValue(BadgeEffects::Get().effect, passive.id);
    if (passive.isTrait || !badge) continue;
    if (badge->rule == BadgeRule::whenBumped) strength += badge->percent / 100;
  }
  // Resistance weakens only a loss of speed: at 0.3, -20 percent becomes -14, and from 1 on
  // nothing is left. A gain is passed on unchanged.
  if (felt.percent < 0) felt.percent *= std::max(0.0f, 1 - strength);
  Take(felt);
}

// The trait of the one who pushes scales the bump first, then ApplyCollision lets the rival
// resist: -20 with a trait of 0.5 arrives as -30.
void Runner::Bump(Runner& rival) const {
  Boost bump = BattleRules::Get().runner.bump;
  bump.percent *= 1 + GetTrait(net::EffectType::AttackedSpeedPer);
  rival.ApplyCollision(bump);
}

// Returns false and changes nothing if the item is unknown, used up or still cooling down.
bool Runner::UseItem(int itemId) {
  auto* const found = engine::FindValue(items, itemId);
  if (!found || found->count <= 0 || found->coolDown > 0) return false;
  const ItemRule& rule = BattleRules::Get().items.at(itemId);
  --found->count;
  found->coolDown = rule.coolDown;
  // Even an item that works at once counts as working for a second, so that its state can be
  // repeated and later ended.
  found->working = std::max(1.0f, rule.seconds);
  Take(rule);
  NoteState(itemId, race::EffectStateType::Item, 1);
  return true;
}

bool Runner::CanTakeMore(int itemId) const {
  const auto* const found = engine::FindValue(items, itemId);
  // Comparing with exactly 0 works because Run stops the cooldown there.
  return found && found->count == 0 && found->coolDown == 0;
}

// The item must be in the battle rules, because Describe looks up its cooldown with at(), which
// throws for an unknown id.
void Runner::AddItem(int itemId, int count) { items[itemId].count += count; }

void Runner::Describe(response::UnitState& state) const {
  const auto inTenths = [](float seconds) { return static_cast<int>(std::lround(seconds * 10)); };
  const float percent = finishSeconds > 0 ? 0 : GetSpeedPercent();
  state.set_entitynumber(unitId);
  state.set_isfinish(finishSeconds > 0);
  state.set_distanceall(distance);
  state.set_rank(rank);
  state.set_horizontalpos(side);
  const auto slows = [](const Boost& boost) { return boost.percent < -10; };
  const bool isSlow = isTired || std::ranges::any_of(boosts, slows);
  // The order sets what is shown when several apply: the skill hides slowness, and slowness hides
  // the whistle.
  state.set_sprintstate(static_cast<int>(skillPhase == SkillFlagType::SkillEnter
                                             ? race::RunType::Skill
                                         : isSlow      ? race::RunType::SlowRun
                                         : isWhistling ? race::RunType::Sprint
                                                       : race::RunType::Normal));
  state.set_fovstate(isWhistling || percent > 25 ? 1 : 0);

  response::ProgressState& breath = *state.mutable_hpprogressstate();
  breath.set_progresstype(1);
  breath.set_progressvalue(stamina);
  breath.set_progressmaxvalue(maxStamina);
  breath.set_arrowtype(isWhistling ? -1 : 0);
  response::ProgressState& pace = *state.mutable_speedprogressstate();
  pace.set_progresstype(2);
  pace.set_progressvalue(speed);  // clients also extrapolate the position with it
  pace.set_progressmaxvalue(cruise * 1.6);
  // One arrow for each full 12 percent, rounded towards zero: 30 gives 2, -5 gives 0, and from 36
  // on it stays at 3.
  pace.set_arrowtype(std::clamp(static_cast<int>(percent / 12), -3, 3));

  response::NaturalDurationInfo& natural = *state.mutable_naturalskilldurationstate();
  natural.set_naturalskillstate(static_cast<int>(skillPhase));
  natural.set_skillid(species.NaturalSkill);
  natural.set_skillduration(
      skillPhase == SkillFlagType::SkillEnter ? inTenths(skillTime - phaseTime) : 0);
  natural.set_skillallduration(inTenths(skillTime));
  natural.set_remainingcnt(std::max(0, skillsLeft - 1));

  for (const auto& [id, item] : items) {
    response::ItemStateEntry& entry = *state.add_itemmap();
    entry.set_key(id);
    entry.mutable_value()->set_id(id);
    entry.mutable_value()->set_count(item.count);
    entry.mutable_value()->set_itemcd(inTenths(item.coolDown));
    entry.mutable_value()->set_itemallcd(inTenths(BattleRules::Get().items.at(id).coolDown));
  }
  for (const auto& change : states) *state.add_skillbuffstate() = change;
  state.set_addmodelsize(IsUsing(SkillKind::charge) ? 2500 : 0);
}

}  // namespace racer::server
