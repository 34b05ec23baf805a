/*
 * Declares the bubble that splits the amount of one item by source, and the row that it repeats
 * for each source.
 */
#pragma once

#include <optional>
#include <vector>

#include "economy/resources/res_acq_distribution.h"
#include "ui/bubbles/tips_bubble.h"
#include "ui/pools/instantiate_pool.h"

namespace racer::engine {
class Icon;
class Text;
}  // namespace racer::engine

namespace racer::economy {

// One source of a reward, and the amount it contributed.
class ResAcqDistributionItem : public engine::Component {
 public:
  // Shows the count and name of `source`; its ChannelDesc is not displayed.
  void Setup(std::int32_t itemId, const ResAcqDistribution& source);

 private:
  engine::Ref<engine::Icon> resIcon;
  engine::Ref<engine::Text> resCntText, channelNameText;

  BOOST_DESCRIBE_CLASS(ResAcqDistributionItem, (Component), (), (),
                       (resIcon, resCntText, channelNameText))
};

// A bubble that shows where a reward came from.
class ResAcqDistributionTip : public engine::Component {
 public:
  // The item id applies to the title and to each row, so `distribution` must hold the sources of
  // that one item, as ToDist() groups them.
  void ShowTip(std::int32_t itemId, const std::vector<ResAcqDistribution>& distribution,
               engine::Transform& at);

 private:
  engine::Ref<engine::Text> titleText;
  engine::Ref<engine::SceneObject> itemPrefab;  // a ResAcqDistributionItem
  engine::Ref<engine::SceneObject> itemRoot;
  engine::Ref<ui::TipsBubbleBase> tipsBubble;
  // Empty until the first ShowTip() builds it from itemPrefab.
  std::optional<ui::InstantiatePool<ResAcqDistributionItem>> itemPool;

  BOOST_DESCRIBE_CLASS(ResAcqDistributionTip, (Component), (), (),
                       (titleText, itemPrefab, itemRoot, tipsBubble))
};

}  // namespace racer::economy
