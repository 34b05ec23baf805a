#pragma once

#include <string>

#include "engine/data/asset_files.h"
#include "engine/data/files.h"
#include "engine/data/json.h"

namespace racer::engine {

// Reads a described type from a file under assets/. False, with a line in the log, when that fails.
template <class T>
bool ReadAsset(const std::string& name, T& value) {
  const auto path = FindAssetFile(name);
  const auto text = path ? ReadFile(*path) : std::nullopt;
  T fresh{};
  std::string problem = "is missing";
  if (text && ReadAuthoredJson(*text, TypeOf<T>(), &fresh, problem)) {
    value = std::move(fresh);
    return true;
  }
  LogError(fmt::format("{}: {}", name, problem));
  return false;
}

}  // namespace racer::engine
