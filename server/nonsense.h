#pragma once

#include <string_view>

namespace racer::server {

// Tells the log of a request that no game sends. Who does may go on without end and say anything:
// only so many lines a minute are written, with the beginning of his words.
void ReportNonsense(std::string_view what, std::string_view words = {});

}  // namespace racer::server
