#pragma once

#include <filesystem>
#include <string>
#include <string_view>

namespace racer::engine {

// When the program crashes it leaves a file that tells the signal, where the program stood, what
// the game has said about itself, and the last lines of the log.
class CrashReport {
 public:
  static constexpr int LogLines = 50;

  // Where the game leaves it.
  static std::filesystem::path GetFile();
  // From now on. The file of one crash stays until the next.
  static void Start(const std::filesystem::path& file);
  // Replaces an earlier value of the key. Never tell secrets.
  static void SetUserData(const std::string& key, std::string value);
  // The log calls it with each of its lines, one at a time.
  static void AddLine(std::string_view line);
};

}  // namespace racer::engine
