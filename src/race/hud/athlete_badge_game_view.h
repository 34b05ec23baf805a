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

// The toast of a badge that took effect.
class AthleteBadgeGameItem : public engine::Component {
 public:
  void Setup(const athletes::AthleteBadge& badge);
  // A short text about the badge's effect.
  static std::string PromptState2Str(int skillId);
  void Show();
  void Hide();  // also destroys the toast
  // Moves to the next slot, but at least to slot `index`. `h` is the distance between two slots.
  void NextMove(float h, int index);

 private:
  engine::Ref<engine::Icon> iconImg;
  engine::Ref<engine::Text> descText;
  engine::Ref<engine::CanvasGroup> canvasGroup;
  engine::Tween canvasGroupAni, moveAni;
  int posIndex = -1;  // the next slot

  BOOST_DESCRIBE_CLASS(AthleteBadgeGameItem, (Component), (), (), (iconImg, descText, canvasGroup))
};

// Shows which badges of the tracked athlete take effect. New toasts push older toasts along.
class AthleteBadgeGameView : public engine::Component {
 public:
  void UpdateView(const UnitStateMap& unitStateMap);
  void Show(const athletes::AthleteBadge& badge);

 private:
  void Expire(AthleteBadgeGameItem& item);
  void Restack();

  engine::Ref<AthleteBadgeGameItem> itemPrefab;
  engine::Ref<engine::SceneObject> itemParent;
  engine::Vector2 startPos{0}, endPos{0};  // endPos.y is the distance between two slots
  int maxNum = 3;
  engine::OrderedSet<int> working;                       // active badges in the last server frame
  std::vector<engine::Ref<AthleteBadgeGameItem>> items;  // the oldest first

  BOOST_DESCRIBE_CLASS(AthleteBadgeGameView, (Component), (), (),
                       (itemPrefab, itemParent, startPos, endPos, maxNum))
};

}  // namespace racer::race
