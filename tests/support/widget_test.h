#pragma once

#include "engine/data/templates.h"
#include "engine/input/input.h"
#include "engine/scene/copy.h"
#include "engine/scene/rect_transform.h"
#include "support/engine_test.h"

namespace racer::test {

// Tests widgets by touch. Points are in canvas units from the lower left corner. Nothing is drawn.
class WidgetTest : public EngineTest {
 protected:
  using EngineTest::EngineTest;

  // Shows a canvas that fills the screen. `content` is the XML of the objects on it.
  engine::SceneObject& Show(const std::string& content) {
    std::vector<std::string> problems;
    engine::SceneObject* source = engine::ReadTemplate(
        "<Object name=\"screen\" rect=\"stretch\"><Canvas/>" + content + "</Object>", "screen",
        problems);
    EXPECT_EQ(problems, std::vector<std::string>());
    if (!source) throw std::runtime_error("the screen is not a valid template");
    screen = &engine::Instantiate(*source);
    engine::Destroy(source);
    Run(0);
    return *screen;
  }
  template <class T>
  T& Find(const std::string& name) {
    engine::SceneObject* object = screen->Find(name);
    T* found = object ? object->GetComponent<T>() : nullptr;
    if (!found) throw std::runtime_error("there is no element " + name);
    return *found;
  }

  void Press(engine::Vector2 point) { Feed(engine::TouchPhase::Began, point); }
  void MoveTo(engine::Vector2 point) { Feed(engine::TouchPhase::Moved, point); }
  void Release(engine::Vector2 point) { Feed(engine::TouchPhase::Ended, point); }
  void Tap(engine::Vector2 point) {
    Press(point);
    Release(point);
  }

  engine::Ref<engine::SceneObject> screen;

 private:
  void Feed(engine::TouchPhase phase, engine::Vector2 point) {
    engine::Input::FeedTouch(0, phase, point);
    Run(0);
  }
};

}  // namespace racer::test
