#pragma once

#include <vector>

#include "athletes/boutique/boutique_screens.h"
#include "core/dialog/dialog.h"
#include "net/config/athlete_records.h"

namespace racer::engine {
class Image;
class ListView;
class Shape;
class Text;
}  // namespace racer::engine

namespace racer::athletes {

// A possible prize of a machine, with its drop rate.
class BoutiqueAnimalItem : public engine::Component {
 public:
  void Setup(const net::RewardRatio& data);

 private:
  engine::Ref<engine::Shape> bg;
  engine::Ref<engine::Image> item;
  engine::Ref<engine::Text> nameText, rarityText;

  BOOST_DESCRIBE_CLASS(BoutiqueAnimalItem, (Component), (), (), (bg, item, nameText, rarityText))
};

// The heading above all prizes of one rarity.
class BoutiqueRateGroup : public engine::Component {
 public:
  void Setup(net::RarityType rarity);

 private:
  engine::Ref<engine::Shape> bg;
  engine::Ref<engine::Text> title;

  BOOST_DESCRIBE_CLASS(BoutiqueRateGroup, (Component), (), (), (bg, title))
};

class BoutiqueRatePanel : public engine::Component {
 public:
  void Setup();

 private:
  struct Entry {
    net::RarityType rarity = net::RarityType::None;
    net::RewardRatio data;  // without an item ID: a heading
  };
  static std::vector<Entry> GetRewardItems();
  int PickTemplate(int item) { return entries[item].data.Id == 0; }
  void Show(engine::SceneObject& row, int item);

  engine::Ref<engine::ListView> list;
  std::vector<Entry> entries;

  BOOST_DESCRIBE_CLASS(BoutiqueRatePanel, (Component), (), (), (list))
};

// The boutique's prizes with their drop rates, rarest first.
class BoutiqueRateDialog : public core::Dialog<> {
 private:
  void OnShowComplete() override { ratePanel->Setup(); }

  engine::Ref<BoutiqueRatePanel> ratePanel;

  BOOST_DESCRIBE_CLASS(BoutiqueRateDialog, (Dialog<>), (), (), (ratePanel))
};

}  // namespace racer::athletes
