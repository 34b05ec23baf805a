/*
 * Tests the athlete showcase on an instance of its template: athletes that load with a delay,
 * camera moves between presets, and models turned by dragging. Add requests an athlete, and the
 * callback records it in arrived only once it has loaded, so a test must run time before it reads
 * that list.
 */
#include "engine/render/camera.h"
#include "roster/model/drag_rotate_3d.h"
#include "roster/model/sub_scene_athlete.h"
#include "support/widget_test.h"

namespace racer::athletes {
namespace {

using namespace engine;

class ShowcaseTest : public test::WidgetTest {
 protected:
  ShowcaseTest() {
    Show("");
    stage = Instantiate(*FindTemplate("home/showcase")).GetComponent<roster::SubSceneAthlete>();
    Run(0);
  }
  void Add(int species) {
    stage->CreateAnimal({.ModelId = species}, {0, 0, 0}, {0, 0, 6},
                        [&](roster::SoldierRunBase& model) { arrived.emplace_back(&model); });
  }

  Ref<roster::SubSceneAthlete> stage;
  std::vector<Ref<roster::SoldierRunBase>> arrived;
};

TEST_F(ShowcaseTest, ClearingKeepsAthletesThatStillLoad) {
  Add(2102);
  Add(802);
  stage->ClearAnimals();  // both are still loading
  Run(1);
  ASSERT_EQ(arrived.size(), 2u);
  EXPECT_EQ(stage->RunBases.size(), 2u);
  // Viewport coordinates run from 0 to 1, so the head must be near the middle across and in the
  // upper half.
  const Vector3 seen =
      stage->GetSceneCamera()->WorldToViewport(arrived[0]->headTop->GetTransform().GetPosition());
  EXPECT_TRUE(seen.x > 0.3f && seen.x < 0.7f && seen.y > 0.5f && seen.y < 1);

  stage->ClearAthlete(*arrived[0]);
  // Clearing the same athlete twice must not remove the other one.
  stage->ClearAthlete(*arrived[0]);
  ASSERT_EQ(stage->RunBases.size(), 1u);
  EXPECT_TRUE(arrived[0]->SoldierReset);
  EXPECT_FALSE(arrived[1]->SoldierReset);

  Add(1302);
  // The third athlete is still loading when the stage is destroyed, so its callback must not run
  // and the count stays 2.
  Destroy(&stage->GetObject());
  Run(1);
  EXPECT_EQ(arrived.size(), 2u);
}

TEST_F(ShowcaseTest, CameraMovesToPresetPositions) {
  const Transform& camera = stage->GetSceneCamera()->GetTransform();
  int done = 0;
  // A duration of 0 sets the camera at once, yet this callback is not called: done is still 0
  // later and reaches 1 only after the second move.
  stage->ChangeCameraPos(roster::HomeCameraPos::MidRightUp, 0, [&] { ++done; });
  EXPECT_EQ(stage->GetSceneCamera()->orthographicSize, 2.4f);
  stage->ChangeCameraPos(roster::HomeCameraPos::BigCentorUp2, 1, [&] { ++done; });
  Run(0.5);
  EXPECT_EQ(done, 0);
  EXPECT_NEAR(camera.GetLocalPosition().y, 2.6f, 0.1f);
  Run(0.6);
  EXPECT_EQ(done, 1);
  EXPECT_LT(glm::distance(camera.GetLocalPosition(), {0, 2.2f, 21}), 0.001f);
  EXPECT_NEAR(stage->GetSceneCamera()->orthographicSize, 2, 0.001f);
}

TEST_F(ShowcaseTest, ModelsRotateWhenDragged) {
  SceneObject& holder = SceneObject::Create("holder");
  holder.SetParent(&stage->GetObject(), false);
  holder.GetTransform().SetLocalPosition({0, 0, 6});
  SceneObject& model = SceneObject::Create("model");
  model.SetParent(&holder, false);
  roster::DragRotate3D& drag = holder.AddComponent<roster::DragRotate3D>();
  drag.curCamera = stage->GetSceneCamera();
  const Vector2 middle =
      Vector2(stage->GetSceneCamera()->WorldToScreen(holder.GetTransform().GetPosition())) +
      Vector2(0, 200);
  const auto turn = [&](Vector2 start) {
    const float before = model.GetTransform().GetLocalEuler().y;
    Press(start);
    MoveTo(start + Vector2(40, 0));
    Release(start + Vector2(40, 0));
    MoveTo(start + Vector2(90, 0));
    // Brings the difference into -180 to 180 degrees, so that a turn from 0 to 340 counts as -20.
    // The move after the release must add nothing.
    return std::remainder(model.GetTransform().GetLocalEuler().y - before, 360.0f);
  };
  // 40 pixels turn the model by -20 degrees, half a degree per pixel.
  EXPECT_NEAR(turn(middle), -20, 0.1f);
  // A drag that starts 310 pixels further along y is outside the area that reacts.
  EXPECT_NEAR(turn(middle + Vector2(0, 310)), 0, 0.1f);
  drag.CanRotate = false;
  EXPECT_NEAR(turn(middle), 0, 0.1f);
}

}  // namespace
}  // namespace racer::athletes
