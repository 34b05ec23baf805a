#pragma once

#include <google/protobuf/repeated_ptr_field.h>

#include "proto/sync.pb.h"

namespace racer::server {

class GameSession;

std::int64_t GetBalance(GameSession& session, int itemId);
// Adds them to what the player has, or takes negative ones away, and tells the new totals.
void ChangeBalances(GameSession& session,
                    const google::protobuf::RepeatedPtrField<server_api_params::Reward>& changes);

}  // namespace racer::server
