#pragma once

#include "engine/text/text.h"

namespace racer::social {

// A rank, or a range of ranks. Not used yet. Template: "social/ranking_index".
class UserRankingIndex : public engine::Component {
 public:
  void SetRanking(std::int32_t rank);  // below 1 means no rank
  // If endRank is below 1, the range has no end: a startRank of 101 is shown as "100+".
  void SetRanking(std::int32_t startRank, std::int32_t endRank);
  // Does nothing if the template has no background.
  void SetRankingBgActive(bool active);

 private:
  void Show(const std::string& words, bool hasMedal);

  engine::Ref<engine::SceneObject> rankingBg;  // background of the first three ranks
  bool hideTopRankingBg = false;
  engine::Ref<engine::Text> rankingText;

  BOOST_DESCRIBE_CLASS(UserRankingIndex, (Component), (), (),
                       (rankingBg, hideTopRankingBg, rankingText))
};

}  // namespace racer::social
