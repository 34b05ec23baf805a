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

// Changes a cell after it was filled. Any number of them stand beside it.
class IRewardDisplayWidget {
 public:
  virtual ~IRewardDisplayWidget() = default;
  virtual void BuildUp(RewardDisplayItem& displayItem, const core::RewardData& reward) = 0;
};

// The cell that every list of rewards, prices and costs is made of: rewards/cell.
class RewardDisplayItem : public engine::Component {
 public:
  std::function<void()> OnClickAction;  // without one a click tells the item's name

  const core::RewardData& GetRewardData() const { return rewardData; }
  void Setup(const core::RewardData& reward);
  // For the next Setup.
  void SetDisplayMode(ui::CountDisplayMode mode) { countDisplayMode = mode; }
  engine::Image& GetIcon() const { return *icon; }
  // Until the next Setup its ground has this face of the style guide; an empty one changes nothing.
  void WearFace(const std::string& face);

  void OnClickEvent();
  void ShowBubbleTip();

 private:
  engine::Ref<engine::Image> icon;
  engine::Ref<engine::Text> countText, nameText;  // may be missing
  engine::Vector2 bubblePos{0, 0.7f};             // from the cell, in the world
  ui::IconDisplayMode iconDisplayMode = ui::IconDisplayMode::normal;
  ui::CountDisplayMode countDisplayMode = ui::CountDisplayMode::None;
  core::RewardData rewardData;

  BOOST_DESCRIBE_CLASS(RewardDisplayItem, (Component), (OnClickEvent, ShowBubbleTip), (),
                       (icon, countText, nameText, bubblePos, iconDisplayMode, countDisplayMode))
};

// A row of cells that are used again.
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
