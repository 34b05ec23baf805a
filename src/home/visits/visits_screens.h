#pragma once

#include <memory>

#include "core/dialog/open.h"

// Screens for visits to other players' homes. Start a visit with HubManager::LoadOtherLayout.
namespace racer::home {

struct HubDataGuest;

class VisitHomeListDialog;    // players to visit
class VisitorHomeInfoDialog;  // the host's card, shown over the room during a visit
struct VisitorHomeCtx : core::DialogContext {
  std::shared_ptr<HubDataGuest> GuestInfo;
};

}  // namespace racer::home
