/*
 * Registers samples that open the visit list with friends, without adding any, and on its second
 * tab, and that reach the host's card by loading another player's home.
 */
#include "core/dialog/samples.h"
#include "core/services/context.h"
#include "home/hub/hub_manager.h"
#include "home/visits/visit_home_list_dialog.h"
#include "social/groups/group_samples.h"

namespace racer::home {

namespace {

void Visit(const char* userId) { core::Context::Services<HubManager>().LoadOtherLayout(userId); }

}  // namespace

RACER_SAMPLE(VisitHomeListDialog) {
  social::SampleGroups::AddFriends();
  core::Open<VisitHomeListDialog>();
}
RACER_SAMPLE(VisitHomeListDialog, NoFriends) { core::Open<VisitHomeListDialog>(); }
RACER_SAMPLE(VisitHomeListDialog, Strangers) {
  core::Open<VisitHomeListDialog>();
  // The Tab enum is private to the dialog; 1 is Others.
  core::Later<VisitHomeListDialog>([](auto& dialog) { dialog.ShowTab(1); });
}
RACER_SAMPLE(VisitorHomeInfoDialog) { Visit("200058"); }

}  // namespace racer::home
