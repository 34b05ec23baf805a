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

// A badge's picture on a medal in the colours of its rarity.
class BadgeMedal : public engine::Component {
 public:
  void ShowBadge(std::int32_t badgeId);

 private:
  engine::Ref<engine::Shape> medal;
  engine::Ref<engine::Icon> icon;

  BOOST_DESCRIBE_CLASS(BadgeMedal, (Component), (), (), (medal, icon))
};

// A place for a badge: taken, free, or not open yet.
class AthleteBadgeItem : public engine::Component {
 public:
  static constexpr std::int32_t Free = 0, Locked = -1;
  void Setup(std::int32_t badgeId);

 private:
  engine::Ref<BadgeMedal> medalImg;
  engine::Ref<engine::SceneObject> unlockImg, lockImg;

  BOOST_DESCRIBE_CLASS(AthleteBadgeItem, (Component), (), (), (medalImg, unlockImg, lockImg))
};

// An athlete's badges in a row, and the way to all about them.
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
  engine::Ref<engine::SceneObject> lockTip, btnObj;  // before the first place opens; the way there
  engine::Ref<engine::Text> stars;                   // that open the first place
  std::optional<ui::InstantiatePool<AthleteBadgeItem>> items;
  std::int32_t id = 0;

  BOOST_DESCRIBE_CLASS(AthleteBadgePanel, (Component), (ShowDetaill), (),
                       (itemPerb, itemParent, lockTip, btnObj, stars))
};

}  // namespace racer::athletes
