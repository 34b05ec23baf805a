/*
 * Requests one page of the popularity ranking, with the user's token and the page number as
 * parameters.
 */
#include "home/lobby/popularity_rank.h"

#include "net/account/login_helper.h"

namespace racer::home {

void GetPopularityRankDataHttpApi::RequestPost(const std::string& urlHttp, int page) {
  SendRequest(net::HttpClientBuilder(urlHttp)
                  .Path("popularity/rank")
                  .Param("token", net::LoginHelper::GetUserToken())
                  .Param("page", page));
}

}  // namespace racer::home
