/*
 * Builds a small screen from a template, taps its button twice and checks that the number on it
 * follows. The button's click names the method Tap of TapCounter, which raises the count, writes
 * it into countTxt and lets the text bounce.
 */
#include "engine/data/asset_files.h"
#include "engine/data/files.h"
#include "engine/data/templates.h"
#include "engine/host/device.h"
#include "engine/input/input.h"
#include "engine/scene/copy.h"
#include "engine/text/text.h"
#include "engine/tween/tween.h"
#include "engine/ui/canvas.h"
#include "engine/ui/screen_points.h"
#include "support/engine_test.h"

// Tests the screen from the engine's README by tapping on it.
namespace racer::engine {
namespace {

class TapCounter : public Component {
 public:
  void Tap() {
    countTxt->SetText(std::to_string(++count));
    Tween::PunchScale(*countTxt, Vector3(0.2f), 0.3f);
  }

 private:
  Ref<Text> countTxt;
  int count = 0;
  // Templates find members by these names: click="Tap" leads to the method, and the object called
  // countTxt fills the field. A member that gets a new name needs it in the template too.
  BOOST_DESCRIBE_CLASS(TapCounter, (Component), (Tap), (), (countTxt))
};
RACER_COMPONENT(TapCounter);

constexpr std::string_view screen = R"(
<Object name="TapCounter" rect="stretch">
  <Canvas/>
  <TapCounter/>
  <Object name="countTxt" rect="center 300x200 y=120"><Text style="display" text="0"/></Object>
  <Use template="kit/button_l" name="button" rect="center 500x148 y=-80" words="Tap" click="Tap"/>
</Object>)";

using ExampleTest = test::EngineTest;

TEST_F(ExampleTest, CountsTaps) {
  const auto file = Device::GetDataFolder() / "TapCounter.xml";
  WriteFile(file, screen);
  SetAssetFile("templates/TapCounter.xml", file);
  SceneObject& counter = Instantiate(*FindTemplate("TapCounter"));
  SetAssetFile("templates/TapCounter.xml", {});
  RunFrames(2);
  const RectTransform& button = *counter.Find("button")->GetRect();
  // Touches are given in screen coordinates, so the button's own origin is converted with the
  // camera of its canvas.
  const Vector2 finger =
      LocalToScreen(button, counter.GetComponent<Canvas>()->GetCamera(), Vector2(0));
  for (int tap = 1; tap <= 2; ++tap) {
    Input::FeedTouch(0, TouchPhase::Began, finger);
    RunFrames(2);
    Input::FeedTouch(0, TouchPhase::Ended, finger);
    // Half a second outlasts the bounce of 0.3 seconds, so the next tap meets a text at rest.
    Run(0.5);
    EXPECT_EQ(counter.Find("countTxt")->GetComponent<Text>()->GetText(), std::to_string(tap));
  }
}

}  // namespace
}  // namespace racer::engine
