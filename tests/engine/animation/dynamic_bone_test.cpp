#include "engine/animation/dynamic_bone.h"

#include "support/engine_test.h"

namespace racer::engine {
namespace {

// A tail of two joints that points backward.
class DynamicBoneTest : public test::EngineTest {
 protected:
  DynamicBoneTest() {
    bone->SetEnabled(false);
    bone->body = &body.GetTransform();
    bone->joints = {&first.GetTransform(), &second.GetTransform()};
    bone->ends = {{0, 0, -0.2f}, {0, 0, -0.2f}};
    second.GetTransform().SetLocalPosition({0, 0, -0.2f});
    bone->SetEnabled(true);
    RunFrames(5);
  }

  void Go(float metresASecond, int frames) {
    for (; frames > 0; --frames) {
      Transform& place = body.GetTransform();
      place.SetPosition(place.GetPosition() + Vector3(metresASecond / 60, 0, 0));
      RunFrames(1);
    }
  }
  // Returns how far the tip of the tail is to the right of the body.
  float GetSide() const {
    return second.GetTransform().ToWorld({0, 0, -0.2f}).x - body.GetTransform().GetPosition().x;
  }

  SceneObject& body = SceneObject::Create("body");
  SceneObject& first = SceneObject::Create("tail1", &body);
  SceneObject& second = SceneObject::Create("tail2", &first);
  Ref<DynamicBone> bone = &first.AddComponent<DynamicBone>();
};

TEST_F(DynamicBoneTest, LagsBehindChangesOfSpeedAndReturns) {
  Go(3, 6);
  EXPECT_LT(GetSide(), -0.05f);
  Go(3, 300);
  EXPECT_NEAR(GetSide(), 0, 0.005f);
  Go(0, 6);
  EXPECT_GT(GetSide(), 0.05f);
  // Setting a position is not a movement.
  Go(0, 300);
  body.GetTransform().SetPosition({100, 0, 0});
  RunFrames(5);
  EXPECT_NEAR(GetSide(), 0, 0.005f);
}

TEST_F(DynamicBoneTest, RestoresPoseOfClip) {
  const Quaternion pose = FromEuler({0, 20, 0});
  first.GetTransform().SetLocalRotation(pose);
  Go(3, 6);
  EXPECT_GT(Angle(first.GetTransform().GetLocalRotation(), pose), 3);
  bone->SetEnabled(false);
  EXPECT_EQ(first.GetTransform().GetLocalRotation(), pose);
  // A stiff joint keeps the pose, too.
  bone->inside.stiffness = 1;
  bone->SetIsOutsideRace(false);
  bone->SetEnabled(true);
  RunFrames(5);
  Go(3, 6);
  EXPECT_NEAR(Angle(first.GetTransform().GetLocalRotation(), pose), 0, 0.1f);
}

}  // namespace
}  // namespace racer::engine
