#pragma once

#include <cstdint>
#include <string_view>

#include "net/config/configurator.h"

namespace racer::net {

// The version of a table as a server tells it that does not count them: it follows the content, so
// that only the same content has it, and is below 0, which no counted one is.
std::int32_t GetContentVersion(std::string_view content);

// Whether the copy on the device is as new as the announced version.
bool IsUpToDate(const LocalConfigMeta& record, std::int32_t latestVersion);

}  // namespace racer::net
