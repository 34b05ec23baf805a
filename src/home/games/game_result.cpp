/*
 * Shows the rating of a hit as an image that pops up, rises and vanishes. ResultAnim puts the
 * image back to its start, picks one of two sprites and plays the matching sound. A new rating
 * cuts off the one before, and the place to start from is the one that OnCreated has stored.
 */
#include "home/games/game_result.h"

#include "core/audio/audio_controller.h"
#include "engine/ui/canvas_group.h"

namespace racer::home {

RACER_COMPONENT(GameResult);

using core::AudioConstant;
using engine::Tween;

void GameResult::OnCreated() {
  defPos = resultImage->GetLocalPosition();
  resultImage->Require<engine::CanvasGroup>().SetAlpha(0);
}

void GameResult::ResultAnim(bool green) {
  constexpr float Height = 500, RiseTime = 2, FadeTime = 0.5f, PopTime = 0.2f;
  constexpr float Tilt = 5;  // degrees, to alternating sides
  anim.Kill();
  auto& group = resultImage->Require<engine::CanvasGroup>();
  group.SetAlpha(0);
  resultImage->SetLocalPosition(defPos);
  resultImage->SetLocalScale(1.4f);
  resultImage->SetLocalEuler({0, 0, resultImage->GetLocalEuler().z > 0 ? -Tilt : Tilt});
  // The list needs both sprites, because at() throws for a missing index.
  resultSprites.at(0)->SetActive(green);
  resultSprites.at(1)->SetActive(!green);
  core::AudioController::PlayShotWithLoad(green ? AudioConstant::SFXHubGamePerfect
                                                : AudioConstant::SFXHubGameGood);
  // All three motions start together: the scale settles after 0.2 s, the fade after 0.5 s, and the
  // image is hidden when the rise ends after 2 s.
  anim = engine::Sequence(*this)
             .Append(Tween::LocalMoveY(*resultImage, Height, RiseTime))
             .Join(Tween::Fade(group, 1, FadeTime))
             .Join(Tween::Scale(*resultImage, 1, PopTime).SetEase(engine::Ease::OutBack))
             .OnComplete([&group] { group.SetAlpha(0); });
}

}  // namespace racer::home
