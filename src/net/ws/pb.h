#pragma once

#include "proto/sync.pb.h"
#include "proto/ws.pb.h"

namespace racer {
// The messages of the main socket: pb::MailSync.
namespace pb = server_api_params;
}  // namespace racer
