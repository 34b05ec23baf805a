/*
 * Turns refused requests into tips for the player. The constructor subscribes OnRefused to the
 * event bus; it drops refusals that do not concern social features or that the game caused by
 * itself, and shows the first matching reason.
 */
#include "social/base/refusal_tips.h"

#include <algorithm>

#include "core/dialog/tips_dialog.h"
#include "core/events/event_bus.h"
#include "engine/data/localisation.h"
#include "net/push/resp_code.h"
#include "social/base/event_name_const.h"

namespace racer::social {

using Events = EventNameConst;
using net::RespCode;

namespace {

// Without a code or an event it fits all. The first one counts.
struct Reason {
  std::int32_t errCode;
  std::string_view event;
  const char* term;
};
// Order matters: rows with a code precede rows with an event. A refused GroupJoin with code
// Group_1019 gives "tip_club_already_has", while one whose code is not listed gives
// "tip_group_join_refused". The last row must stay last, since it matches everything.
constexpr Reason Reasons[] = {
    {RespCode::Friend_1013, "", "tip_self_friend_reach_max"},
    {RespCode::Friend_1014, "", "tip_other_friend_reach_max"},
    {RespCode::Group_1019, "", "tip_club_already_has"},
    {0, Events::GroupJoin, "tip_group_join_refused"},
    {0, Events::GroupCreate, "tip_group_card_refused"},
    {0, Events::GroupInfoSet, "tip_group_card_refused"},
    {0, "", "unknown_error"},
};

// What the game asks by itself.
constexpr std::string_view Unasked[] = {
    Events::FriendList,
    Events::GroupInfo,
    Events::GroupJoinedList,
    Events::GroupAllMemberList,
    Events::GroupAdminApplicationList,
};

}  // namespace

RefusalTips::RefusalTips() { core::Bus().Subscribe(engine::Bind<&RefusalTips::OnRefused>(this)); }

void RefusalTips::OnRefused(const net::EventPushRefused& refusal) {
  const std::string& event = refusal.EventName;
  const bool isOfPeople = event.starts_with("friend.") || event.starts_with("group.") ||
                          event == Events::UserRecommend || event == Events::ChatTranslate;
  if (!isOfPeople || std::ranges::count(Unasked, event) > 0) return;
  const auto* const reason = std::ranges::find_if(Reasons, [&](const Reason& one) {
    return (one.errCode == 0 || one.errCode == refusal.ErrCode) &&
           (one.event.empty() || one.event == event);
  });
  // The search always finds a row, thanks to the catch-all at the end of Reasons, so `reason`
  // needs no check.
  core::TipsDialog::ShowDialog(engine::Localise(reason->term));
}

}  // namespace racer::social
