#pragma once

#include <optional>
#include <vector>

#include "athletes/capture/capture_rates.h"
#include "athletes/capture/capture_screens.h"
#include "core/dialog/dialog.h"
#include "ui/pools/instantiate_pool.h"

namespace racer::economy {
class ResStars;
}
namespace racer::engine {
class Icon;
class ListView;
class Shape;
class Text;
}  // namespace racer::engine
namespace racer::ui {
class TabButtonHub;
}

namespace racer::athletes {

// The heading above the athletes of one rarity, with their combined drop rate.
class GachaRateGroupView : public engine::Component {
 public:
  void Setup(const GachaRateGroup& group);

 private:
  engine::Ref<engine::Shape> bg;
  engine::Ref<engine::Text> nameText, title;
  engine::Ref<economy::ResStars> stars;

  BOOST_DESCRIBE_CLASS(GachaRateGroupView, (Component), (), (), (bg, nameText, title, stars))
};

// The drop rate of athletes with as many stars as the entry's ID. Not used yet. Template:
// "capture/rate_item".
class CaptureRateItem : public engine::Component {
 public:
  void Setup(const net::RewardRatio& cfg);

 private:
  engine::Ref<economy::ResStars> stars;
  engine::Ref<engine::Text> rateText;

  BOOST_DESCRIBE_CLASS(CaptureRateItem, (Component), (), (), (stars, rateText))
};

// An athlete in the machine, or the stage that unlocks it.
class GachaAnimalItem : public engine::Component {
 public:
  void Setup(const net::RewardRatio& data, std::int32_t maxTrophy);

 private:
  engine::Ref<engine::Shape> bg;
  engine::Ref<engine::Icon> item;
  engine::Ref<engine::Text> nameText, unlockMsg;
  engine::Ref<engine::SceneObject> lockObj;

  BOOST_DESCRIBE_CLASS(GachaAnimalItem, (Component), (), (),
                       (bg, item, nameText, unlockMsg, lockObj))
};

class GachaAnimalRatePanel : public engine::Component {
 public:
  void Setup();

 private:
  struct Entry {
    std::size_t group = 0;
    int animal = -1;  // negative: the group's heading
  };
  int PickTemplate(int item) { return entries[item].animal < 0; }
  void Show(engine::SceneObject& row, int item);

  engine::Ref<engine::ListView> list;
  std::int32_t maxTrophy = 0;
  std::vector<GachaRateGroup> groups;
  std::vector<Entry> entries;

  BOOST_DESCRIBE_CLASS(GachaAnimalRatePanel, (Component), (), (), (list))
};

// The chance that a new athlete has a trait of this rarity.
class GachaRarityItem : public engine::Component {
 public:
  void Setup(const net::RewardRatio& cfg, int index);

 private:
  engine::Ref<engine::Text> rarityText, descText;
  engine::Ref<engine::SceneObject> bg;
  engine::Ref<engine::Shape> mark;
  engine::Ref<engine::Icon> icon;

  BOOST_DESCRIBE_CLASS(GachaRarityItem, (Component), (), (), (rarityText, descText, bg, mark, icon))
};

class GachaRarityPanel : public engine::Component {
 public:
  void Setup();

 private:
  engine::Ref<engine::SceneObject> itemContent, itemPreb;  // itemPreb is a GachaRarityItem
  engine::Ref<engine::SceneObject> lockObj;  // despite its name, shown if traits are unlocked
  engine::Ref<engine::Text> lockMsg;
  std::optional<ui::InstantiatePool<GachaRarityItem>> items;

  BOOST_DESCRIBE_CLASS(GachaRarityPanel, (Component), (), (),
                       (itemContent, itemPreb, lockObj, lockMsg))
};

// The capsule machine's athletes and traits, with their drop rates.
class CaptureGachaRateDialog : public core::Dialog<> {
 public:
  void Show() override;

 private:
  void OnShowComplete() override { animalPanel->Setup(); }

  engine::Ref<GachaRarityPanel> rarityPanel;
  engine::Ref<GachaAnimalRatePanel> animalPanel;
  engine::Ref<ui::TabButtonHub> tabs;

  BOOST_DESCRIBE_CLASS(CaptureGachaRateDialog, (Dialog<>), (), (), (rarityPanel, animalPanel, tabs))
};

}  // namespace racer::athletes
