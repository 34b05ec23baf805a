/*
 * Checks which objects receive pointer events, and in which order. Small handler components append
 * a line to a shared log, and each test builds plates on a canvas, feeds touches, and compares the
 * log with the expected sequence. `Feed` hands a touch to `Input` and runs a frame, in which the
 * event is delivered, so the log has to be read with `Take` after that. The last two tests skip
 * the log and ask directly which objects lie under a point.
 */
#include "engine/ui/pointer_events.h"

#include <gmock/gmock.h>

#include "engine/input/input.h"
#include "engine/ui/canvas.h"
#include "engine/ui/canvas_group.h"
#include "engine/ui/graphic.h"
#include "engine/ui/mask.h"
#include "support/engine_test.h"

namespace racer::engine {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

// Shared by all handlers below. It outlives a single test, so the fixture clears it before each
// one.
std::vector<std::string> events;

// Draws nothing, but gives an object the `Graphic` that can be hit by a touch.
class Plate : public Graphic {
 protected:
  void Draw(GraphicMesh&) override {}
};

class Presser : public Component, public PointerDownHandler, public PointerUpHandler {
 public:
  void OnPointerDown(PointerEvent&) override { events.push_back(GetName() + " down"); }
  void OnPointerUp(PointerEvent&) override { events.push_back(GetName() + " up"); }
};

class Clicker : public Component, public PointerClickHandler {
 public:
  void OnPointerClick(PointerEvent&) override { events.push_back(GetName() + " click"); }
};

class Dragger : public Component,
                public PotentialDragHandler,
                public BeginDragHandler,
                public DragHandler,
                public EndDragHandler,
                public ScrollHandler {
 public:
  void OnPotentialDrag(PointerEvent&) override { events.push_back(GetName() + " potential drag"); }
  void OnBeginDrag(PointerEvent&) override { events.push_back(GetName() + " begin drag"); }
  void OnDrag(PointerEvent& event) override {
    // Logs the movement since the previous event, not since the press, which is how a test can
    // tell the two apart.
    events.push_back(fmt::format("{} drag {}", GetName(), event.delta.y));
  }
  void OnEndDrag(PointerEvent&) override { events.push_back(GetName() + " end drag"); }
  void OnScroll(PointerEvent&) override { events.push_back(GetName() + " scroll"); }
};

// Handles the drag itself but none of the events around it. An object with this component
// therefore becomes the target of the drag, and its ancestors learn of it only through the
// forwarding.
class Forwarder : public Component, public DragHandler {
 public:
  void OnDrag(PointerEvent& event) override {
    events.push_back(GetName() + " forwards");
    ForwardToAncestors(*this, &DragHandler::OnDrag, event);
  }
};

class Hoverer : public Component, public PointerEnterHandler, public PointerExitHandler {
 public:
  void OnPointerEnter(PointerEvent&) override { events.push_back(GetName() + " enter"); }
  void OnPointerExit(PointerEvent&) override { events.push_back(GetName() + " exit"); }
};

// A 1080 x 1920 screen without a camera: pixels are canvas units from the lower left corner.
class PointerEventsTest : public test::EngineTest {
 protected:
  PointerEventsTest() {
    events.clear();
    canvas = &SceneObject::CreateRect("canvas");
    canvas->AddComponent<Canvas>();
  }

  // Creates a plate by its lower left corner and size.
  SceneObject& Place(const std::string& name, Rect place, SceneObject* parent = nullptr) {
    SceneObject& object = SceneObject::CreateRect(name, parent ? parent : canvas.Get());
    // With anchors and pivot at the lower left, the anchored position is the offset between the
    // lower left corners of the object and its parent.
    object.GetRect()->SetAnchors({0, 0}, {0, 0});
    object.GetRect()->SetPivot({0, 0});
    object.GetRect()->SetSizeDelta({place.width, place.height});
    object.GetRect()->SetAnchoredPosition({place.x, place.y});
    object.AddComponent<Plate>();
    return object;
  }

  // Each phase gets a frame of its own, so that a press, a move and a release are not merged into
  // one.
  void Feed(TouchPhase phase, Vector2 position, int finger = 0) {
    Input::FeedTouch(finger, phase, position);
    Run(0);
  }
  // Leaves the log empty, so the next expectation covers only what happens after this call.
  std::vector<std::string> Take() { return std::exchange(events, {}); }

