/*
 * Connects the ranking panels to the server. Page requests go out through the WebSocket client,
 * and the replies come back as events of the PvP manager's listener, to which each panel
 * subscribes in OnCreated. The inherited HandData then refreshes the pinned row through
 * MakeSelfInfo and adds the rows of the page. Requests and replies are separate, so a panel relies
 * on the page number in the reply to tell whether it still needs the rows.
 */
#include "modes/pvp/pvp_rank_panels.h"

#include "core/services/context.h"
#include "modes/pvp/pvp_manager.h"
#include "modes/shared/rank_info_utils.h"
#include "net/push/ws_client_events.h"
#include "net/ws/ws_client.h"
#include "social/clan/clan_handler.h"
#include "social/clan/clan_screens.h"
#include "social/groups/group_convert.h"

namespace racer::modes {

using engine::Bind;
using net::WsClientEvents;

RACER_COMPONENT(PlayerRankListPanel);
RACER_COMPONENT(PlayerStageRankListPanel);
RACER_COMPONENT(ClanRankListPanel);
RACER_COMPONENT(GroupRankItem);

namespace {

PvPListener& GetListener() { return core::Context::Services<PvPManager>().Listener; }

}  // namespace

void SendRankReq(std::string_view event, std::int32_t page, std::int32_t sid) {
  pb::PvpRankReq request;
  request.set_page(page);
  request.set_sid(sid);
  net::WsClient::Instance().SendEvent(event, request);
}

void PlayerRankListPanel::OnCreated() {
  GetListener().PvpRank += Bind<&PlayerRankListPanel::HandData<pb::PvpRankResp>>(this);
}

void PlayerRankListPanel::RequestPage(std::int32_t page) {
  SendRankReq(WsClientEvents::PvPRank, page);
}

// The score and rank in this result do not matter to the pinned row, because SetSelfItem
// overwrites both with the values from the page.
std::optional<pb::RankUserInfo> PlayerRankListPanel::MakeSelfInfo() const {
  return RankInfoUtils::GetSelfRankInfo();
}

void PlayerStageRankListPanel::OnCreated() {
  GetListener().PvpStageRank += Bind<&PlayerStageRankListPanel::HandData<pb::PvpRankResp>>(this);
}

void PlayerStageRankListPanel::RequestPage(std::int32_t page) {
  SendRankReq(WsClientEvents::StageRank, page);
}

std::optional<pb::RankUserInfo> PlayerStageRankListPanel::MakeSelfInfo() const {
  return RankInfoUtils::GetSelfRankInfo();
}

void ClanRankListPanel::OnCreated() {
  GetListener().GroupRank += Bind<&ClanRankListPanel::HandData<pb::GroupRankResp>>(this);
}

void ClanRankListPanel::RequestPage(std::int32_t page) {
  const auto clan = social::ClanHandler::GetLocalClan();
  pb::GroupRankReq request;
  request.set_page(page);
  // A player without a clan still gets the ranking: the request is sent without a group id.
  if (clan) request.set_groupid(clan->GroupID);
  net::WsClient::Instance().SendEvent(WsClientEvents::GroupRank, request);
}

std::optional<pb::GroupInfo> ClanRankListPanel::MakeSelfInfo() const {
  const auto clan = social::ClanHandler::GetLocalClan();
  // An empty result makes SetSelfItem hide the pinned row.
  if (!clan) return std::nullopt;
  return social::GroupConvert::LocalToServerData(*clan);
}

void GroupRankItem::Setup(const pb::GroupInfo& data) {
  // Keeps a copy because OnClick needs the whole message later, after this call has returned.
  group = data;
  place->SetRank(data.rank());
  clanName->SetText(data.groupname());
  clanIcon->Setup(data.faceurl());
  scoreText->SetText(std::to_string(data.trophy()));
  numText->SetText(
      fmt::format("{}/{}", data.membercount(), social::ClanManager::GetConfig().ClanMemberLimit));
}

void GroupRankItem::OnClick() {
  core::Open<social::ClanJoinDetailDialog>(
      social::ClanJoinDetailDialogCtx{{}, social::GroupConvert::ServerDataToLocal(group)});
}

}  // namespace racer::modes
