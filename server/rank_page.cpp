/*
 * Turns a Ranking into pages of rows for a client. FindStageSpan converts a score into a range of
 * ranks, and MakeRankPage lists one page of such a range or of the whole ranking. Ranks in the
 * answer count from the start of the range.
 */
#include "server/rank_page.h"

#include <algorithm>

#include "net/config/range.h"
#include "server/player_data.h"
#include "server/social/groups.h"
#include "server/world.h"

namespace racer::server {

using namespace server_api_params;

namespace {

constexpr std::size_t RowsOfPage = 20;

}  // namespace

RankSpan FindStageSpan(const Ranking& ranking, const std::vector<net::StageCfg>& stages,
                       std::int64_t score) {
  const auto stage = std::find_if(stages.rbegin(), stages.rend(),
                                  [&](const auto& row) { return net::InRange(row, score); });
  // A score outside all stages gets the whole ranking.
  if (stage == stages.rend()) return {1, ranking.GetCount()};
  // `End` is exclusive: with 5 players at or above it and 12 at or above `Start`, the stage holds
  // ranks 6 to 12.
  return {stage->End == -1 ? 1 : ranking.CountFrom(stage->End) + 1,
          ranking.CountFrom(stage->Start)};
}

PvpRankResp MakeRankPage(Player& player, const Ranking& ranking, const PvpRankReq& request,
                         std::optional<RankSpan> part) {
  const RankSpan span = part.value_or(RankSpan{1, ranking.GetCount()});
  const std::size_t count = span.last + 1 - span.first;
  const auto page = static_cast<std::size_t>(std::max(request.page(), 1));
  PvpRankResp answer;
  answer.set_sid(request.sid());
  answer.set_page(static_cast<int>(page));
  answer.set_pagecount(static_cast<int>((count + RowsOfPage - 1) / RowsOfPage));
  const std::size_t first = (page - 1) * RowsOfPage;  // index of the page's first row in the span
  // With 45 players, page 3 starts at index 40 and gets 5 rows. A page past the end gets none, and
  // the test keeps the unsigned difference from wrapping.
  const std::size_t rows = first < count ? std::min(RowsOfPage, count - first) : 0;
  for (const Ranking::Row& row : ranking.GetRows(span.first + first, rows)) {
    RankUserInfo& user = *answer.add_list();
    user.set_rank(static_cast<int>(first) + answer.list_size());
    user.set_score(static_cast<int>(row.score));
    user.mutable_userinfo()->set_userid(row.id);
    if (Player* other = player.GetWorld().players.Find(row.id)) {
      *user.mutable_userinfo() = GetUserInfo(*other);
      FillClan(*other, *user.mutable_userinfo());
    }
  }
  const std::size_t own = ranking.GetRank(player.GetUserId());
  // Spans start at 1 or later, so rank 0 of a player without an entry is never inside.
  if (own >= span.first && own <= span.last)
    answer.set_selfrank(static_cast<int>(own + 1 - span.first));
  answer.set_selftrophy(static_cast<int>(ranking.GetScore(player.GetUserId())));
  return answer;
}

}  // namespace racer::server
