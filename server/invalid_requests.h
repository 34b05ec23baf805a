#pragma once

#include <string_view>

namespace racer::server {

// Logs an invalid request, which the game never sends. Limits the number of lines per minute and
// their length, because a client that sends such requests may send them without end.
void LogInvalidRequest(std::string_view what, std::string_view words = {});

}  // namespace racer::server
