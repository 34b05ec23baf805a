#pragma once

#include <filesystem>
#include <string>

namespace racer::engine {

// Facts about the machine, and the few things that only the desktop can do.
class Device {
 public:
  static int GetProcessorCount();
  // In megabytes. A graphics card without memory of its own counts half of the system's.
  static int GetSystemMemory();
  static int GetGraphicsMemory();

  // What this program is called among all others, such as "com.example.game".
  static std::string GetPackageIdentifier();
  // Where files stay for good; exists, and only its owner can look into it. Tests set a folder of
  // their own. Throws when nothing can be kept there.
  static const std::filesystem::path& GetDataFolder();
  static void SetDataFolder(std::filesystem::path folder);
  // Where files stand that can be made again; a data folder that was set has its own in it.
  static std::filesystem::path GetCacheFolder();

  // Whether any network but the machine itself can be reached right now.
  static bool IsNetworkReachable();
  // In the user's browser. Only http and https; false when the address is refused or no browser
  // could be started.
  static bool OpenWebPage(const std::string& address);
};

}  // namespace racer::engine
