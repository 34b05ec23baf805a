#pragma once

#include <string_view>

namespace racer::server {

// Logs a request that no game sends. Limits the lines per minute and their length, because such a
// client may send anything without end.
void LogInvalidRequest(std::string_view what, std::string_view words = {});

}  // namespace racer::server
