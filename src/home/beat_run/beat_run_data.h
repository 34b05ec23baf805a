#pragma once

#include <cstdint>
#include <string>

#include "engine/base/ordered_map.h"
#include "progression/activity/activity_data.h"

// What the beat run is made of: songs, their beats, the fixed measures of a run, and its result.
namespace racer::home {

// A row of tables/BeatRunLevelConfig.csv. Levels count from 1 in the order of the table.
struct BeatRunLevelConfig {
  std::int32_t LevelId = 0;
  std::string LevelConfigName;  // the table of its beats
  std::int32_t Bpm = 0;
  std::int32_t Difficulty = 0;  // 0 to 2
  bool ExtendBeat = false;
  std::string LevelBgmName;  // the music; players read it as the title
  std::string ArtistName;
};
BOOST_DESCRIBE_STRUCT(BeatRunLevelConfig, (),
                      (LevelId, LevelConfigName, Bpm, Difficulty, ExtendBeat, LevelBgmName,
                       ArtistName))

// A row of a song's table. Beats count from 0 in the order of the song.
struct BeatRunBeatConfig {
  std::int32_t Id = 0, ObstacleId = 0;
  std::string Location;  // "x,y,beat": from side to side, height, and when, in beats of the song
  std::int32_t NoteName = 0, NoteOctave = 0;
  double NoteLength = 0;
};
BOOST_DESCRIBE_STRUCT(BeatRunBeatConfig, (),
                      (Id, ObstacleId, Location, NoteName, NoteOctave, NoteLength))

struct BeatRunGameConfig {
  float InitBeatPosZ = 200;  // so far ahead of the runner are beats; also the length of the lamps
  float BgmDelayTime = 2;    // seconds of running before the first beat
  std::int32_t LightInterval = 20;  // from lamp to lamp
  std::int32_t PlayerSpeed = 40;    // units a second
  std::string ImpactSound = "SE_KEY3";
  float SoundVolume = 0.15f;
};
struct BeatRunConstant {
  static inline const home::BeatRunGameConfig BeatRunGameConfig;
  static constexpr const char* BeatRunLevelConfigName = "BeatRunLevelConfig";
};

// The player's results of the running activity.
struct BeatRunUserData : progression::IActivityExData {
  std::int32_t ActivityId = 0;
  engine::OrderedMap<std::int32_t, std::int32_t> LevelScore;  // the best ones
  engine::OrderedMap<std::int32_t, std::int32_t> LevelClose;  // who stands here is closed
  std::int32_t Pid = 0;                                       // goes back to the server as it came

  std::int32_t GetBestScore(std::int32_t levelId) const {
    const auto best = LevelScore.find(levelId);
    return best == LevelScore.end() ? 0 : best->second;
  }
};

enum class MarkType { SS = 1, S = 2, A = 3, B = 4, C = 5 };
BOOST_DESCRIBE_ENUM(MarkType, SS, S, A, B, C)

// The result of a run. Beats at the same place of the lane are a group: combos count groups.
struct BeatRunBattleRecord {
  std::int32_t LevelId = 0;
  std::int32_t Score = 0;
  std::int32_t Grade = 0;  // a MarkType
  std::string LevelName;
  std::int32_t MaxCombo = 0, FullCombo = 0;  // reached; possible
  bool IsNewRecord = false;
};

// A run while it lasts. Groups count from 1.
struct BeatRunBattleData {
  std::int32_t LevelId = 0;
  float StartTime = 0;  // of the music when the runner starts; below 0 it begins later than he
  float StartZ = 0, EndZ = 0;                  // the first and the last beat on the lane
  std::int32_t StartIndex = 0;                 // the first beat that is not there from the start
  float CurrentBeatZ = 0;                      // the newest group on the lane
  std::int32_t CurrentGroupId = 0;             // …
  std::int32_t LastComboGroupId = 0;           // that made the last step of a combo
  std::int32_t CurrentPlayerGroupId = 0;       // that the runner has touched or passed last
  std::int32_t CurrentLightId = 0;             // up to which the lamps have pulsed
  std::int32_t BeatCount = 0, GroupCount = 0;  // of the song
  float BeatRunScore = 0;
  std::int32_t Combo = 0;
};

// What happens in a run, for its screens. Published on the app's bus.
struct BeatRunUpdateCountDownEvent {
  std::int32_t CountDown = 0;  // 0: go
};
struct BeatRunStartRunEvent {};
struct BeatRunUpdateScoreEvent {
  std::int32_t Score = 0;
};
struct BeatRunUpdateComboEvent {
  std::int32_t Combo = 0;
};
struct BeatRunCloseAllDialogEvent {};  // the run has ended

}  // namespace racer::home
