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

// Draws screenshots of equal size side by side to a PNG file, at half size and with titles. No
// other engine may be running.
void SaveContactSheet(const std::vector<SheetPicture>& pictures, const std::filesystem::path& file);

}  // namespace racer::app
