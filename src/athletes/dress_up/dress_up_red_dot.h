#pragma once

#include "engine/scene/scene_object.h"

namespace racer::economy {
struct EventSourceTaskRedDot;
}

namespace racer::athletes {

struct EventNewDressUpAdd;
struct EventNewDressUpDel;

// A red dot that is lit while there are new clothes for an athlete, or a task that rewards a skin
// can be claimed.
class DressUpRedDot : public engine::Component {
 public:
  void SetFashionRedDot(std::int32_t id);
  void OnCreated() override;

 private:
  void Refresh();
  void OnAdd(const EventNewDressUpAdd&) { Refresh(); }
  void OnDel(const EventNewDressUpDel&) { Refresh(); }
  void OnTask(const economy::EventSourceTaskRedDot&) { Refresh(); }

  engine::Ref<engine::SceneObject> redDot;
  std::int32_t athleteId = 0;

  BOOST_DESCRIBE_CLASS(DressUpRedDot, (Component), (), (), (redDot))
};

}  // namespace racer::athletes
