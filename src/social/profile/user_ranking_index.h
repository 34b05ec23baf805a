#pragma once

#include "engine/text/text.h"

namespace racer::social {

// A place in a ranking, or a range of places; the template is "social/ranking_index".
class UserRankingIndex : public engine::Component {
 public:
  void SetRanking(std::int32_t rank);  // below 1: none
  // An end of 0 or less leaves the range open.
  void SetRanking(std::int32_t startRank, std::int32_t endRank);

 private:
  void Show(const std::string& words, bool hasMedal);

  engine::Ref<engine::SceneObject> rankingBg;  // what the first three stand on
  bool hideTopRankingBg = false;
  engine::Ref<engine::Text> rankingText;

  BOOST_DESCRIBE_CLASS(UserRankingIndex, (Component), (), (),
                       (rankingBg, hideTopRankingBg, rankingText))
};

}  // namespace racer::social
