#pragma once

#include <functional>
#include <memory>
#include <string_view>

#include "core/items/reward_data.h"
#include "economy/resources/currency_manager.h"
#include "engine/scene/scene_object.h"

namespace racer::engine {
class Shape;
class Text;
}  // namespace racer::engine

namespace racer::athletes {

// Lets the player take a golden whistle to the next race, which makes the athlete stronger. Players
// without a whistle are offered one. A whistle that is bought here is selected at once.
class GoldWhistle : public engine::Component {
 public:
  using Items = engine::OrderedMap<std::int32_t, core::RewardData>;

  // Adds the whistle to `selectItems` or removes it, and then calls `click`.
  void Setup(std::shared_ptr<Items> selectItems, std::function<void(bool isOn)> click);

  void OnClick();
  void OnCreated() override;

 private:
  void Refresh();
  void SetSelect();
  void SetNotHad();
  void Show(std::string_view face, std::string_view whistleFace);
  void OnBalance(const economy::EventBalanceChanged& event);

  engine::Ref<engine::SceneObject> bg;                               // the button's surface
  engine::Ref<engine::Shape> mouthpiece, chamber, slot, hole, ring;  // parts of the whistle
  engine::Ref<engine::Text> dotNum;                                  // how many the player has
  engine::Ref<engine::SceneObject> dotIcon, plus;

  std::shared_ptr<Items> parentParams;
  std::function<void(bool)> selectAction;
  bool selected = false;
  bool buyThis = false;  // a purchase was started here
  std::int32_t lastNum = -1;

  BOOST_DESCRIBE_CLASS(GoldWhistle, (Component), (OnClick), (),
                       (bg, mouthpiece, chamber, slot, hole, ring, dotNum, dotIcon, plus))
};

}  // namespace racer::athletes
