/*
 * Keeps a label above a model by projecting a point over its head from the model's camera into the
 * UI. UpdateInfoPos stores the camera, model and head position, and Place repeats the projection
 * in each late update.
 */
#include "athletes/widgets/athlete_select_info.h"

#include "athletes/traits/trait_view.h"
#include "core/screen/ui_camera.h"
#include "engine/text/text.h"
#include "roster/athletes/athlete_info.h"
#include "roster/athletes/trait_util.h"
#include "roster/model/soldier_run_base.h"

namespace racer::athletes {

RACER_COMPONENT(AthleteSelectInfo);

void AthleteSelectInfo::SetAthleteInfo(const roster::AthleteInfo& info) {
  athleteName->SetText(info.GetDisplayName());
  traitViewUGUI->SetTrait(roster::TraitUtil::GetTrait(info));
}

void AthleteSelectInfo::UpdateInfoPos(const roster::SoldierRunBase& value,
                                      const engine::Camera& camera) {
  seenBy = &camera;
  model = &value;
  head = value.headTop->GetTransform().GetPosition();
  // Makes Place read the hat of the new model.
  hat = 0;
  Place();
}

void AthleteSelectInfo::Place() {
  constexpr float Gap = 0.06f;
  // Late updates can come before the first UpdateInfoPos.
  if (!seenBy) return;
  // The hat loads after the athlete. Its height is only read once, because the hat moves with the
  // head.
  if (hat == 0 && model) hat = std::min(model->GetHatHeight(), hatRoom);
  // With the head at height 1.6 and a hat of 0.3 limited to 0.2, the label is placed at 1.6 + 0.2
  // + 0.06 = 1.86.
  const engine::Vector3 place = head + engine::Vector3(0, hat + Gap, 0);
  const engine::Camera& ui = *core::UICamera::Current->UiCam;
  GetTransform().SetPosition(ui.ScreenToWorld(seenBy->WorldToScreen(place)) + offset);
}

}  // namespace racer::athletes
