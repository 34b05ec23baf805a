/*
 * Uses the member pointer to pick one address from the parsed settings and opens it.
 */
#include "core/platform/web_pages.h"

#include "engine/data/read_asset.h"
#include "engine/host/device.h"

namespace racer::core {

void WebPages::Open(std::string WebPages::*page) {
  engine::Device::OpenWebPage(engine::ParseAsset<WebPages>("settings/web_pages.json").*page);
}

}  // namespace racer::core