  Ref<SceneObject> canvas;
};

TEST_F(PointerEventsTest, ClickComesBetweenUpAndEndDrag) {
  SceneObject& button = Place("button", {100, 100, 200, 100});
  button.AddComponent<Presser>();
  button.AddComponent<Clicker>();
  button.AddComponent<Dragger>();
  button.AddComponent<Hoverer>();
  Feed(TouchPhase::Began, {150, 150});
  // Five units are too few to begin a drag, so this move logs nothing. The next one does begin it,
  // and reports 170 - 155 = 15 rather than the 20 units since the press.
  Feed(TouchPhase::Moved, {150, 155});
  Feed(TouchPhase::Moved, {150, 170});
  // One object handles both the press and the drag, so the drag does not cancel the click.
  Feed(TouchPhase::Ended, {150, 170});
  EXPECT_THAT(Take(), ElementsAre("button enter", "button potential drag", "button down",
                                  "button begin drag", "button drag 15", "button up",
                                  "button click", "button end drag", "button exit"));
}

TEST_F(PointerEventsTest, DraggingListCancelsClickOfItsButton) {
  SceneObject& list = Place("list", {0, 0, 500, 500});
  list.AddComponent<Dragger>();
  SceneObject& button = Place("button", {100, 100, 200, 100}, &list);
  button.AddComponent<Presser>();
  button.AddComponent<Clicker>();
  Feed(TouchPhase::Began, {150, 150});
  // The button has no drag handler, so its parent takes the drag. The button gets its up event as
  // soon as the drag begins, before the first movement is reported, and the later release brings
  // no click.
  Feed(TouchPhase::Moved, {150, 180});
  Feed(TouchPhase::Ended, {150, 180});
  EXPECT_THAT(Take(), ElementsAre("list potential drag", "button down", "list begin drag",
                                  "button up", "list drag 30", "list end drag"));
  // Without a drag it is a click.
  Feed(TouchPhase::Began, {150, 150});
  // Two units sideways still count as a tap.
  Feed(TouchPhase::Ended, {152, 150});
  EXPECT_THAT(Take(),
              ElementsAre("list potential drag", "button down", "button up", "button click"));
  // The button may also handle the drag, and forward it to the list.
  button.AddComponent<Forwarder>();
  // Now the button is the target of the drag. The list gets no potential, begin or end event, just
  // the forwarded movement, and the click survives because press and drag belong to the same
  // object.
  Feed(TouchPhase::Began, {150, 150});
  Feed(TouchPhase::Moved, {150, 180});
  Feed(TouchPhase::Ended, {150, 180});
  EXPECT_THAT(Take(), ElementsAre("button down", "button forwards", "list drag 30", "button up",
                                  "button click"));
  // The button under the pointer does not handle scrolling, so the event goes up to the list.
  Input::FeedHover({150, 150});
  Input::FeedScroll({0, 1});
  Run(0);
  EXPECT_THAT(Take(), ElementsAre("list scroll"));
}

TEST_F(PointerEventsTest, PressedElementAlwaysReceivesUp) {
  SceneObject& button = Place("button", {100, 100, 200, 100});
  button.AddComponent<Presser>();
  button.AddComponent<Clicker>();
  Feed(TouchPhase::Began, {150, 150});
  // The finger is lifted outside the button. The up event goes to the pressed object anyway, but a
  // click needs the release to be over it.
  Feed(TouchPhase::Ended, {900, 900});
  EXPECT_THAT(Take(), ElementsAre("button down", "button up"));

  // If another element covers the button in the meantime, there is no early up event and no click.
  Feed(TouchPhase::Began, {150, 150});
  SceneObject& cover = Place("cover", {0, 0, 1080, 1920});
  // A frame without new touch input, in which the cover is already the uppermost object under the
  // finger.
  Run(0);
  EXPECT_THAT(Take(), ElementsAre("button down"));
  Feed(TouchPhase::Ended, {150, 150});
  EXPECT_THAT(Take(), ElementsAre("button up"));

  // Fingers are independent of each other.
  Destroy(&cover);
  Place("other", {500, 100, 200, 100}).AddComponent<Clicker>();
  Feed(TouchPhase::Began, {150, 150});
  // The second finger presses and releases while the first still holds the button. Canceling the
  // first touch then sends an up event without a click.
  Feed(TouchPhase::Began, {600, 150}, 1);
  Feed(TouchPhase::Ended, {600, 150}, 1);
  Feed(TouchPhase::Canceled, {150, 150});
  EXPECT_THAT(Take(), ElementsAre("button down", "other click", "button up"));
}

TEST_F(PointerEventsTest, DisablingInputReleasesTouches) {
  SceneObject& button = Place("button", {100, 100, 200, 100});
  button.AddComponent<Presser>();
  button.AddComponent<Clicker>();
  Feed(TouchPhase::Began, {150, 150});
  EXPECT_TRUE(IsTouchOverInterface());
  SetIsInterfaceInputOn(false);
  // The held button is released during this frame, without a click.
  Run(0);
  EXPECT_THAT(Take(), ElementsAre("button down", "button up"));
  EXPECT_FALSE(IsTouchOverInterface());
  SetIsInterfaceInputOn(true);
  // The touch that was held before is not picked up again, so its end produces no event.
  Feed(TouchPhase::Ended, {150, 150});
  EXPECT_THAT(Take(), IsEmpty());
}

TEST_F(PointerEventsTest, TouchesFollowTheOrderOfDrawing) {
  const Vector2 point(150, 150);
  // Lists the touched objects from the uppermost to the lowest. The sibling drawn last comes
  // first, and `aside`, which starts at x = 300, is not under the point.
  const auto names = [&] {
    std::vector<std::string> found;
    for (const SceneObject* object : FindTouched(point)) found.push_back(object->GetName());
    return found;
  };
  SceneObject& low = Place("low", {100, 100, 100, 100});
  SceneObject& high = Place("high", {100, 100, 100, 100});
  Place("aside", {300, 100, 100, 100});
  EXPECT_THAT(names(), ElementsAre("high", "low"));
  high.SetSiblingIndex(0);
  EXPECT_THAT(names(), ElementsAre("low", "high"));

  // A canvas keeps its place among its siblings unless it overrides its order.
  Canvas& lifted = high.AddComponent<Canvas>();
  EXPECT_THAT(names(), ElementsAre("low", "high"));
  lifted.SetOverridesOrder(true);
  lifted.SetOrder(1);
  EXPECT_THAT(names(), ElementsAre("high", "low"));
  SceneObject& dialog = SceneObject::CreateRect("dialog");
  dialog.AddComponent<Canvas>().SetOrder(5);
  SceneObject& veil = Place("veil", {0, 0, 1080, 1920}, &dialog);
  // An invisible graphic still catches touches. The veil comes first because its canvas has the
  // highest order.
  veil.GetComponent<Graphic>()->SetAlpha(0);
  EXPECT_THAT(names(), ElementsAre("veil", "high", "low"));

  CanvasGroup& group = dialog.AddComponent<CanvasGroup>();
  // The group switches off touches for what is below it, whereas `catchesTouches` further down
  // concerns a single graphic.
  group.blocksTouches = false;
  EXPECT_THAT(names(), ElementsAre("high", "low"));
  group.blocksTouches = true;
  veil.GetComponent<Graphic>()->catchesTouches = false;
  EXPECT_THAT(names(), ElementsAre("high", "low"));
  low.SetActive(false);
  EXPECT_THAT(names(), ElementsAre("high"));
}

TEST_F(PointerEventsTest, MasksKeepTouchesOut) {
  SceneObject& window = Place("window", {100, 100, 200, 200});
  window.GetComponent<Graphic>()->catchesTouches = false;
  // A radius of 100 on a window of 200 x 200 leaves a circle around (200, 200). The mask works
  // although the window's own graphic ignores touches.
  window.AddComponent<Mask>().radius = 100;
  // The offset is relative to the window, so this covers 0 to 500 in both directions, and all
  // three points below lie on it.
  Place("wide", {-100, -100, 500, 500}, &window);
  EXPECT_TRUE(FindUppermostTouched({200, 200}));
  // This point is inside the square window, but about 134 units from the center, beyond the
  // rounded corner.
  EXPECT_FALSE(FindUppermostTouched({105, 105}));
  EXPECT_FALSE(FindUppermostTouched({320, 200}));
}

}  // namespace
}  // namespace racer::engine
