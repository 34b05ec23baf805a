/*
 * Answers questions about the machine from the environment, system calls and driver files, and
 * starts the browser. The data folder is chosen, created and checked on first use or when it is
 * set, and then kept for later calls. The cache folder lies inside it only if it was set
 * explicitly; otherwise each call works out the cache folder anew from the environment.
 */
#include "engine/host/device.h"

#include <GLES3/gl3.h>
#include <arpa/inet.h>
#include <ifaddrs.h>
#include <net/if.h>
#include <pwd.h>
#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

#include <fstream>
#include <thread>

#include "engine/base/log.h"
#include "engine/loop/engine.h"

extern char** environ;

namespace racer::engine {
namespace {

constexpr const char* PackageIdentifier = "racer.client";
constexpr std::int64_t Megabyte = 1024 * 1024;

// Returns the folder in an environment variable, or nothing if it is unset or a relative path.
std::filesystem::path ReadFolder(const char* variable) {
  const char* value = std::getenv(variable);
  return value && *value == '/' ? std::filesystem::path(value) : std::filesystem::path();
}

// The program's own folder, by the XDG rules for desktop programs.
std::filesystem::path GetOwnFolder(const char* variable, const char* belowHome) {
  if (const auto folder = ReadFolder(variable); !folder.empty()) return folder / PackageIdentifier;
  std::filesystem::path home = ReadFolder("HOME");
  // The password database is asked only if HOME is unusable. It may have no entry either, which
  // leaves the folder empty and leads to the exception.
  if (const passwd* user = home.empty() ? getpwuid(getuid()) : nullptr) home = user->pw_dir;
  if (home.empty()) throw std::runtime_error("There is no home folder; set HOME");
  return home / belowHome / PackageIdentifier;
}

std::filesystem::path dataFolder;
bool isDataFolderSet = false;

void UseDataFolder(std::filesystem::path folder) {
  std::error_code error;
  // This returns true only for a folder that it has just created, so the permissions of an
  // existing one stay as they are.
  if (std::filesystem::create_directories(folder, error)) {
    std::filesystem::permissions(folder, std::filesystem::perms::owner_all);
  }
  // An existing folder may still be closed to this user; creating files in it takes both write and
  // search permission.
  if (!error && access(folder.c_str(), W_OK | X_OK) != 0)
    error.assign(errno, std::generic_category());
  if (error) {
    throw std::runtime_error(
        fmt::format("Cannot write to {}: {}", folder.string(), error.message()));
  }
  // Stored only after all checks, so a failure keeps the previous folder.
  dataFolder = std::move(folder);
}

// Megabytes of dedicated graphics memory, or 0 if the drivers do not report any.
std::int64_t ReadCardMemory() {
  std::int64_t largest = 0;
  std::error_code error;
  // With the error code, a missing folder gives an empty loop instead of an exception.
  for (const auto& card : std::filesystem::directory_iterator("/sys/class/drm", error)) {
    std::ifstream file(card.path() / "device/mem_info_vram_total");
    std::int64_t bytes = 0;
    if (file >> bytes) largest = std::max(largest, bytes / Megabyte);
  }
  // The driver can be asked only through OpenGL, which needs an engine whose host has graphics.
  if (largest || !Engine::Exists() || !Engine::Instance().GetHost().HasGraphics()) return largest;
  const auto* extensions = reinterpret_cast<const char*>(glGetString(GL_EXTENSIONS));
  if (!extensions || !std::strstr(extensions, "GL_NVX_gpu_memory_info")) return 0;
  constexpr GLenum DedicatedKilobytes = 0x9047;
  GLint kilobytes = 0;
  glGetIntegerv(DedicatedKilobytes, &kilobytes);
  return kilobytes / 1024;
}

bool IsWebAddress(const std::string& address) {
  const auto startsWith = [&](std::string_view scheme) {
    // Upper case is accepted, but something must follow the scheme, so a bare scheme fails.
    return address.size() > scheme.size() &&
           std::equal(scheme.begin(), scheme.end(), address.begin(),
                      [](char a, char b) { return a == (b >= 'A' && b <= 'Z' ? b + 32 : b); });
  };
  return (startsWith("http://") || startsWith("https://")) &&
         std::ranges::none_of(address, [](unsigned char c) { return c <= ' ' || c == 127; });
}

}  // namespace

int Device::GetProcessorCount() {
  // The library reports 0 if it does not know the number.
  return static_cast<int>(std::max(1u, std::thread::hardware_concurrency()));
}

int Device::GetSystemMemory() {
  // Widened first, because the bytes can exceed 32 bits: 4194304 pages of 4096 bytes give 16384
  // megabytes.
  return static_cast<int>(std::int64_t{sysconf(_SC_PHYS_PAGES)} * sysconf(_SC_PAGESIZE) / Megabyte);
}

int Device::GetGraphicsMemory() {
  const auto own = static_cast<int>(ReadCardMemory());
  return own ? own : GetSystemMemory() / 2;
}

std::string Device::GetPackageIdentifier() { return PackageIdentifier; }

const std::filesystem::path& Device::GetDataFolder() {
  if (dataFolder.empty()) UseDataFolder(GetOwnFolder("XDG_DATA_HOME", ".local/share"));
  return dataFolder;
}

void Device::SetDataFolder(std::filesystem::path folder) {
  UseDataFolder(std::move(folder));
  isDataFolderSet = true;
}

std::filesystem::path Device::GetCacheFolder() {
  return isDataFolderSet ? dataFolder / "cache" : GetOwnFolder("XDG_CACHE_HOME", ".cache");
}

bool Device::IsNetworkReachable() {
  ifaddrs* first = nullptr;
  if (getifaddrs(&first) != 0) return false;
  const std::unique_ptr<ifaddrs, void (*)(ifaddrs*)> owner(first, freeifaddrs);
  for (const ifaddrs* at = first; at; at = at->ifa_next) {
    const bool isUp = (at->ifa_flags & IFF_RUNNING) && !(at->ifa_flags & IFF_LOOPBACK);
    if (!isUp || !at->ifa_addr) continue;
    if (at->ifa_addr->sa_family == AF_INET) return true;
    if (at->ifa_addr->sa_family != AF_INET6) continue;
    const auto* address = reinterpret_cast<const sockaddr_in6*>(at->ifa_addr);
    // Link-local addresses exist without any router, so they do not prove a connection.
    if (!IN6_IS_ADDR_LINKLOCAL(&address->sin6_addr)) return true;
  }
  return false;
}

bool Device::OpenWebPage(const std::string& address) {
  if (!IsWebAddress(address)) {
    LogWarning("refused to open an address that is not a web page");
    return false;
  }
  std::string program = "xdg-open", page = address;
  char* const arguments[] = {program.data(), page.data(), nullptr};
  pid_t child = 0;
  if (posix_spawnp(&child, program.c_str(), nullptr, nullptr, arguments, environ) != 0) {
    LogWarning("xdg-open is missing: no web page can be opened");
    return false;
  }
  // Collects the exit status so that no zombie process remains, without making the caller wait.
  // The result true therefore means only that xdg-open was started.
  std::thread([child] { waitpid(child, nullptr, 0); }).detach();
  return true;
}

}  // namespace racer::engine
