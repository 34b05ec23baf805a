#pragma once

#include <functional>
#include <optional>
#include <vector>

#include "engine/scene/scene_object.h"
#include "ui/items/res_display_handler.h"
#include "ui/pools/instantiate_pool.h"

namespace racer::engine {
class Image;
class Text;
}  // namespace racer::engine

namespace racer::economy {

class RewardDisplayItem;

// Adjusts a cell after it has been filled. Add any number of these components to the cell's object.
class IRewardDisplayWidget {
 public:
  virtual ~IRewardDisplayWidget() = default;
  virtual void BuildUp(RewardDisplayItem& displayItem, const core::RewardData& reward) = 0;
};

// The cell used by all lists of rewards, prices and costs: rewards/cell.
class RewardDisplayItem : public engine::Component {
 public:
  std::function<void()> OnClickAction;  // if empty, a click shows the item's name

  const core::RewardData& GetRewardData() const { return rewardData; }
  void Setup(const core::RewardData& reward);
  // Takes effect at the next Setup().
  void SetDisplayMode(ui::CountDisplayMode mode) { countDisplayMode = mode; }
  engine::Image& GetIcon() const { return *icon; }
  // Sets the background's face, from the style guide, until the next Setup(). Does nothing if
  // empty.
  void ApplyFace(const std::string& face);

  void OnClickEvent();
  void ShowBubbleTip();

 private:
  engine::Ref<engine::Image> icon;
  engine::Ref<engine::Text> countText, nameText;  // may be missing
  engine::Vector2 bubblePos{0, 0.7f};             // offset from the cell, in world units
  ui::IconDisplayMode iconDisplayMode = ui::IconDisplayMode::normal;
  ui::CountDisplayMode countDisplayMode = ui::CountDisplayMode::None;
  core::RewardData rewardData;

  BOOST_DESCRIBE_CLASS(RewardDisplayItem, (Component), (OnClickEvent, ShowBubbleTip), (),
                       (icon, countText, nameText, bubblePos, iconDisplayMode, countDisplayMode))
};

// A row of reward cells. The cells are reused.
class RewardDisplayPanel : public engine::Component {
 public:
  void Setup(const std::vector<core::RewardData>& rewards);
  std::vector<RewardDisplayItem*> GetDisplayItems() const;

 private:
  engine::Ref<engine::SceneObject> costContent;
  engine::Ref<engine::SceneObject> rewardDisplayPrefab;  // a RewardDisplayItem
  std::optional<ui::InstantiatePool<RewardDisplayItem>> itemPool;

  BOOST_DESCRIBE_CLASS(RewardDisplayPanel, (Component), (), (), (costContent, rewardDisplayPrefab))
};

}  // namespace racer::economy
