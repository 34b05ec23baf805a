#pragma once

#include "home/beat_run/beat_run_manager.h"
#include "ui/ranks/rank_control_panel.h"

namespace racer::modes {
class PlayerRankItem;
}

namespace racer::home {

// The world ranking, as a tab of the beat run's menu. The player's own row is shown below it.
class BeatRunWorldRankPanel : public ui::RankControlPanel<pb::RankUserInfo> {
 public:
  // Called when the tab is opened.
  void Init();
  void OnCreated() override;

 protected:
  void RequestPage(std::int32_t page) override;

 private:
  void HandleData(const EventBeatRunRank& event);
  void ShowSelf(std::int32_t score, std::int32_t rank);

  engine::Ref<modes::PlayerRankItem> selfItem;
  engine::Ref<engine::SceneObject> noMember;

  BOOST_DESCRIBE_CLASS(BeatRunWorldRankPanel, (RankControlPanel<pb::RankUserInfo>), (Init), (),
                       (selfItem, noMember))
};

}  // namespace racer::home
