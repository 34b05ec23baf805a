#pragma once

#include <filesystem>
#include <string>
#include <string_view>

namespace racer::engine {

// Writes a file when the program crashes: the signal, the stack, the user data and the last lines
// of the log.
class CrashReport {
 public:
  static constexpr int LogLines = 50;

  // Path of the game's crash report.
  static std::filesystem::path GetFile();
  // Reports crashes to this file from now on. Each report replaces the previous report.
  static void Start(const std::filesystem::path& file);
  // Adds the value to all later reports, or replaces the key's earlier value. Never pass secrets.
  static void SetUserData(const std::string& key, std::string value);
  // Called by the log for each line, one at a time.
  static void AddLine(std::string_view line);
};

}  // namespace racer::engine
