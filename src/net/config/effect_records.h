/*
 * Describes an effect as a type, which says what it acts on, and a parameter with a value, a
 * number type and a display format. The Boost.Describe lists make the enumerators and fields known
 * at compile time to generic code such as the JSON reader, so each list must be kept in step with
 * its declaration.
 */
#pragma once

#include <boost/describe.hpp>
#include <cstdint>

// The effects of skills, traits and items in a race, as the tables describe them.
namespace racer::net {

// The numbers count up from None without gaps: EffectTargetV is 1, EffectAcc is 2 and PowerEnhance
// is 46. Inserting or moving an enumerator renumbers all that follow, so a new one belongs at the
// end.
enum class EffectType {
  None = 0,
  EffectTargetV,
  EffectAcc,
  EffectHp,
  EffectCurrentV,
  EffectHorizontalV,
  EffectConsumeHp,
  EffectWeight,
  EffectModelSize,
  EffectStartDelay,
  EffectCollisionRange,
  EffectFixedUniformSpeed,
  EffectTargetVPer,
  EffectAccPer,
  EffectLoseAccPer,
  EffectHorizontalVPer,
  EffectFixedHorizontalV,
  EffectCurrentVPer,
  EffectHorizontalAccPer,
  EffectSetHorizontalV,
  TargetVPerTrait,
  FixTargetPos,
  EffectImmunity,
  EffectAttackMiss,
  NoBreakSkill,
  NaturalSkillEffect,
  AttackedRepelPer,
  CollisionRepelPer,
  AttackedSpeedPer,
  CollisionSpeedPer,
  TargetTrackRange,
  AbilityShield,
  EffectWeightLevel,
  EffectCollisionInvalid,
  EffectCollisionDis,
  EffectCollisionBuffVal,
  EffectRecoverHp,
  EffectNaturalSkillCnt,
  EffectSetNaturalSkillCnt,
  EffectNaturalSkillRelease,
  EffectNaturalSkillTime,
  EffectNaturalTargetV,
  InitEffectMaxHp,
  EffectGameNaturalSkillCnt,
  EffectBuffManualAccPer,
  EffectHpStat,
  PowerEnhance
};
// An enumerator that is missing here still compiles, but code that goes by the description does
// not know it.
BOOST_DESCRIBE_ENUM(EffectType, None, EffectTargetV, EffectAcc, EffectHp, EffectCurrentV,
                    EffectHorizontalV, EffectConsumeHp, EffectWeight, EffectModelSize,
                    EffectStartDelay, EffectCollisionRange, EffectFixedUniformSpeed,
                    EffectTargetVPer, EffectAccPer, EffectLoseAccPer, EffectHorizontalVPer,
                    EffectFixedHorizontalV, EffectCurrentVPer, EffectHorizontalAccPer,
                    EffectSetHorizontalV, TargetVPerTrait, FixTargetPos, EffectImmunity,
                    EffectAttackMiss, NoBreakSkill, NaturalSkillEffect, AttackedRepelPer,
                    CollisionRepelPer, AttackedSpeedPer, CollisionSpeedPer, TargetTrackRange,
                    AbilityShield, EffectWeightLevel, EffectCollisionInvalid, EffectCollisionDis,
                    EffectCollisionBuffVal, EffectRecoverHp, EffectNaturalSkillCnt,
                    EffectSetNaturalSkillCnt, EffectNaturalSkillRelease, EffectNaturalSkillTime,
                    EffectNaturalTargetV, InitEffectMaxHp, EffectGameNaturalSkillCnt,
                    EffectBuffManualAccPer, EffectHpStat, PowerEnhance)

enum class ParamType { None = 0, Int = 1, Float = 2 };
BOOST_DESCRIBE_ENUM(ParamType, None, Int, Float)

enum class ParamFormatType { None = 0, Percent = 1 };
BOOST_DESCRIBE_ENUM(ParamFormatType, None, Percent)

struct ParamData {
  // 12500 stands for 1.25, and 10000 for 1.
  std::int32_t Value = 0;  // ten-thousandths
  ParamType Type = ParamType::None;
  ParamFormatType Format = ParamFormatType::None;
};
BOOST_DESCRIBE_STRUCT(ParamData, (), (Value, Type, Format))

struct EffectData {
  EffectType Type = EffectType::None;
  // The field has the same name as its type. The qualified name keeps the unqualified one from
  // changing its meaning within the struct, which C++ does not allow.
  net::ParamData ParamData;
};
BOOST_DESCRIBE_STRUCT(EffectData, (), (Type, ParamData))

}  // namespace racer::net
