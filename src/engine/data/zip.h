#pragma once

#include <cstddef>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace racer::engine {

// The unpacked file of that name in a ZIP archive in memory; nothing when the archive has none.
// Throws when the bytes are no archive, or the file is damaged or larger than the limit.
[[nodiscard]] std::optional<std::string> ReadZipFile(std::string_view archive,
                                                     std::string_view name,
                                                     std::size_t limit = std::size_t{64} << 20);

struct ZipEntry {
  std::string name, content;
};
// An archive of the files, not packed any smaller.
std::string WriteZip(const std::vector<ZipEntry>& entries);

}  // namespace racer::engine
