#include "athletes/widgets/athlete_select_info.h"

#include "athletes/traits/trait_view.h"
#include "core/screen/ui_camera.h"
#include "engine/text/text.h"
#include "roster/athletes/athlete_info.h"
#include "roster/athletes/trait_util.h"

namespace racer::athletes {

RACER_COMPONENT(AthleteSelectInfo);

void AthleteSelectInfo::SetAthleteInfo(const roster::AthleteInfo& info) {
  athleteName->SetText(info.GetDisplayName());
  traitViewUGUI->SetTrait(roster::TraitUtil::GetTrait(info).first);
}

void AthleteSelectInfo::UpdateInfoPos(engine::Vector3 position, const engine::Camera& camera) {
  constexpr engine::Vector3 Hat{0, 0.06f, 0};  // the tallest ones stand out above the head
  seenBy = &camera;
  place = position + Hat;
  Place();
}

void AthleteSelectInfo::Place() {
  if (!seenBy) return;
  const engine::Camera& ui = *core::UICamera::Current->UiCam;
  GetTransform().SetPosition(ui.ScreenToWorld(seenBy->WorldToScreen(place)) + offset);
}

}  // namespace racer::athletes
