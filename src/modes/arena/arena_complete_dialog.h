#pragma once

#include <optional>

#include "core/dialog/dialog.h"
#include "economy/resources/res_acq_distribution.h"
#include "engine/tween/tween.h"
#include "modes/arena/arena_screens.h"
#include "net/config/player_records.h"
#include "ui/pools/instantiate_pool.h"

namespace racer::engine {
class Shape;
class Text;
}  // namespace racer::engine
namespace racer::race {
class CompletePanel;
}
namespace racer::ui {
class TipsBubbleBase;
}

namespace racer::modes {

class ArenaStageItem;

class ArenaScoreDescItem : public engine::Component {
 public:
  void Setup(const economy::ResAcqDistribution& source, bool isFirst);

 private:
  engine::Ref<engine::Text> desc, score;

  BOOST_DESCRIBE_CLASS(ArenaScoreDescItem, (Component), (), (), (desc, score))
};

// A bubble that explains the change of the score.
class ArenaScoreDescTip : public engine::Component {
 public:
  using Sources = std::vector<economy::ResAcqDistribution>;

  void ShowTip(const Sources& sources, engine::Transform& at);

 private:
  void SetDistribution(const Sources& sources);

  // An ArenaScoreDescItem, and the parent of its copies.
  engine::Ref<engine::SceneObject> itemPrefab, itemRoot;
  engine::Ref<ui::TipsBubbleBase> tipsBubble;
  std::optional<ui::InstantiatePool<ArenaScoreDescItem>> itemPool;

  BOOST_DESCRIBE_CLASS(ArenaScoreDescTip, (Component), (), (), (itemPrefab, itemRoot, tipsBubble))
};

// The result of an arena race over the podium: victory or defeat, score and rewards. Celebrates a
// new stage as soon as the animated score reaches it.
class ArenaCompleteDialog : public core::Dialog<ArenaCompleteCtx> {
 public:
  void Show() override;
  void ClickClose();
  bool HandleBackEvent() override;

  void OnDestroyed() override { anim.Kill(); }

 private:
  void ShowBubble();
  void SetComplete(bool isWin);
  void SetPanel();
  void SetTitle(bool isWin);
  void ScoreAnim(bool isWin);
  void ShowScore(std::int32_t shownScore);
  void SetStage(std::int32_t shownScore);

  engine::Ref<race::CompletePanel> completePanel;
  engine::Ref<engine::RectTransform> bubblePos;
  engine::Ref<ArenaScoreDescTip> descTip;
  engine::Ref<engine::RectTransform> topDesc, topDescFail;
  engine::Ref<engine::Text> score;
  engine::Color failColor;
  engine::Ref<ArenaStageItem> stageItem;
  engine::Ref<engine::Text> stageName;

  engine::Tween anim;
  const net::ArenaStageCfg *beforeStageConfig = nullptr, *afterStageConfig = nullptr;
  bool showStageUpgrade = false;

  BOOST_DESCRIBE_CLASS(ArenaCompleteDialog, (Dialog<ArenaCompleteCtx>), (ClickClose), (),
                       (completePanel, bubblePos, descTip, topDesc, topDescFail, score, failColor,
                        stageItem, stageName))
};

}  // namespace racer::modes
