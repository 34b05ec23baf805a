#include "app/temporary_home.h"

#include <fmt/core.h>
#include <unistd.h>

#include "engine/host/device.h"

namespace racer::app {

using engine::Device;

TemporaryHome::TemporaryHome()
    : earlier(Device::GetDataFolder()),
      path(std::filesystem::temp_directory_path() / fmt::format("racer_home_{}", getpid())) {
  Device::SetDataFolder(path);
}

TemporaryHome::~TemporaryHome() {
  Device::SetDataFolder(earlier);
  std::error_code error;
  std::filesystem::remove_all(path, error);
}

}  // namespace racer::app
