#include "net/push/refusals.h"

#include <algorithm>

#include "core/dialog/tips_dialog.h"
#include "engine/data/localisation.h"
#include "net/push/resp_code.h"
#include "net/push/ws_client_events.h"
#include "net/ws/ws_client.h"

namespace racer::net {

using Events = WsClientEvents;

namespace {

// Without a code or a request it fits all. The first one counts.
struct Reason {
  std::int32_t errCode;
  std::string_view request;
  const char* term;
};
constexpr Reason Reasons[] = {
    {RespCode::Friend_1013, "", "tip_self_friend_reach_max"},
    {RespCode::Friend_1014, "", "tip_other_friend_reach_max"},
    {RespCode::Group_1019, "", "tip_club_already_has"},
    {0, Events::GroupJoin, "tip_group_join_refused"},
    {0, Events::GroupCreate, "tip_group_card_refused"},
    {0, Events::GroupInfoSet, "tip_group_card_refused"},
    {0, Events::HubOtherLayout, "tip_home_visit_fail"},
    {RespCode::Error_403, Events::RelayRaceMatch, "tip_event_relay_rest"},
    {RespCode::Error_403, Events::ArenaBattleStart, "label_event_relay_rest"},
    {0, "", "unknown_error"},
};

// What the game asks without the player, and what bears the sign of its failure itself.
constexpr std::string_view Unasked[] = {
    Events::FriendList,
    Events::GroupInfo,
    Events::GroupJoinedList,
    Events::GroupAllMemberList,
    Events::GroupAdminApplicationList,
    Events::UserInfo,
    Events::GuideSave,
    Events::ModuleEnter,
    Events::AdvertiseReport,
    Events::HubSaveAthletePlay,
    Events::HubSaveInteractState,
    Events::ChatSend,
    Events::IapOrderVerify,
};

bool IsUnasked(std::string_view request) {
  return request.starts_with("report.") || request.starts_with("launch.") ||
         std::ranges::count(Unasked, request) > 0;
}

}  // namespace

void TellFailure(std::string_view request, std::int32_t errCode) {
  if (IsUnasked(request)) return;
  // Then nothing could be sent.
  const bool isCut = errCode == 0 && !WsClient::Instance().IsConnected();
  if (isCut) return core::TipsDialog::ShowDialog(engine::Localise("info_connect_error"));
  const auto* const reason = std::ranges::find_if(Reasons, [&](const Reason& one) {
    return (one.errCode == 0 || one.errCode == errCode) &&
           (one.request.empty() || one.request == request);
  });
  core::TipsDialog::ShowDialog(engine::Localise(reason->term));
}

}  // namespace racer::net
