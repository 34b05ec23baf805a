/*
 * Turns the list in main_events.inc into typed compile-time constants, which tie each event's text
 * to its request and push types.
 */
#pragma once

#include "net/ws/pb.h"
#include "proto/socket_event.h"

namespace server_api_params {
// Declarations are enough to name these classes as template arguments; code that creates or reads
// such a message needs its full definition.
class ActivityRankReq;
class ActivityRankResp;
class ConfigControllerPush;
class LaunchCheckResp;
class LaunchConfigConfirmReq;
class LaunchEventConfirmReq;
class LaunchProgressResp;
class LaunchTopicConfirmReq;
class MailChange;
class MailClaim;
class MailSync;
class PvpMatchRoomChangeResp;
class PvpRankReq;
class PvpRankResp;
class PvpSingleMatchReq;
class RelayRaceNewSync;
class RelayRaceReq;
class TaskClaimReq;
class TaskMultiClaimReq;
class TaskRefreshReq;
class TaskRefreshResp;
class TimingRaceNewSync;
class TimingRaceReq;
}  // namespace server_api_params

namespace racer::net {

// The events of the main socket: WsClientEvents::ShopBuy. proto/main_events.inc lists them.
struct WsClientEvents {
// Each macro turns one kind of list entry into a constant. ANSWER ignores its third argument and
// uses No as the request type.
#define EVENT(Name, text, Request, Push) static constexpr SocketEvent<Request, Push> Name{text};
#define ORDER(Name, text, Request, Push) static constexpr OrderEvent<Request, Push> Name{{text}};
#define ANSWER(Name, text, request, Push) static constexpr SocketEvent<No, Push> Name{text};
#include "proto/main_events.inc"
#undef EVENT
#undef ORDER
#undef ANSWER
};

}  // namespace racer::net
