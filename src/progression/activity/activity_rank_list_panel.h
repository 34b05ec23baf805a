#pragma once

#include "ui/ranks/rank_control_panel.h"

namespace racer::progression {

// The ranking of a timed activity, page by page:
//   rankList->SetUp(WsClientEvents::TimingRaceRank, activityId);     // asks for the first one
//   rankList->HandPage(page.page(), page.pagecount(), page.list());  // for each that comes
class ActivityRankListPanel : public ui::RankControlPanel<pb::RankUserInfo> {
 public:
  void SetUp(std::string_view reqActivityEvent, std::int32_t reqActivityId);
  // One that has come already is left out.
  void HandPage(std::int32_t page, std::int32_t pageCount,
                const google::protobuf::RepeatedPtrField<pb::RankUserInfo>& rows);

 protected:
  void RequestPage(std::int32_t page) override;

 private:
  engine::Ref<engine::SceneObject> noMember;  // nobody has a place yet
  std::string activityEvent;
  std::int32_t activityId = 0;

  BOOST_DESCRIBE_CLASS(ActivityRankListPanel, (RankControlPanel<pb::RankUserInfo>), (), (),
                       (noMember))
};

}  // namespace racer::progression
