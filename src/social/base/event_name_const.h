#pragma once

#include "net/push/ws_client_events.h"

namespace racer::social {

using EventNameConst = net::WsClientEvents;

}  // namespace racer::social
