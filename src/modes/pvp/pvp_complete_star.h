#pragma once

#include "engine/math/random.h"
#include "race/results/complete_star.h"

namespace racer::modes {

class PvpCompleteStarItem;

// A reward and the reason for it.
struct PvpCompleteStarVm {
  bool StarEnable = false;
  engine::Ref<engine::Sprite> StarSprite;
  std::string DescTxt;
  bool NewStar = false;
  std::function<void(PvpCompleteStarItem&)> OnSetup;
};

class PvpCompleteStarItem : public engine::Component {
 public:
  // Lines are `heightParams.x` apart, in a strip that is `heightParams.y` high.
  void Setup(const PvpCompleteStarVm& vm, engine::Vector2 heightParams);
  // Places this line at a random position after `lastItem`. Returns the x position of its end.
  float ShowAt(int index, const PvpCompleteStarItem& lastItem, int baseOffset);
  float GetLength() const { return Length; }

 private:
  engine::Ref<engine::Image> starImg;
  engine::Ref<engine::RectTransform> starRect, contentRect;
  engine::Ref<engine::Text> descText;
  float Length = 0, height = 0;
  int contentHeight = 0;
  engine::Random random;

  BOOST_DESCRIBE_CLASS(PvpCompleteStarItem, (Component), (), (),
                       (starImg, starRect, contentRect, descText))
};

// The player's rewards and the reasons for them, as lines of text that drift across the result of a
// trophy race. The dialog moves the content and calls SetupMove for each pass.
class PvpCompleteStarView : public engine::Component {
 public:
  void Setup(const std::vector<PvpCompleteStarVm>& viewModels);  // called once
  // Scatters the lines again. Returns the x position at which the last line ends.
  float SetupMove();
  engine::RectTransform& GetItemContent() const { return *itemContent; }

 private:
  engine::Ref<engine::RectTransform> itemContent;
  engine::Ref<engine::SceneObject> starItemPre;  // a PvpCompleteStarItem
  engine::Vector2 heightParams{0};
  std::optional<ui::InstantiatePool<PvpCompleteStarItem>> itemPool;

  BOOST_DESCRIBE_CLASS(PvpCompleteStarView, (Component), (), (),
                       (itemContent, starItemPre, heightParams))
};

}  // namespace racer::modes
