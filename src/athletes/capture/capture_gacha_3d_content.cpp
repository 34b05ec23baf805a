/*
 * Shows or hides the capsule machine when the event about the reward list arrives.
 */
#include "athletes/capture/capture_gacha_3d_content.h"

#include "core/events/event_bus.h"
#include "economy/resources/resources_screens.h"

namespace racer::athletes {

RACER_COMPONENT(CaptureGacha3DContent);

void CaptureGacha3DContent::OnCreated() {
  SubSceneBase::OnCreated();
  core::Bus().Subscribe<economy::EventShowRewardList>(
      engine::Bind<&CaptureGacha3DContent::OnShowRewardList>(this));
}

void CaptureGacha3DContent::OnShowRewardList(const economy::EventShowRewardList& event) {
  // The flag is the machine's new state: true shows it, false hides it.
  machine->SetActive(event.IsActive);
}

}  // namespace racer::athletes
