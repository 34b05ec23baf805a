#pragma once

#include "home/games/hub_game_dialog.h"

namespace racer::engine {
class MeshRenderer;
class ParticleSystem;
}  // namespace racer::engine

namespace racer::home {

// The scene of the tower. Camera and background rise with the athlete.
class PickBoardScene : public roster::GameBaseScene {
 public:
  engine::Ref<engine::SceneObject> board;  // shown until the game begins
  engine::Ref<engine::Transform> sceneBg;
  engine::Ref<engine::ParticleSystem> effect;  // shown for a landing

  void Rise(float height);

 private:
  BOOST_DESCRIBE_CLASS(PickBoardScene, (GameBaseScene), (board, sceneBg, effect), (), ())
};

// The jumping game. Boards swing above each other, and a tap jumps to the next one. Boards left
// behind move to the top, so the tower never ends.
class GamePickBoardDialog : public HubGameDialog {
 public:
  void Show() override;
  void OnDestroyed() override;

 protected:
  void UpdateGame() override;

 private:
  struct boardData {
    engine::Ref<engine::Transform> board;
    float speed = 0;  // to the right when positive
    float width = 1;
    float MoveDis = 1;  // how far it swings to each side
    engine::Color materialColor;
    engine::Ref<engine::MeshRenderer> renderer;
  };

  static constexpr int BoardCount = 8;
  static constexpr float boardThickness = 0.1f, boardDis = 2.3f;
  static constexpr float gg = 18;                // gravity
  static constexpr float perfectDisPer = 0.33f;  // of a board's width

  void GameStart();
  void AddBoard(int index);
  void MoveBoards();
  void Jump();
  void MoveJumper();
  void Fly(engine::Vector3 place, float x);
  void Land(float distance);
  void LandPerfectly();
  void EndJump();
  void EndFall(float top);
  float GetTop() const;
  static void Squash(engine::Transform& object, engine::Vector3 to);

  engine::Ref<engine::SceneObject> PickBoardScenePreb, boardPreb;
  engine::Vector3 boardFirstPos{0, 2.568f, 20.278f};

  engine::Ref<PickBoardScene> pickBoardScene;
  engine::Ref<engine::Transform> anim;  // the athlete's parent, which jumps; null until loaded
  std::vector<boardData> boards;
  bool jumping = false;
  int stepIdx = 0;          // the board that the athlete stands on or jumps to
  int bottomStepIdx = 0;    // the next board to move to the top
  float stepCenterDis = 0;  // the athlete's distance from the center of that board
  float jumpSpeed = 0;
  float missStepTime = 0;  // seconds left of a fall
  int jumpNum = 0;
  int perfectNum = 0;  // perfect landings in a row

  BOOST_DESCRIBE_CLASS(GamePickBoardDialog, (HubGameDialog), (), (),
                       (PickBoardScenePreb, boardPreb, boardFirstPos))
};

}  // namespace racer::home
