#include "core/platform/web_pages.h"

#include "engine/data/asset_files.h"
#include "engine/data/json.h"
#include "engine/host/device.h"

namespace racer::core {

void WebPages::Open(std::string WebPages::*page) {
  constexpr const char* File = "settings/web_pages.json";
  WebPages pages;
  engine::ReadJsonOrKeep(engine::ReadAssetFile(File).value_or(""), pages, File);
  engine::Device::OpenWebPage(pages.*page);
}

}  // namespace racer::core
