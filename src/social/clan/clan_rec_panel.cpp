/*
 * Supplies the clan-specific parts of GroupRecPanel: the request, the event that brings its
 * answer, the dialog for a chosen clan and the member limit.
 */
#include "social/clan/clan_rec_panel.h"

#include "social/base/event_name_const.h"
#include "social/base/social_controller.h"
#include "social/clan/clan_handler.h"
#include "social/clan/clan_screens.h"

namespace racer::social {

RACER_COMPONENT(ClanRecPanel);

engine::Event<const Group::Groups&>& ClanRecPanel::GetRecommendEvent() const {
  return core::Context::Services<SocialController>().group.listener.OnGroupClanRecommendResp;
}

// Sends the request and returns the event name that goes with it, not the clans.
std::string_view ClanRecPanel::GetGroupRecommend() {
  core::Context::Services<SocialController>().group.GetClanRecommend();
  return EventNameConst::GroupClanRecommend;
}

void ClanRecPanel::OnClickItem(const LocalGroup& group) {
  core::Open<ClanJoinDetailDialog>(ClanJoinDetailDialogCtx{{}, group});
}

std::int32_t ClanRecPanel::GetMemberMax() const { return ClanManager::GetConfig().ClanMemberLimit; }

}  // namespace racer::social
