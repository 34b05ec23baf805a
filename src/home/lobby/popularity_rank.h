#pragma once

#include <string>
#include <vector>

#include "net/http/base_api.h"

namespace racer::home {

// A player in the ranking of the homes with the most likes.
struct PopularityRank {
  std::string userId, name, profileUrl;
  std::int32_t popularity = 0, rank = 0;
};
BOOST_DESCRIBE_STRUCT(PopularityRank, (), (userId, name, profileUrl, popularity, rank))

struct PopularityRankData {
  std::int32_t expire = 0, maxPage = 0;
  std::vector<PopularityRank> list;
  PopularityRank userRank;  // the player's own
};
BOOST_DESCRIBE_STRUCT(PopularityRankData, (), (expire, maxPage, list, userRank))

// Requests a page of the ranking of homes from the game's HTTP service. The answer is a
// PopularityRankData. No screen uses it at present.
class GetPopularityRankDataHttpApi : public net::BaseAPI {
 public:
  GetPopularityRankDataHttpApi() { Expired = 300; }
  // `urlHttp` is the address of the service.
  void RequestPost(const std::string& urlHttp, int page);
};

}  // namespace racer::home
