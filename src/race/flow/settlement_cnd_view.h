#pragma once

#include <optional>
#include <vector>

#include "engine/scene/scene_object.h"
#include "race/results/complete_star.h"
#include "ui/pools/instantiate_pool.h"

namespace racer::race {

class SettlementCndItem : public engine::Component {
 public:
  void Setup(const CompleteStarVm& vm);

 private:
  engine::Ref<engine::Image> starIcon, goalIcon;  // the star once earned; the gray star until then
  engine::Ref<engine::RectTransform> starRect;
  engine::Ref<engine::Text> descText;

  BOOST_DESCRIBE_CLASS(SettlementCndItem, (Component), (), (),
                       (starIcon, goalIcon, starRect, descText))
};

// The HUD's rows with the conditions for stars. Activity races use a different row template.
class SettlementCndView : public engine::Component {
 public:
  void Setup(const std::vector<CompleteStarVm>& viewModels);

 private:
  void InitItemPool();
  void CreateItems(const std::vector<CompleteStarVm>& viewModels);

  engine::Ref<engine::RectTransform> itemContent;
  engine::Ref<engine::SceneObject> itemPrefab, activityItemPrefab;  // each a SettlementCndItem
  std::optional<ui::InstantiatePool<SettlementCndItem>> itemPool;

  BOOST_DESCRIBE_CLASS(SettlementCndView, (Component), (), (),
                       (itemContent, itemPrefab, activityItemPrefab))
};

}  // namespace racer::race
