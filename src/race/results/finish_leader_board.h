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

// The row of an athlete that has finished. Call Setup, SetText, SetExtraText and then ItemDoMove,
// which slides the row in from the left.
class LeaderBoardItem : public engine::Component {
 public:
  void Setup(int rank, bool playerSelf);
  // If the name is empty, shows the name of the species.
  void SetText(int aniId, int skin, const std::string& aniName, int power, int powerLv,
               bool goldWhistle);
  // For an athlete with clothes, which SetText does not show.
  void SetPortrait(const std::string& icon);
  void SetExtraText(const std::string& extraInfoStr);  // hidden when empty
  void ItemDoMove();

 private:
  static constexpr float MoveBgDuration = 0.3f;
  static constexpr float ItemInitialPos = -800;  // relative to the final position

  void SetAvatarIcon(int aniId, int skin);

  engine::Ref<engine::RectTransform> content;
  engine::Ref<engine::Shape> panelBg;
  std::vector<std::string> itemBgStyles;  // for other athletes, and for the player's
  engine::Ref<engine::SceneObject> selfBg;
  engine::Ref<engine::Icon> animalIcon, powerLvIcon, rankIcon;
  std::vector<std::string> rankIcons;  // of the first ranks; other ranks show a number
  engine::Ref<engine::Text> playerName, extraInfo, powerText, rankScoreText;

  BOOST_DESCRIBE_CLASS(LeaderBoardItem, (Component), (), (),
                       (content, panelBg, itemBgStyles, selfBg, animalIcon, powerLvIcon, rankIcon,
                        rankIcons, playerName, extraInfo, powerText, rankScoreText))
};

// The list of athletes that have finished. The dialogs add a row for each.
class FinishLeaderBoardScroll : public engine::Component {
 public:
  LeaderBoardItem& InstanceItem();

 private:
  engine::Ref<engine::SceneObject> itemPrefab;  // a LeaderBoardItem
  engine::Ref<engine::RectTransform> content;

  BOOST_DESCRIBE_CLASS(FinishLeaderBoardScroll, (Component), (), (), (itemPrefab, content))
};

}  // namespace racer::race
