#pragma once

#include "home/beat_run/beat_run_data.h"
#include "net/config/boot_config_manager.h"
#include "net/push/reliable_requests.h"
#include "net/push/routes.h"
#include "progression/activity/activity_manager.h"
#include "proto/pvp.pb.h"

namespace racer::home {

class BeatRunManager;

// Published when the server has sent the player's results. The result screen of a run waits for it.
struct EventGameOver {};

// Published when a page of the world ranking has arrived.
struct EventBeatRunRank {
  pb::PvpRankResp Resp;
};

class BeatRunMsgHandler : public net::ManagerMsgHandler<BeatRunManager> {
 public:
  using ManagerMsgHandler::ManagerMsgHandler;
  void AddListener() override;
};

// Manages the beat run as an activity: the player's results, all songs, and the current song.
class BeatRunManager : public core::ManagerOf<BeatRunManager, BeatRunMsgHandler>,
                       public progression::IActivitySubManager {
 public:
  static constexpr std::int32_t MaxScore = 99999;

  std::shared_ptr<const home::BeatRunUserData>
      BeatRunUserData;                           // null until received from the server
  std::vector<BeatRunLevelConfig> LevelConfigs;  // loaded when the menu first opens
  // The song that is being played, and its beats.
  BeatRunLevelConfig LevelConfig;
  std::vector<BeatRunBeatConfig> LevelBeatConfig;

  void Init() override;
  void OnBeatRunSync(const pb::BeatRunSync& sync);
  void OnBeatRunRankReq(const pb::PvpRankResp& page);
  // Reports a finished run. A new best score is resent until the server has recorded it.
  void BeatRunFinishReq(std::int32_t score);

  void LoadLevelConfigData();
  // Selects the song to play. Returns false if it cannot be played.
  [[nodiscard]] bool OnRaceLevelResp(std::int32_t levelId);

  bool CheckIsCloseLevel(std::int32_t levelId) const;
  std::int32_t GetBestScore(std::int32_t levelId) const;
  std::int32_t GetTotalScore() const;  // without closed levels
  // Returns the number of levels up to that difficulty and the sum of their best scores, without
  // closed levels.
  std::pair<std::int32_t, std::int32_t> GetTotalScoreWithDifficultyLevel(
      std::int32_t difficultyId) const;
  // The total score in easier songs that unlocks the songs of a difficulty.
  std::int32_t GetUnlockScore(std::int32_t difficultyId) const;
  bool IsOpen(const BeatRunLevelConfig& level) const;
  // Returns the name and the number of the grade.
  static std::pair<std::string, std::int32_t> GetGrade(std::int32_t score);

 private:
  bool CanBePlayed() const;
  // Returns when the report of a new best score counts as received.
  net::ReliableRequests::Outcome Expect(const pb::ActivityGameFinishReq& report);

  net::ReliableRequests results;
};

}  // namespace racer::home
