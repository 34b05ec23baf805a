/*
 * Ties the visibility of one item to the team in the local database, first on creation and then
 * whenever a group of type Team is added or deleted.
 */
#include "social/team/team_home_tip.h"

#include "social/base/social_controller.h"
#include "social/team/team_handler.h"
#include "social/team/team_screens.h"

namespace racer::social {

RACER_COMPONENT(TeamHomeTip);

void TeamHomeTip::OnCreated() {
  auto& listener = core::Context::Services<SocialController>().group.listener;
  listener.OnJoinedGroupAdded += engine::Bind<&TeamHomeTip::OnGroupChange>(this);
  listener.OnJoinedGroupDeleted += engine::Bind<&TeamHomeTip::OnGroupChange>(this);
  // The events only report changes, so the present state is read once here.
  Setup();
}

void TeamHomeTip::Setup() { tipItem->SetActive(TeamHandler::IsInTeam()); }

void TeamHomeTip::OnGroupChange(const LocalGroup& group) {
  if (group.Is(GroupType::Team)) Setup();
}

void TeamHomeTip::OnTipClick() { core::Open<TeamPreviewDialog>(); }

}  // namespace racer::social
