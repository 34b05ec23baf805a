#pragma once

#include <map>
#include <optional>
#include <string>
#include <vector>

#include "net/config/boot_bundles.h"
#include "race/hud/i_run_view.h"

// The rules of the battle server, and the tables that it shares with the game. All are read only
// once.
namespace racer::server {

// An effect on a runner: changes the speed by `percent` for `seconds`, and adds `stamina`
// immediately.
struct Boost {
  float percent = 0, seconds = 0, stamina = 0;
  BOOST_DESCRIBE_CLASS(Boost, (), (percent, seconds, stamina), (), ())
};

struct ObstacleKind : Boost {
  int id = 0;  // id of the model
  std::vector<int> themes;
  float speed = 0;     // meters per second along the track
  bool stays = false;  // whether it remains on the track after a runner has touched it
  BOOST_DESCRIBE_CLASS(ObstacleKind, (Boost), (id, themes, speed, stays), (), ())
};

struct ObstacleRules {
  float everyMeters = 45, notInFirstMeters = 40, notInLastMeters = 30;
  std::vector<ObstacleKind> list;
  BOOST_DESCRIBE_CLASS(ObstacleRules, (), (everyMeters, notInFirstMeters, notInLastMeters, list),
                       (), ())
};

struct ItemRule : Boost {
  float coolDown = 0;  // seconds
  BOOST_DESCRIBE_CLASS(ItemRule, (Boost), (coolDown), (), ())
};

struct RunnerRules {
  struct Whistle {
    int skillId = 924;
    float percent = 0, percentInCurves = 0, staminaPerSecond = 0;
    float minStamina = 0;  // share of its stamina that an athlete needs to start whistling
    BOOST_DESCRIBE_CLASS(Whistle, (),
                         (skillId, percent, percentInCurves, staminaPerSecond, minStamina), (), ())
  };
  // Slows down an athlete that has run out of stamina.
  struct Tired {
    float percent = 0;
    float until = 0;  // the athlete stays slow until it has this share of its stamina again
    BOOST_DESCRIBE_CLASS(Tired, (), (percent, until), (), ())
  };
  struct Bump : Boost {
    float distance = 0;
    BOOST_DESCRIBE_CLASS(Bump, (Boost), (distance), (), ())
  };
  struct Slipstream {
    float from = 0, to = 0, percent = 0;
    BOOST_DESCRIBE_CLASS(Slipstream, (), (from, to, percent), (), ())
  };
  struct Luck {
    float percent = 0, every = 0;
    BOOST_DESCRIBE_CLASS(Luck, (), (percent, every), (), ())
  };
  // Keeps the runners together by changing their speed. Each runner's lead over the average runner
  // shrinks towards `share` of what it would be without these changes. The `followers` runners
  // behind the leader also speed up to stay close.
  struct Pack {
    float share = 1, percentPerMeter = 0, maxPercent = 0;
    int followers = 0;
    float followerGap = 0;  // meters from each follower to the runner in front
    BOOST_DESCRIBE_CLASS(Pack, (), (share, percentPerMeter, maxPercent, followers, followerGap), (),
                         ())
  };
  std::vector<float> cruise, acceleration, stamina;
  std::map<int, float> ground;  // percent of the speed, by PathSegmentType
  float favoriteGround = 0, recoverPerSecond = 0;
  Whistle whistle;
  Tired tired;
  Bump bump;
  Slipstream slipstream;
  Luck luck;
  Pack pack;
  BOOST_DESCRIBE_CLASS(RunnerRules, (),
                       (cruise, acceleration, stamina, ground, favoriteGround, recoverPerSecond,
                        whistle, tired, bump, slipstream, luck, pack),
                       (), ())

