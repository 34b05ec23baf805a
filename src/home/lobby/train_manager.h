#pragma once

#include <string_view>
#include <vector>

#include "engine/base/singleton.h"
#include "roster/model/big_animal_data.h"

namespace racer::home {

enum class TrainMethodType { SpeedTrain = 1, PowerTrain, StaminaTrain, IntelligenceTrain };

// From G (1) in half steps up to S+ (16) and SS (17).
using AnimalScoreType = int;

// Where an athlete stands in its training. Nothing trains in this way at present.
struct TrainState {
  template <class T>
  using Map = engine::OrderedMap<int, T>;

  Map<int> SelectedSkillId;
  AnimalScoreType MoodLevel = 0;
  int Hp = 0, RoundNum = 0, SemestersNum = 0, FansNum = 0, TestNum = 0, CanSelectSkillNum = 0;
  int MoodLevelChangeNum = 0, HpChangeNum = 0, TrainMethodOverHpAdd = 0;
  int TestRunStyleNum = 0, TestMapId = 0, TestTemperatureValue = 0, TestTemperatureType = 0;
  int TrainMethodReduceDifficulty = 0;
  roster::BigAnimalData BigAnimalData;
  // By TrainMethodType.
  Map<int> TrainMethodFailRate, TrainMethodLv;
  Map<std::vector<int>> TrainMethodAccompanyingCoach{{1, {}}, {2, {}}, {3, {}}, {4, {}}};
  Map<int> CoachAccompanyingCount;  // by coach
  // What each stat gains, by roster::AthleteAttrType.
  Map<int> TrainMethodOverAttAdd, TrainMethodOverCoachAccompanyAttAdd, TrainStartSupplyAttAdd;
};

class TrainManager : public engine::Singleton<TrainManager> {
 public:
  TrainState State;

  void ResetTrainData() { State = {}; }
  // "G", "G+", … "SS"; empty for other values.
  static std::string_view GetScoreLevelTextValue(AnimalScoreType score);
  // All scores look the same.
  static int GetScoreLevel(AnimalScoreType) { return 0; }
  static engine::Color GetTextColorByScore(AnimalScoreType) { return {1, 1, 1, 1}; }
};

}  // namespace racer::home
