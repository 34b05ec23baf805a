#pragma once

#include <cstdint>
#include <string>

#include "engine/base/find_value.h"
#include "engine/base/ordered_map.h"
#include "progression/activity/activity_data.h"

// The data of the beat run: songs, their beats, constants and results.
namespace racer::home {

// A song, as a row of tables/BeatRunLevelConfig.csv. Level IDs start at 1, in the order of the
// table.
struct BeatRunLevelConfig {
  std::int32_t LevelId = 0;
  std::string LevelConfigName;  // name of the table with its beats
  std::int32_t Bpm = 0;
  std::int32_t Difficulty = 0;  // 0 (easy) to 2 (expert)
  bool ExtendBeat = false;
  std::string LevelBgmName;  // the music file, and the title that players see
  std::string ArtistName;
};
BOOST_DESCRIBE_STRUCT(BeatRunLevelConfig, (),
                      (LevelId, LevelConfigName, Bpm, Difficulty, ExtendBeat, LevelBgmName,
                       ArtistName))

// A beat, as a row of a song's table. IDs start at 0, in the order of the song.
struct BeatRunBeatConfig {
  std::int32_t Id = 0, ObstacleId = 0;
  std::string Location;  // "x,y,beat": horizontal position, height, and time in beats
  std::int32_t NoteName = 0, NoteOctave = 0;
  double NoteLength = 0;
};
BOOST_DESCRIBE_STRUCT(BeatRunBeatConfig, (),
                      (Id, ObstacleId, Location, NoteName, NoteOctave, NoteLength))

struct BeatRunGameConfig {
  float InitBeatPosZ = 200;  // beats appear this far ahead; also the length of the row of lamps
  float BgmDelayTime = 2;    // seconds of running before the first beat
  std::int32_t LightInterval = 20;  // distance between lamps
  std::int32_t PlayerSpeed = 40;    // units per second
  std::string ImpactSound = "SE_KEY3";
  float SoundVolume = 0.15f;
};
struct BeatRunConstant {
  static inline const home::BeatRunGameConfig BeatRunGameConfig;
  static constexpr const char* BeatRunLevelConfigName = "BeatRunLevelConfig";
};

// The player's results in the current activity.
struct BeatRunUserData : progression::IActivityExData {
  std::int32_t ActivityId = 0;
  engine::OrderedMap<std::int32_t, std::int32_t> LevelScore;  // best scores by level ID
  engine::OrderedMap<std::int32_t, std::int32_t> LevelClose;  // keys: IDs of closed levels
  std::int32_t Pid = 0;                                       // returned to the server unchanged

  std::int32_t GetBestScore(std::int32_t levelId) const {
    return engine::GetValue(LevelScore, levelId);
  }
};

enum class MarkType { SS = 1, S = 2, A = 3, B = 4, C = 5 };
BOOST_DESCRIBE_ENUM(MarkType, SS, S, A, B, C)

// The result of a run. Beats at the same position on the lane form a group. Combos count groups.
struct BeatRunBattleRecord {
  std::int32_t LevelId = 0;
  std::int32_t Score = 0;
  std::int32_t Grade = 0;  // a MarkType
  std::string LevelName;
  std::int32_t MaxCombo = 0, FullCombo = 0;  // longest combo; longest possible one
  bool IsNewRecord = false;
};

// The state of a run in progress. Group IDs start at 1.
struct BeatRunBattleData {
  std::int32_t LevelId = 0;
  // The position in the song at which the runner starts, in seconds. If it is below 0, the song
  // starts that much later than the runner.
  float StartTime = 0;
  float StartZ = 0, EndZ = 0;             // positions of the first and last beat
  std::int32_t StartIndex = 0;            // index of the first beat that is created during the run
  float CurrentBeatZ = 0;                 // position of the newest group
  std::int32_t CurrentGroupId = 0;        // ID of the newest group
  std::int32_t LastComboGroupId = 0;      // the last group that counted for a combo
  std::int32_t CurrentPlayerGroupId = 0;  // the last group that was touched or missed
  std::int32_t CurrentLightId = 0;        // the last group for which the lamps have pulsed
  std::int32_t BeatCount = 0, GroupCount = 0;  // of the song
  float BeatRunScore = 0;
  std::int32_t Combo = 0;
};

// Events of a run, for its screens. Published on the app's bus.
struct BeatRunUpdateCountDownEvent {
  std::int32_t CountDown = 0;  // 0 means go
};
struct BeatRunStartRunEvent {};
struct BeatRunUpdateScoreEvent {
  std::int32_t Score = 0;
};
struct BeatRunUpdateComboEvent {
  std::int32_t Combo = 0;
};
struct BeatRunCloseAllDialogEvent {};  // published when the run has ended

}  // namespace racer::home
