// Bodies to come.
#pragma GCC diagnostic ignored "-Wunused-parameter"
#include "race/view/hud/player_operate_view.h"

namespace racer::race {

// Each hook returns at once, so showing, hiding, finishing and running on change no state here,
// and the frame calls may come in any order.
void PlayerOperateView::InitView() {}
void PlayerOperateView::ShowView() {}
void PlayerOperateView::HideView() {}
void PlayerOperateView::OnUpdateOperate() {}
void PlayerOperateView::FixedUpdateOperate() {}
void PlayerOperateView::OnReachFinish(const AthleteUnitFullData& fullData) {}
void PlayerOperateView::OnRunOn(const AthleteUnitFullData& fullData) {}

}  // namespace racer::race
