#pragma once

#include <cstddef>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace racer::engine {

// Unpacks a file from a ZIP archive in memory. Returns nothing if the archive does not contain it.
// Throws if the bytes are not an archive, or if the file is damaged or larger than the limit.
[[nodiscard]] std::optional<std::string> ReadZipFile(std::string_view archive,
                                                     std::string_view name,
                                                     std::size_t limit = std::size_t{64} << 20);

struct ZipEntry {
  std::string name, content;
};
// Creates an uncompressed archive of the files.
std::string WriteZip(const std::vector<ZipEntry>& entries);

}  // namespace racer::engine
