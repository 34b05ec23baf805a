#pragma once

#include <cstdint>
#include <string_view>

#include "net/config/configurator.h"

namespace racer::net {

// Returns the version of a table whose versions the server does not number. It is a hash of the
// content, and always negative, unlike numbered versions.
std::int32_t GetContentVersion(std::string_view content);

// Whether the copy on the device is as new as the announced version.
bool IsUpToDate(const LocalConfigMeta& record, std::int32_t latestVersion);

}  // namespace racer::net
