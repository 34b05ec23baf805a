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

// Takes a golden whistle along to the next race, which makes the athlete stronger. Who has none is
// offered one; one that was bought here is on at once.
class GoldWhistle : public engine::Component {
 public:
  using Items = engine::OrderedMap<std::int32_t, core::RewardData>;

  // Puts the whistle among the caller's items or takes it out, and tells him.
  void Setup(std::shared_ptr<Items> selectItems, std::function<void(bool isOn)> click);

  void OnClick();
  void OnCreated() override;

 private:
  void Refresh();
  void SetSelect();
  void SetNotHad();
  void Show(std::string_view face, std::string_view whistleFace);
  void OnBalance(const economy::EventBalance& event);

  engine::Ref<engine::SceneObject> bg;                               // the button's surface
  engine::Ref<engine::Shape> mouthpiece, chamber, slot, hole, ring;  // of the whistle on it
  engine::Ref<engine::Text> dotNum;                                  // how many there are
  engine::Ref<engine::SceneObject> dotIcon, plus;

  std::shared_ptr<Items> parentParams;
  std::function<void(bool)> selectAction;
  bool selected = false;
  bool buyThis = false;  // a purchase was begun here
  std::int32_t lastNum = -1;

  BOOST_DESCRIBE_CLASS(GoldWhistle, (Component), (OnClick), (),
                       (bg, mouthpiece, chamber, slot, hole, ring, dotNum, dotIcon, plus))
};

}  // namespace racer::athletes
