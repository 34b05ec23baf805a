#pragma once

#include <string>

#include "engine/data/type_description.h"

namespace racer::core {

// The pages of the game on the web, as assets/settings/web_pages.json has them:
//   WebPages::Open(&WebPages::terms);
struct WebPages {
  std::string privacy, terms, community, news;

  // In the browser.
  static void Open(std::string WebPages::*page);

  BOOST_DESCRIBE_CLASS(WebPages, (), (privacy, terms, community, news), (), ())
};

}  // namespace racer::core
