/*
 * Runs a tower of eight swinging boards that are used again and again. Show loads the scene and
 * the athlete, GameStart adds the boards, and UpdateGame waits for both. Jump picks the next
 * board, Fly moves the athlete frame by frame, and Land either scores or begins a fall. The fields
 * jumping, jumpSpeed and missStepTime hold the state of a jump, so EndJump and EndFall both have
 * to leave the athlete standing, with no speed.
 */
#include "home/games/game_pick_board_dialog.h"

#include "engine/effects/particle_system.h"
#include "engine/loop/time.h"
#include "engine/math/random.h"
#include "engine/render/camera.h"
#include "engine/render/mesh_renderer.h"
#include "home/games/hub_game_base_panel.h"
#include "roster/model/soldier_run_base.h"

namespace racer::home {

RACER_COMPONENT(PickBoardScene);
RACER_COMPONENT(GamePickBoardDialog);

using engine::Time;
using engine::Tween;
using engine::Vector3;

void PickBoardScene::Rise(float height) {
  // Both parts move by the same height, so the background keeps its place in front of the camera.
  for (engine::Transform* part : {&sceneCamera->GetTransform(), sceneBg.Get()}) {
    part->SetLocalPosition(part->GetLocalPosition() + Vector3(0, height, 0));
  }
}

void GamePickBoardDialog::Show() {
  HubGameDialog::Show();
  background->SetActive(false);
  pickBoardScene = MakeStage<PickBoardScene>(*PickBoardScenePreb);
  pickBoardScene->CreateAnimal(dialogContext.AthId, [this] {
    background->SetActive(true);
    anim = &pickBoardScene->GetAnimalContent().GetTransform();
  });
  Ready([this] { GameStart(); });
}

void GamePickBoardDialog::GameStart() {
  pickBoardScene->board->SetActive(false);
  for (int i = 0; i < BoardCount; ++i) AddBoard(i);
}

void GamePickBoardDialog::AddBoard(int index) {
  constexpr float Width = 1.4f;
  engine::SceneObject& object = engine::Instantiate(*boardPreb, &pickBoardScene->GetObject());
  engine::Transform& place = object.GetTransform();
  // Boards are 2.3 apart: with the default first position, board 3 lies at 2.568 + 3 * 2.3 =
  // 9.468.
  place.SetLocalPosition(boardFirstPos + Vector3(0, boardDis * static_cast<float>(index), 0));
  place.SetLocalScale({Width, place.GetLocalScale().y, place.GetLocalScale().z});
  boardData board{.board = &place, .width = Width};
  board.MoveDis = 1 + engine::Random::Shared().Range(-0.7f, 0.21f);
  // The speed equals the swing distance, so a board needs about a second from the center to its
  // edge, however far it swings. Neighbors start in opposite directions.
  board.speed = index % 2 == 0 ? board.MoveDis : -board.MoveDis;
  board.renderer = object.GetComponentInChildren<engine::MeshRenderer>();
  // Kept so that a flash starts from and returns to the true color, even if another flash is still
  // showing.
  board.materialColor = board.renderer->GetOwnMaterial().color;
  boards.push_back(std::move(board));
}

void GamePickBoardDialog::UpdateGame() {
  if (boards.empty() || !anim) return;
  // Jumping stays true during a fall, so taps are ignored then too. Jump comes before MoveJumper,
  // which would otherwise carry the athlete along with the board he is leaving.
  if (!jumping && IsTapped()) Jump();
  MoveBoards();
  MoveJumper();
}

// Jumps up to 0.15 above the next board.
void GamePickBoardDialog::Jump() {
  jumping = true;
  // Board 7 is followed by board 0, which Land has moved to the top by then.
  stepIdx = (stepIdx + 1) % BoardCount;
  // Reaches speed² / (2 * gg) = 88.2 / 36 = 2.45, the board distance of 2.3 plus 0.15. It has to
  // change along with either of them.
  jumpSpeed = 9.391486f;
}

void GamePickBoardDialog::MoveBoards() {
  for (boardData& board : boards) {
    Vector3 place = board.board->GetLocalPosition();
    place.x += board.speed * Time::Delta();
    if (std::abs(place.x) >= board.MoveDis) {
      place.x = std::copysign(board.MoveDis, place.x);
      // Takes the direction from the edge instead of flipping it, so the board always heads back
      // inside.
      board.speed = -std::copysign(board.speed, place.x);
    }
    board.board->SetLocalPosition(place);
  }
}

float GamePickBoardDialog::GetTop() const {
  return boards[stepIdx].board->GetLocalPosition().y + boardThickness;
}

// The athlete moves with the board, but stays at the same x position during a jump.
void GamePickBoardDialog::MoveJumper() {
  Vector3 place = anim->GetLocalPosition();
  if (!jumping) {
    place.x = boards[stepIdx].board->GetLocalPosition().x + stepCenterDis;
    anim->SetLocalPosition(place);
  }
  // A speed other than 0 means that the athlete is in the air, jumping or falling.
  if (jumpSpeed != 0) Fly(place, place.x);
}

void GamePickBoardDialog::Fly(Vector3 place, float x) {
  const float top = GetTop();
  const float before = place.y;
  jumpSpeed -= gg * Time::Delta();
  place.y += jumpSpeed * Time::Delta();
  // On the way up the athlete is below the top as well, so only a downward speed counts as
  // landing. A fall that has begun cannot land again.
  const bool isLanding = place.y <= top && missStepTime == 0 && jumpSpeed < 0;
  // Rises by exactly the distance between two boards per jump, even if slow frames end the jump
  // below the board. Otherwise the athlete would slowly leave the screen.
  if (missStepTime == 0 && before < top)
    pickBoardScene->Rise((isLanding ? top : std::min(place.y, top)) - before);
  if (isLanding) {
    Land(std::abs(x - boards[stepIdx].board->GetLocalPosition().x));
    // After a hit, EndJump has cleared jumping and the athlete is set on the board. After a miss
    // it is still true, and he drops on past it.
    if (!jumping) place.y = top;
  }
  anim->SetLocalPosition(place);
  if (missStepTime == 0) return;
  missStepTime -= Time::Delta();
  if (missStepTime <= 0) EndFall(top);
}

void GamePickBoardDialog::Land(float distance) {
  constexpr float FallTime = 2;
  const float width = boards[stepIdx].width;
  // A board of width 1.4 catches the athlete up to 0.7 from its center, and a landing is perfect
  // up to 0.7 * 0.33 = 0.231.
  if (distance > width / 2) {
    perfectNum = 0;
    missStepTime = FallTime;
  } else {
    const bool isPerfect = distance <= width * perfectDisPer / 2;
    perfectNum = isPerfect ? perfectNum + 1 : 0;
    if (isPerfect) LandPerfectly();
    panel->AddScore(isPerfect);
    EndJump();
  }
  // Misses count too, since EndFall puts the athlete on the missed board. The first landing moves
  // nothing, so the board just left stays below him. The second, on board 2, moves board 0 up by 8
  // * 2.3 = 18.4.
  if (++jumpNum < 2) return;
  engine::Transform& bottom = *boards[bottomStepIdx].board;
  bottom.SetLocalPosition(bottom.GetLocalPosition() + Vector3(0, BoardCount * boardDis, 0));
  bottomStepIdx = (bottomStepIdx + 1) % BoardCount;
}

void GamePickBoardDialog::LandPerfectly() {
  constexpr float Flash = 1.8f, FlashTime = 0.3f;
  const boardData& board = boards[stepIdx];
  panel->SetTurnNum(perfectNum);
  Squash(*board.board, {1.2f, 0.7f, 1});
  const engine::Color& color = board.materialColor;
  board.renderer->GetOwnMaterial().color = {color.r * Flash, color.g * Flash, color.b * Flash,
                                            color.a * Flash};
  // The callback holds its own copies of the renderer and color, so it does not depend on the list
  // of boards.
  engine::DelayedCall(*board.renderer, FlashTime, [renderer = board.renderer, color] {
    renderer->GetOwnMaterial().color = color;
  });
}

void GamePickBoardDialog::EndJump() {
  engine::Transform& athlete = pickBoardScene->RunBase->GetTransform();
  pickBoardScene->effect->GetTransform().SetPosition(athlete.GetPosition() + Vector3(0, 0, 1));
  pickBoardScene->effect->Restart();
  // Squashes the model and not its parent anim, which carries the jump.
  Squash(athlete, {1.15f, 0.85f, 1});
  jumping = false;
  // Keeps the spot where he landed: at x 0.3 on a board at 0.1 he stays 0.2 to the right of its
  // center as it swings.
  stepCenterDis = anim->GetLocalPosition().x - boards[stepIdx].board->GetLocalPosition().x;
  jumpSpeed = 0;
}

// Puts the athlete on the board that was missed.
void GamePickBoardDialog::EndFall(float top) {
  missStepTime = 0;
  anim->SetLocalPosition(
      {boards[stepIdx].board->GetLocalPosition().x, top, anim->GetLocalPosition().z});
  jumping = false;
  // Without an offset he stands in the center of the board.
  stepCenterDis = jumpSpeed = 0;
}

void GamePickBoardDialog::Squash(engine::Transform& object, Vector3 to) {
  constexpr float HalfTime = 0.15f;
  // Has to come before the scale is read, or a half-squashed size could become the new rest size.
  Tween::KillAll(object, true);
  const Vector3 rest = object.GetLocalScale();
  engine::Sequence(object)
      .Append(Tween::Scale(object, rest * to, HalfTime))
      .Append(Tween::Scale(object, rest, HalfTime));
}

void GamePickBoardDialog::OnDestroyed() {
  for (const boardData& board : boards) {
    if (board.board) engine::Destroy(&board.board->GetObject());
  }
  HubGameDialog::OnDestroyed();
}

}  // namespace racer::home
