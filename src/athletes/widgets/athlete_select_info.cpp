#include "athletes/widgets/athlete_select_info.h"

#include "athletes/roster/athlete_info.h"
#include "athletes/traits/trait_util.h"
#include "athletes/traits/trait_view.h"
#include "core/screen/ui_camera.h"
#include "engine/text/text.h"

namespace racer::athletes {

RACER_COMPONENT(AthleteSelectInfo);

void AthleteSelectInfo::SetAthleteInfo(const AthleteInfo& info) {
  athleteName->SetText(info.GetDisplayName());
  traitViewUGUI->SetTrait(TraitUtil::GetTrait(info).first);
}

void AthleteSelectInfo::UpdateInfoPos(engine::Vector3 position, const engine::Camera& camera) {
  const engine::Camera& ui = *core::UICamera::Current->UiCam;
  GetTransform().SetPosition(ui.ScreenToWorld(camera.WorldToScreen(position)) + offset);
}

}  // namespace racer::athletes
