/*
 * Animates the lobby's race button while it is enabled and spends a ticket when it is clicked.
 * OnEnabled builds two sequences, an endless pulse and a single shine, and OnDisabled kills both.
 */
#include "modes/pvp/home_pvp.h"

#include "core/services/context.h"
#include "modes/pvp/pvp_manager.h"
#include "progression/guide/guide_manager.h"

namespace racer::modes {

using engine::Tween;

RACER_COMPONENT(HomePvp);

void HomePvp::OnEnabled() {
  constexpr float Step = 0.15f, Pause = 3.8f, ShineTime = 1.5f, Delay = 0.2f;
  // A pulse may have been killed halfway, which would leave the button slightly shrunk.
  btn->SetLocalScale(1);
  btnAnim = engine::Sequence(*this);
  for (int i = 0; i < 2; ++i) {
    btnAnim.Append(Tween::Scale(*btn, 0.95f, Step)).Append(Tween::Scale(*btn, 1, Step));
  }
  // One round is two pulses of 0.3 and a pause of 3.8, so it repeats every 4.4.
  btnAnim.AppendInterval(Pause).SetDelay(Delay).SetLoops(engine::Endless);
  if (!btnUIShiny) return;
  btnUIShiny->SetActive(false);
  shine = engine::Sequence(*this)
              .AppendInterval(Delay)
              .AppendCallback([this] { btnUIShiny->SetActive(true); })
              .AppendInterval(ShineTime)
              .AppendCallback([this] { btnUIShiny->SetActive(false); });
}

void HomePvp::OnDisabled() {
  btnAnim.Kill();
  shine.Kill();
}

// If the player is faster than the coach, who points at this button, the guide goes on at the next
// screen.
void HomePvp::OnClick() {
  // Without a guide service the click still starts the race.
  if (auto* const guides = core::Context::FindService<progression::GuideManager>())
    guides->Skip(net::GuidePipelineType::PvpMatch, 1);
  core::Context::Services<PvPManager>().UseTicket();
}

}  // namespace racer::modes
