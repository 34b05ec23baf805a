#pragma once

#include <string_view>
#include <vector>

#include "engine/base/singleton.h"
#include "roster/model/big_animal_data.h"

namespace racer::home {

enum class TrainMethodType { SpeedTrain = 1, PowerTrain, StaminaTrain, IntelligenceTrain };

// Grades from G (1) in half steps to S+ (16) and SS (17).
using AnimalScoreType = int;

// The state of an athlete's training. Not used at present.
struct TrainState {
  template <class T>
  using Map = engine::OrderedMap<int, T>;

  Map<int> SelectedSkillId;
  AnimalScoreType MoodLevel = 0;
  int Hp = 0, RoundNum = 0, SemestersNum = 0, FansNum = 0, TestNum = 0, CanSelectSkillNum = 0;
  int MoodLevelChangeNum = 0, HpChangeNum = 0, TrainMethodOverHpAdd = 0;
  int TestRunStyleNum = 0, TestMapId = 0, TestTemperatureValue = 0, TestTemperatureType = 0;
  int CompetitionRankRequest = 0;
  int TrainMethodReduceDifficulty = 0;
  roster::BigAnimalData BigAnimalData;
  // By TrainMethodType.
  Map<int> TrainMethodFailRate, TrainMethodLv;
  Map<std::vector<int>> TrainMethodAccompanyingCoach{{1, {}}, {2, {}}, {3, {}}, {4, {}}};
  Map<int> CoachAccompanyingCount;  // by coach
  // Increase of each stat, by roster::AthleteAttrType.
  Map<int> TrainMethodOverAttAdd, TrainMethodOverCoachAccompanyAttAdd, TrainStartSupplyAttAdd;
};

class TrainManager : public engine::Singleton<TrainManager> {
 public:
  TrainState State;

  void ResetTrainData() { State = {}; }
  // Returns "G", "G+", … "SS", or an empty text for other values.
  static std::string_view GetScoreLevelTextValue(AnimalScoreType score);
  // Always 0, because all scores look the same.
  static int GetScoreLevel(AnimalScoreType) { return 0; }
  static engine::Color GetTextColorByScore(AnimalScoreType) { return {1, 1, 1, 1}; }
};

}  // namespace racer::home
