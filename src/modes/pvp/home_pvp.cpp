#include "modes/pvp/home_pvp.h"

#include "core/services/context.h"
#include "modes/pvp/pvp_manager.h"

namespace racer::modes {

using engine::Tween;

RACER_COMPONENT(HomePvp);

void HomePvp::OnEnabled() {
  constexpr float Step = 0.15f, Pause = 3.8f, GleamTime = 0.5f, Delay = 0.2f;
  const float end = btn->GetWidth() + gleam->GetWidth();
  btn->SetLocalScale(1);
  gleam->SetAnchoredX(-gleam->GetWidth() * 2);
  btnAnim = engine::Sequence(*this);
  for (int i = 0; i < 2; ++i) {
    btnAnim.Append(Tween::Scale(*btn, 0.95f, Step)).Append(Tween::Scale(*btn, 1, Step));
  }
  btnAnim.Insert(0, Tween::AnchoredMoveX(*gleam, end, GleamTime).SetEase(engine::Ease::Linear))
      .AppendInterval(Pause)
      .SetDelay(Delay)
      .SetLoops(engine::Endless);
}

void HomePvp::OnClick() { core::Context::Services<PvPManager>().UseTicket(); }

}  // namespace racer::modes
