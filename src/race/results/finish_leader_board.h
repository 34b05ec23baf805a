#pragma once

#include <string>
#include <vector>

#include "engine/scene/rect_transform.h"

namespace racer::engine {
class Icon;
class Shape;
class Sprite;
class Text;
}  // namespace racer::engine

namespace racer::race {

// An athlete that has finished, with its place. Call Setup, SetText, SetExtraText, then ItemDoMove,
// which slides the row in from the left.
class LeaderBoardItem : public engine::Component {
 public:
  void Setup(int rank, bool playerSelf);
  // Without a name the species' name stands in.
  void SetText(int aniId, int skin, const std::string& aniName, int power, int powerLv,
               bool goldWhistle);
  void SetExtraText(const std::string& extraInfoStr);  // hidden when empty
  void ItemDoMove();

 private:
  static constexpr float MoveBgDuration = 0.3f;
  static constexpr float ItemInitialPos = -800;  // of its resting place

  void SetAvatarIcon(int aniId, int skin);

  engine::Ref<engine::RectTransform> content;
  engine::Ref<engine::Shape> panelBg;
  std::vector<std::string> itemBgStyles;  // of other rows and of the player's own
  engine::Ref<engine::SceneObject> selfBg;
  engine::Ref<engine::Icon> animalIcon, powerLvIcon, rankIcon;
  std::vector<std::string> rankIcons;  // of the first places; the others show their number
  engine::Ref<engine::Text> playerName, extraInfo, powerText, rankScoreText;

  BOOST_DESCRIBE_CLASS(LeaderBoardItem, (Component), (), (),
                       (content, panelBg, itemBgStyles, selfBg, animalIcon, powerLvIcon, rankIcon,
                        rankIcons, playerName, extraInfo, powerText, rankScoreText))
};

// The list of those who have finished; result dialogs add a row for each.
class FinishLeaderBoardScroll : public engine::Component {
 public:
  LeaderBoardItem& InstanceItem();

 private:
  engine::Ref<engine::SceneObject> itemPrefab;  // a LeaderBoardItem
  engine::Ref<engine::RectTransform> content;

  BOOST_DESCRIBE_CLASS(FinishLeaderBoardScroll, (Component), (), (), (itemPrefab, content))
};

}  // namespace racer::race
