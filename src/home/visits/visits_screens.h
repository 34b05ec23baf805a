#pragma once

#include <memory>

#include "core/dialog/open.h"

// Homes of other players. HubManager::LoadOtherLayout goes to one.
namespace racer::home {

struct HubDataGuest;

class VisitHomeListDialog;    // whom to visit
class VisitorHomeInfoDialog;  // whose home it is; stands over the room during a visit
struct VisitorHomeCtx : core::DialogContext {
  std::shared_ptr<HubDataGuest> GuestInfo;
};

}  // namespace racer::home
