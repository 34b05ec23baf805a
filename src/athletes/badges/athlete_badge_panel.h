#pragma once

#include <optional>
#include <string>

#include "engine/scene/scene_object.h"
#include "ui/pools/instantiate_pool.h"

namespace racer::engine {
class Icon;
class Shape;
class Text;
}  // namespace racer::engine

namespace racer::athletes {

// A badge's icon on a medal in the colors of its rarity.
class BadgeMedal : public engine::Component {
 public:
  void ShowBadge(std::int32_t badgeId);

 private:
  engine::Ref<engine::Shape> medal;
  engine::Ref<engine::Icon> icon;

  BOOST_DESCRIBE_CLASS(BadgeMedal, (Component), (), (), (medal, icon))
};

// A badge slot: filled, empty, or locked.
class AthleteBadgeItem : public engine::Component {
 public:
  static constexpr std::int32_t Free = 0, Locked = -1;
  void Setup(std::int32_t badgeId);

 private:
  engine::Ref<BadgeMedal> medalImg;
  engine::Ref<engine::SceneObject> unlockImg, lockImg;

  BOOST_DESCRIBE_CLASS(AthleteBadgeItem, (Component), (), (), (medalImg, unlockImg, lockImg))
};

// A row with an athlete's badges, and a button that opens the details.
class AthleteBadgePanel : public engine::Component {
 public:
  void Setup(std::int32_t athId);

  void ShowDetaill();
  void OnCreated() override;

 private:
  void OnUpdateBadge(std::int32_t athId) {
    if (athId == id) Setup(athId);
  }

  engine::Ref<AthleteBadgeItem> itemPerb;
  engine::Ref<engine::SceneObject> itemParent;
  engine::Ref<engine::SceneObject> lockTip, btnObj;  // tip if all slots are locked; details button
  engine::Ref<engine::Text> stars;                   // the stars that unlock the first slot
  std::optional<ui::InstantiatePool<AthleteBadgeItem>> items;
  std::int32_t id = 0;

  BOOST_DESCRIBE_CLASS(AthleteBadgePanel, (Component), (ShowDetaill), (),
                       (itemPerb, itemParent, lockTip, btnObj, stars))
};

}  // namespace racer::athletes
