#pragma once

#include <functional>
#include <optional>

#include "modes/arena/arena_data.h"
#include "modes/shared/player_rank_item.h"
#include "proto/pvp.pb.h"
#include "ui/pools/instantiate_pool.h"
#include "ui/ranks/rank_control_panel.h"

namespace racer::economy {
class RewardDisplayItem;
}

namespace racer::modes {

class ArenaStageItem;

// A row in the arena's rankings. Also used for the player's own row below the rankings.
class ArenaRankPlayerItem : public PlayerRankItem {
 public:
  void Setup(const pb::RankUserInfo& data) override;

 private:
  engine::Ref<ArenaStageItem> arenaStage;
  bool isGlobalRank = false;  // whether to show the stage of each player

  BOOST_DESCRIBE_CLASS(ArenaRankPlayerItem, (PlayerRankItem), (), (), (arenaStage, isGlobalRank))
};

// One of the arena's rankings, as a tab of the main screen. Also reports the player's own rank.
class ArenaRankPanel : public ui::RankControlPanel<pb::RankUserInfo> {
 public:
  // Receives the page that arrived last, or null if no page has arrived yet.
  using UpdateSelf = std::function<void(const pb::PvpRankResp* page)>;

  void RegisterUpdateMyPlayer(UpdateSelf action) { updateSelf = std::move(action); }
  // Called when the tab of this ranking is opened.
  virtual void Init();
  // Called when the season or the player's score has changed. Discards all pages.
  virtual void OnEventArenaUpdate();

 protected:
  virtual std::string_view GetReqEvent() const = 0;
  void HandleData(const pb::PvpRankResp& resp);
  void RequestPage(std::int32_t page) override;

 private:
  engine::Ref<engine::SceneObject> noMember;
  UpdateSelf updateSelf;
  std::optional<pb::PvpRankResp> lastResp;

  BOOST_DESCRIBE_CLASS(ArenaRankPanel, (ui::RankControlPanel<pb::RankUserInfo>), (Init), (),
                       (noMember))
};

// The player's stage and its rewards at the end of the season.
class SeasonRankBasicInfo : public engine::Component {
 public:
  void Setup();

 private:
  void RefreshReward(const std::vector<core::RewardData>& rewards);

  engine::Ref<ArenaStageItem> stageItem;
  engine::Ref<engine::Text> stageName;
  // A RewardDisplayItem, and the parent of its copies.
  engine::Ref<engine::SceneObject> rewardDisplayItem, rewardParent;
  std::optional<ui::InstantiatePool<economy::RewardDisplayItem>> rewards;

  BOOST_DESCRIBE_CLASS(SeasonRankBasicInfo, (Component), (), (),
                       (stageItem, stageName, rewardDisplayItem, rewardParent))
};

// The ranking of the players in the player's stage.
class ArenaSeasonRankPanel : public ArenaRankPanel {
 public:
  void Init() override;
  void OnEventArenaUpdate() override;
  void OnCreated() override;

 protected:
  std::string_view GetReqEvent() const override;

 private:
  void OnPage(const EventArenaStageRank& event) { HandleData(event.Resp); }

  engine::Ref<SeasonRankBasicInfo> basicInfo;

  BOOST_DESCRIBE_CLASS(ArenaSeasonRankPanel, (ArenaRankPanel), (), (), (basicInfo))
};

// The ranking of all players.
class ArenaWorldRankPanel : public ArenaRankPanel {
 public:
  void OnCreated() override;

 protected:
  std::string_view GetReqEvent() const override;

 private:
  void OnPage(const EventArenaRank& event) { HandleData(event.Resp); }

  BOOST_DESCRIBE_CLASS(ArenaWorldRankPanel, (ArenaRankPanel), (), (), ())
};

}  // namespace racer::modes
