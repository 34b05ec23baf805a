#pragma once

#include <filesystem>
#include <string>
#include <vector>

#include "engine/render/picture.h"

namespace racer::app {

struct SheetPicture {
  std::string title;
  engine::Picture picture;
};

// Draws pictures of one size side by side to a PNG file, half as large and with their titles. No
// other engine may be running.
void SaveContactSheet(const std::vector<SheetPicture>& pictures, const std::filesystem::path& file);

}  // namespace racer::app
