#pragma once

#include <functional>

#include "core/items/reward_data.h"
#include "engine/base/ordered_map.h"
#include "engine/scene/scene_object.h"
#include "home/games/game_model.h"

namespace racer::engine {
class Text;
}

namespace racer::home {

class GameResult;

// The common part of the home's games. Handles the start, the score, the ratings of hits and the
// exit, and reports to the server. Part of every game's dialog. Template: games/score_panel.
class HubGameBasePanel : public engine::Component {
 public:
  GameModel gameModel = GameModel::None;
  bool GameStartFlag = false;  // whether the player's taps count

  void Setup(std::int32_t athleteId, std::function<void()> close, std::function<void()> start);
  void StartClick();
  // Closes the game. Once it has started, asks for confirmation first.
  void OnClickBack();

  void AddScore(bool perfect);
  // Shows the number of perfect hits in a row.
  void SetTurnNum(int num);
  std::int32_t GetScore() const { return Score; }

 private:
  void ReportStage();
  void OnQuite();
  void OnStageReward(const GameStageReward& event);

  engine::Ref<engine::SceneObject> background, scoreObj;  // the start screen; the scoreboard
  engine::Ref<GameResult> result;
  engine::Ref<engine::Text> scoreText, turnNumText;

  std::int32_t Score = 0;
  HomeGameModelCfg Cfg;
  std::function<void()> onClose, onStart;
  std::int32_t athId = 0;
  bool played = false;
  std::int32_t LastMaxScore = 0;
  std::int32_t lastSyncScore = 0;  // the score up to the last reported stage
  engine::OrderedMap<std::int32_t, std::int32_t> rewards;  // of this game, by item ID

  BOOST_DESCRIBE_CLASS(HubGameBasePanel, (Component), (gameModel, StartClick, OnClickBack), (),
                       (background, scoreObj, result, scoreText, turnNumText))
};

}  // namespace racer::home