  // Returns the value of a stat, with diminishing returns: a + b * stat / (stat + c).
  static float Grow(const std::vector<float>& curve, float stat) {
    return curve.at(0) + curve.at(1) * stat / (stat + curve.at(2));
  }
};

struct FrameRules {
  struct Step {
    int startFrame = 0, endFrame = 0, viewData = 0;
    BOOST_DESCRIBE_CLASS(Step, (), (startFrame, endFrame, viewData), (), ())
  };
  int FrameTime = 100;         // milliseconds
  int skipPresentationTo = 1;  // the first frame for players who have seen the presentation
  std::vector<Step> countDownList;
  int runFrom = 131;
  BOOST_DESCRIBE_CLASS(FrameRules, (), (FrameTime, skipPresentationTo, countDownList, runFrom), (),
                       ())
};

// The condition for a star. If `ofTier` is set, activities use the value of the medal with this
// number instead of `Val`.
struct SettlementRule {
  int Key = 0, Expr = 0, Val = 0;
  std::optional<int> ofTier;
  BOOST_DESCRIBE_CLASS(SettlementRule, (), (Key, Expr, Val, ofTier), (), ())
};
struct ModeRules {
  std::vector<race::RunViewType> RunViews;  // the views of the HUD
  std::vector<SettlementRule> SettlementCond;
  BOOST_DESCRIBE_CLASS(ModeRules, (), (RunViews, SettlementCond), (), ())
};

enum class AnnouncerMoment {  // named as in battle.json
  welcome,
  warmUp,
  favorite,
  start,
  goodStart,
  newLeader,
  overtaking,
  cow,
  skill,
  rocket,
  uphill,
  tired,
  lastMeters,
  photo,
  victory,
  applause
};
BOOST_DESCRIBE_ENUM(AnnouncerMoment, welcome, warmUp, favorite, start, goodStart, newLeader,
                    overtaking, cow, skill, rocket, uphill, tired, lastMeters, photo, victory,
                    applause)

struct AnnouncerRules {
  struct Line {
    int contentId = 0;
    AnnouncerMoment when = AnnouncerMoment::welcome;
    bool isOnce = false, cannotWait = false;
    BOOST_DESCRIBE_CLASS(Line, (), (contentId, when, isOnce, cannotWait), (), ())
  };
  float gap = 3;            // seconds between two lines
  std::vector<Line> lines;  // the most important first
  BOOST_DESCRIBE_CLASS(AnnouncerRules, (), (gap, lines), (), ())
};

struct BattleRules {
  std::map<int, ModeRules> mode;  // by CompetitionType
  FrameRules frames;
  RunnerRules runner;
  ObstacleRules objects;
  std::map<int, ItemRule> items;
  AnnouncerRules announcer;
  BOOST_DESCRIBE_CLASS(BattleRules, (), (mode, frames, runner, objects, items, announcer), (), ())

  static const BattleRules& Get();
};

// The kind of a natural skill. It decides when the skill starts, and what the skill does besides
// changing the speed. athletes.json sets the kind for each model.
enum class SkillKind {
  dash,
  drill,
  glide,
  dice,
  quake,
  charge,
  curve,
  hill,
  cloak,
  gas,
  late,
  slip
};
BOOST_DESCRIBE_ENUM(SkillKind, dash, drill, glide, dice, quake, charge, curve, hill, cloak, gas,
                    late, slip)

// When a badge takes effect.
enum class BadgeRule { first5Seconds, onStraights, uphill, last100Meters, whenBumped, stamina };
BOOST_DESCRIBE_ENUM(BadgeRule, first5Seconds, onStraights, uphill, last100Meters, whenBumped,
                    stamina)

struct SkillRules {
  std::map<int, SkillKind> skillKind;  // by model
  BOOST_DESCRIBE_CLASS(SkillRules, (), (skillKind), (), ())

  static const SkillRules& Get();
};
struct BadgeEffects {
  struct Effect {
    BadgeRule rule = BadgeRule::stamina;
    float percent = 0;
    BOOST_DESCRIBE_CLASS(Effect, (), (rule, percent), (), ())
  };
  std::map<int, Effect> effect;  // by badge
  BOOST_DESCRIBE_CLASS(BadgeEffects, (), (effect), (), ())

  static const BadgeEffects& Get();
};

// The configuration tables that come with the game.
struct RaceTables {
  net::AnimalCfgBundle animals;
  net::AnimalTraits traits;
  net::MapCfgBundle maps;
  net::BattleCfgBundle battle;
  net::PvpCfgBundle pvp;
  net::ResourceCfgBundle resources;

  static const RaceTables& Get();
  const net::MapData* FindMap(int mapId) const;  // null if there is no such map
  const net::MapData& GetMap(int mapId) const;   // throws if there is no such map
};

}  // namespace racer::server
