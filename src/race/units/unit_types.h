#pragma once

#include <boost/describe.hpp>

// Constants of the battle protocol, and the phases of a race.
namespace racer::race {

// The source of a SkillAndBuffState. The state's flag is StateBegins or StateEnds, except for
// skills, where it is a SkillFlagType.
enum class EffectStateType { Skill = 0, Buff = 1, Item = 2, Operate = 3 };
BOOST_DESCRIBE_ENUM(EffectStateType, Skill, Buff, Item, Operate)
inline constexpr int StateBegins = 1, StateEnds = 2;

// The phase of an athlete's natural skill. If the server does not send the phase, it is 0, so the
// athlete stays in Prepare.
enum class SkillFlagType { None = -1, Prepare = 0, SkillEnter = 1, SkillExit = 2, SkillNormal = 3 };
BOOST_DESCRIBE_ENUM(SkillFlagType, None, Prepare, SkillEnter, SkillExit, SkillNormal)

// How an athlete runs: the server's sprintState.
enum class RunType { None = -1, Normal = 0, Sprint = 1, SlowRun = 2, Skill = 3 };

// The server's field events that the game reacts to.
enum class BattleEventType { RunCountDownEvent = 1, RankResultEvent = 6 };

enum class GameCoreState { Prepare = 0, Ready = 1, Running = 2, End = 3 };

// Models of track objects and carried objects that the code refers to.
enum class InteractUnitType { Bomb = 125, Cow = 225 };

// Operation ids that the code refers to.
inline constexpr int ManualSpeedUpSkill = 924;  // the whistle

}  // namespace racer::race
