#pragma once

#include <filesystem>
#include <string>

namespace racer::engine {

// Information about the machine, and access to services of the desktop.
class Device {
 public:
  static int GetProcessorCount();
  // Return megabytes. If the graphics card has no memory of its own, GetGraphicsMemory returns half
  // of the system's.
  static int GetSystemMemory();
  static int GetGraphicsMemory();

  // The unique identifier of this program, such as "com.example.game".
  static std::string GetPackageIdentifier();
  // The folder for permanent files. If it is missing, it is created with access for its owner only.
  // Tests set their own folder. Throws if the folder is not writable.
  static const std::filesystem::path& GetDataFolder();
  static void SetDataFolder(std::filesystem::path folder);
  // The folder for files that can be recreated. It is inside the data folder if SetDataFolder was
  // called.
  static std::filesystem::path GetCacheFolder();

  // Whether any network other than loopback is connected.
  static bool IsNetworkReachable();
  // Opens an http or https address in the user's browser. Returns false for other addresses, or if
  // xdg-open is missing.
  static bool OpenWebPage(const std::string& address);
};

}  // namespace racer::engine
