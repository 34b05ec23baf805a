#pragma once

#include <vector>

#include "engine/scene/scene_object.h"
#include "engine/tween/tween.h"
#include "race/room/unit_states.h"

namespace racer::athletes {
struct AthleteBadge;
}
namespace racer::engine {
class CanvasGroup;
class Icon;
class Text;
}  // namespace racer::engine

namespace racer::race {

// A badge that has just helped.
class AthleteBadgeGameItem : public engine::Component {
 public:
  void Setup(const athletes::AthleteBadge& badge);
  // What a badge of that id does, in a word.
  static std::string PromptState2Str(int skillId);
  void Show();
  void Hide();  // and destroys it
  // One place on, at least as far as the index tells; h is the way from one place to the next.
  void NextMove(float h, int index);

 private:
  engine::Ref<engine::Icon> iconImg;
  engine::Ref<engine::Text> descText;
  engine::Ref<engine::CanvasGroup> canvasGroup;
  engine::Tween canvasGroupAni, moveAni;
  int posIndex = -1;  // the next place

  BOOST_DESCRIBE_CLASS(AthleteBadgeGameItem, (Component), (), (), (iconImg, descText, canvasGroup))
};

// Tells which badges of the followed athlete work. A new toast pushes the earlier ones on.
class AthleteBadgeGameView : public engine::Component {
 public:
  void UpdateView(const UnitStateMap& unitStateMap);
  void Show(const athletes::AthleteBadge& badge);

 private:
  void Expire(AthleteBadgeGameItem& item);
  void Restack();

  engine::Ref<AthleteBadgeGameItem> itemPrefab;
  engine::Ref<engine::SceneObject> itemParent;
  engine::Vector2 startPos{0}, endPos{0};  // endPos.y is the way from one place to the next
  int maxNum = 3;
  engine::OrderedSet<int> working;  // as the server's last frame lists them
  int guessedFrames = 0;
  std::vector<engine::Ref<AthleteBadgeGameItem>> items;  // the oldest first

  BOOST_DESCRIBE_CLASS(AthleteBadgeGameView, (Component), (), (),
                       (itemPrefab, itemParent, startPos, endPos, maxNum))
};

}  // namespace racer::race
