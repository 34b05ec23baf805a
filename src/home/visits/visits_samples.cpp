#include "core/dialog/samples.h"
#include "core/services/context.h"
#include "home/hub/hub_manager.h"

namespace racer::home {

namespace {

void Visit(const char* userId) { core::Context::Services<HubManager>().LoadOtherLayout(userId); }

}  // namespace

RACER_SAMPLE(VisitorHomeInfoDialog) { Visit("200058"); }

}  // namespace racer::home
