#pragma once

#include "ui/ranks/rank_control_panel.h"

namespace racer::progression {

// The ranking of a timed activity, loaded page by page:
//   rankList->SetUp(WsClientEvents::TimingRaceRank, activityId);     // requests the first page
//   rankList->HandPage(page.page(), page.pagecount(), page.list());  // for each page received
class ActivityRankListPanel : public ui::RankControlPanel<pb::RankUserInfo> {
 public:
  void SetUp(std::string_view reqActivityEvent, std::int32_t reqActivityId);
  // Ignores pages that have already been received.
  void HandPage(std::int32_t page, std::int32_t pageCount,
                const google::protobuf::RepeatedPtrField<pb::RankUserInfo>& rows);

 protected:
  void RequestPage(std::int32_t page) override;

 private:
  engine::Ref<engine::SceneObject> noMember;  // shown if the ranking is empty
  std::string activityEvent;
  std::int32_t activityId = 0;

  BOOST_DESCRIBE_CLASS(ActivityRankListPanel, (RankControlPanel<pb::RankUserInfo>), (), (),
                       (noMember))
};

}  // namespace racer::progression
