/*
 * Moves the game's data folder to a new folder under the system's temporary directory, and on
 * destruction puts the earlier setting back before deleting that folder with its content.
 */
#include "app/temporary_home.h"

#include <fmt/core.h>
#include <unistd.h>

#include <cstring>

#include "engine/host/device.h"

namespace racer::app {

using engine::Device;

namespace {

// Creates a folder with a unique name.
std::filesystem::path MakeFolder() {
  std::string name = std::filesystem::temp_directory_path() / "racer_home_XXXXXX";
  if (mkdtemp(name.data())) return name;
  throw std::runtime_error(fmt::format("Cannot create {}: {}", name, std::strerror(errno)));
}

}  // namespace

TemporaryHome::TemporaryHome() : earlier(Device::GetDataFolder()), path(MakeFolder()) {
  Device::SetDataFolder(path);
}

TemporaryHome::~TemporaryHome() {
  Device::SetDataFolder(earlier);
  std::error_code error;
  // With an error code, a failed deletion does not throw from the destructor.
  std::filesystem::remove_all(path, error);
}

}  // namespace racer::app
