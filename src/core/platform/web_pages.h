#pragma once

#include <string>

#include "engine/data/type_description.h"

namespace racer::core {

// The addresses of the game's web pages, read from assets/settings/web_pages.json:
//   WebPages::Open(&WebPages::terms);
struct WebPages {
  std::string privacy, terms, community, news;

  // Opens the page in the browser.
  static void Open(std::string WebPages::*page);

  BOOST_DESCRIBE_CLASS(WebPages, (), (privacy, terms, community, news), (), ())
};

}  // namespace racer::core
