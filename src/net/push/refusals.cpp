#include "net/push/refusals.h"

#include <algorithm>

#include "core/dialog/common_msg_dialog.h"
#include "core/dialog/tips_dialog.h"
#include "core/events/event_bus.h"
#include "core/events/launch_events.h"
#include "engine/data/localisation.h"
#include "net/push/resp_code.h"
#include "net/push/ws_client_events.h"
#include "net/ws/ws_client.h"

namespace racer::net {

using Events = WsClientEvents;

namespace {

// Matches any error code, but not a missing answer.
constexpr std::int32_t AnyRefusal = -1;

// Says which text tells the player why a request has failed. `request` is the beginning of the
// request's name, `term` the key of the text. A code of 0 and an empty name match everything. The
// first match counts.
struct Reason {
  std::int32_t errCode;
  std::string_view request;
  const char* term;
};
constexpr Reason Reasons[] = {
    {RespCode::Friend_1013, "", "tip_self_friend_reach_max"},
    {RespCode::Friend_1014, "", "tip_other_friend_reach_max"},
    {RespCode::Friend_601, "", "no_longer_friend"},
    {RespCode::Friend_1009, "", "is_not_friend"},
    {RespCode::Group_1019, "", "tip_club_already_has"},
    {RespCode::GroupIsGone, "", "guild_not_exist"},
    {RespCode::GroupIsFull, "group.application", "label_club_full"},
    {RespCode::GroupIsFull, "group.allapplication", "label_club_full"},
    {RespCode::GroupIsFull, "", "tip_group_join_refused"},
    {RespCode::NotInGroup, "", "tip_group_left"},
    {RespCode::AlreadyInClan, "", "tip_own_club_already"},
    {RespCode::AlreadyInTeam, "", "team_application_fail_in_team"},
    {RespCode::InvalidGroupCard, "", "tip_group_card_refused"},
    {RespCode::LeaderCannotLeave, "", "tip_club_leave_manager"},
    {RespCode::KickedFromGroup, "", "tip_group_thrown_out"},
    {RespCode::MailExpired, "", "tip_mail_over"},
    {RespCode::Res_402, "", "tip_no_resource"},
    {RespCode::Error_400, Events::ShopBuy, "tip_not_for_sale"},
    {RespCode::Error_400, Events::IapOrderCreate, "tip_not_for_sale"},
    {RespCode::Error_403, Events::ChatSend, "group_mute_switch_on"},
    {AnyRefusal, Events::ChatTranslate, "tip_not_translated"},
    {AnyRefusal, Events::GroupJoin, "tip_group_join_refused"},
    {RespCode::Error_403, "group.", "insufficient_permissions"},
    {AnyRefusal, Events::GroupCreate, "tip_group_card_refused"},
    {AnyRefusal, Events::GroupInfoSet, "tip_group_card_refused"},
    {0, Events::HubOtherLayout, "tip_home_visit_fail"},
    {RespCode::Error_403, Events::RelayRaceMatch, "tip_event_relay_rest"},
    {RespCode::Error_403, Events::ArenaBattleStart, "label_event_relay_rest"},
    {0, "", "unknown_error"},
};

// Requests whose failure is not shown here, because the game sends them by itself or reports their
// failure elsewhere.
constexpr std::string_view AutomaticRequests[] = {
    Events::FriendList,
    Events::GroupInfo,
    Events::GroupJoinedList,
    Events::GroupAllMemberList,
    Events::GroupAdminApplicationList,
    Events::UserInfo,
    Events::UserInfoQuery,
    Events::ConversationFieldUpdate,
    Events::GuideSave,
    Events::ModuleEnter,
    Events::AdvertiseReport,
    Events::HubSaveAthletePlay,
    Events::HubSaveInteractState,
    Events::HubSaveAll,
    Events::ArenaRewardClaim,
    Events::PvPMatchCancel,
    Events::IapOrderVerify,
    Events::IapPaymentFail,
};

bool IsAutomatic(std::string_view request) {
  return request.starts_with("report.") || request.starts_with("launch.") ||
         std::ranges::count(AutomaticRequests, request) > 0;
}

}  // namespace

void ShowFailure(std::string_view request, std::int32_t errCode) {
  if (IsAutomatic(request)) return;
  // If the server has sent no error code and the connection is down, the connection is the reason.
  const bool isCut = errCode == 0 && !WsClient::Instance().IsConnected();
  if (isCut) return core::TipsDialog::ShowDialog(engine::Localise("info_connect_error"));
  const auto* const reason = std::ranges::find_if(Reasons, [&](const Reason& one) {
    const bool fits =
        one.errCode == 0 || one.errCode == errCode || (one.errCode == AnyRefusal && errCode != 0);
    return fits && request.starts_with(one.request);
  });
  core::TipsDialog::ShowDialog(engine::Localise(reason->term));
}

void ShowDelay(std::string_view request) {
  if (!IsAutomatic(request)) core::TipsDialog::ShowDialog(engine::Localise("tip_no_answer_yet"));
}

void OfferRelaunch() {
  core::CommonMsgDialogCtx ctx;
  ctx.Title = engine::Localise("label_notice");
  ctx.Msg = engine::Localise("info_no_answer");
  ctx.BtnTxtPositive = engine::Localise("button_ok");
  ctx.BtnTxtNegative = engine::Localise("label_cancel");
  ctx.PositiveAction = [] { core::Bus().Publish(core::EventReLaunch{}); };
  core::Open<core::CommonMsgDialog>(std::move(ctx));
}

}  // namespace racer::net
