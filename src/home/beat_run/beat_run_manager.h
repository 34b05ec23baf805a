#pragma once

#include "home/beat_run/beat_run_data.h"
#include "net/config/boot_config_manager.h"
#include "net/push/routes.h"
#include "net/push/sure_requests.h"
#include "progression/activity/activity_manager.h"
#include "proto/pvp.pb.h"

namespace racer::home {

class BeatRunManager;

// The server has told the player's results anew; a finished run waits for it.
struct EventGameOver {};

// A page of the world ranking.
struct EventBeatRunRank {
  pb::PvpRankResp Resp;
};

class BeatRunMsgHandler : public net::ManagerMsgHandler<BeatRunManager> {
 public:
  using ManagerMsgHandler::ManagerMsgHandler;
  void AddListener() override;
};

// The beat run as an activity: the player's results, the songs, and the one that is played.
class BeatRunManager : public core::ManagerOf<BeatRunManager, BeatRunMsgHandler>,
                       public progression::IActivitySubManager {
 public:
  static constexpr std::int32_t MaxScore = 99999;

  std::shared_ptr<const home::BeatRunUserData>
      BeatRunUserData;                           // null until the server has told it
  std::vector<BeatRunLevelConfig> LevelConfigs;  // from the first menu on
  // Of the song that is played.
  BeatRunLevelConfig LevelConfig;
  std::vector<BeatRunBeatConfig> LevelBeatConfig;

  void Init() override;
  void OnBeatRunSync(const pb::BeatRunSync& sync);
  void OnBeatRunRankReq(const pb::PvpRankResp& page);
  // Told until the server has it.
  void BeatRunFinishReq(std::int32_t score);

  void LoadLevelConfigData();
  // Makes it the song that is played; false when it can't be.
  [[nodiscard]] bool OnRaceLevelResp(std::int32_t levelId);

  bool CheckIsCloseLevel(std::int32_t levelId) const;
  std::int32_t GetBestScore(std::int32_t levelId) const;
  std::int32_t GetTotalScore() const;  // of open levels
  // Open levels up to that difficulty, and the sum of their best scores.
  std::pair<std::int32_t, std::int32_t> GetTotalScoreWithDifficultyLevel(
      std::int32_t difficultyId) const;
  // Points that open the songs of a difficulty.
  std::int32_t GetUnlockScore(std::int32_t difficultyId) const;
  bool IsOpen(const BeatRunLevelConfig& level) const;
  // Its name and number.
  static std::pair<std::string, std::int32_t> GetGrade(std::int32_t score);

 private:
  bool CanBePlayed() const;
  net::SureRequests::Outcome Expect(const pb::ActivityGameFinishReq& report);  // of a best score

  net::SureRequests results;
};

}  // namespace racer::home
