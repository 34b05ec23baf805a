/*
 * Checks where the real camera ends up when a CameraBlender drives it from virtual cameras. The
 * tests place virtual cameras and targets, let frames run or call UpdateNow, and then read the
 * position, angles and field of view of `camera`. The blender picks the live virtual camera,
 * blends when that changes, and passes on following, looking, group framing and impulses. Expected
 * values follow from simple geometry and from how much of a distance damping leaves.
 */
#include "engine/render/camera.h"

#include "engine/camera/camera_blender.h"
#include "engine/camera/target_group.h"
#include "support/engine_test.h"

namespace racer::engine {
namespace {

class VirtualCameraTest : public test::EngineTest {
 protected:
  VirtualCameraTest() {
    // A linear blend of one second makes half the time half the way.
    blender->blendSeconds = 1;
    blender->blendEase = Ease::Linear;
  }
  static VirtualCamera& Make(const char* name, Vector3 position) {
    VirtualCamera& made = SceneObject::Create(name).AddComponent<VirtualCamera>();
    made.GetTransform().SetPosition(position);
    return made;
  }
  Vector3 Eye() const { return camera.GetTransform().GetPosition(); }

  Camera& camera = SceneObject::Create("camera").AddComponent<Camera>();
  // Must stay below `camera`, because members are initialized in order of declaration and this one
  // is added to the camera's object.
  CameraBlender* blender = &camera.GetObject().AddComponent<CameraBlender>();
  std::vector<std::string> journal;

 public:
  // Public because the tests are derived classes, and C++ does not let them take the address of a
  // protected member through the base class's name.
  void NoteA() { journal.push_back("a"); }
  void NoteB() { journal.push_back("b"); }
};

TEST_F(VirtualCameraTest, ShowsLiveCameraAndBlendsChanges) {
  VirtualCamera& a = Make("a", {0, 0, 0});
  a.BecameLive += Bind<&VirtualCameraTest::NoteA>(this);
  RunFrames(1);
  EXPECT_EQ(camera.fieldOfView, 40);
  EXPECT_FALSE(blender->IsBlending());

  VirtualCamera& b = Make("b", {10, 0, 0});
  b.fieldOfView = 60;
  b.BecameLive += Bind<&VirtualCameraTest::NoteB>(this);
  // No time passes in two updates, so the blend has begun but the eye is still at a's place. The
  // second call must not report b again.
  blender->UpdateNow();
  blender->UpdateNow();
  EXPECT_EQ(blender->GetLive(), &b);
  EXPECT_TRUE(blender->IsBlending());
  EXPECT_EQ(Eye(), Vector3(0));
  a.SetEnabled(false);
  a.GetTransform().SetPosition({0, 4, 0});  // keeps moving while it blends out
  Run(0.5);
  // Halfway between a's new place (0, 4, 0) and b's (10, 0, 0). The field of view is likewise
  // halfway between 40 and 60.
  EXPECT_NEAR(glm::length(Eye() - Vector3(5, 2, 0)), 0, 0.01);
  EXPECT_NEAR(camera.fieldOfView, 50, 0.1);
  Run(0.5);
  EXPECT_FALSE(blender->IsBlending());
  EXPECT_EQ(Eye(), Vector3(10, 0, 0));

  a.SetEnabled(true);
  // Being enabled last is not enough for a to take over, because b now has a higher priority. The
  // camera with priority 9 is on a layer that the real camera leaves out.
  b.priority = 1;
  VirtualCamera& unseen = Make("unseen", {0, 0, 0});
  unseen.priority = 9;
  unseen.GetObject().SetLayer(7);
  camera.layers = ~(1u << 7);
  RunFrames(1);
  EXPECT_EQ(blender->GetLive(), &b);
  EXPECT_EQ(journal, (std::vector<std::string>{"a", "b"}));
}

TEST_F(VirtualCameraTest, FollowsWithDampingOnEachAxis) {
  Transform& target = SceneObject::Create("target").GetTransform();
  VirtualCamera& follower = Make("follower", {0, 0, 0});
  follower.follow = &target;
  follower.followOffset = {0, 2, -5};
  follower.positionDamping = {1, 0, 0};
  target.SetPosition({3, 0, 0});
  RunFrames(1);
  EXPECT_NEAR(glm::length(Eye() - Vector3(3, 2, -5)), 0, 1e-4)
      << "must start at its final position";
  target.SetPosition({13, 1, 1});
  Run(0.5);
  // The goal is 13, and a tenth of the 10 units is missing. The axes without damping arrive at
  // once.
  EXPECT_NEAR(Eye().x, 12, 0.05);  // a tenth is left after half the damping time
  EXPECT_NEAR(Eye().y, 3, 1e-4);
  EXPECT_NEAR(Eye().z, -4, 1e-4);
  Run(1);
  target.SetLocalEuler({0, 90, 0});
  RunFrames(1);
  // A quarter turn swings the offset (0, 2, -5) to (-5, 2, 0), seen from the target at (13, 1, 1).
  // Position damping does not delay the turn.
  EXPECT_NEAR(glm::length(Eye() - Vector3(8, 3, 1)), 0, 0.05);
  follower.angleDamping = {0, 1, 0};
  target.SetLocalEuler({0, 0, 0});
  Run(0.5);
  const Vector3 offset = Eye() - target.GetPosition();
  // The angle is 0 with the camera straight behind the unturned target and was 90 before; a tenth
  // of it is left after 0.5 s.
  EXPECT_NEAR(std::atan2(-offset.x, -offset.z) * 180 / Pi, 9, 0.5);
  follower.turnsWithTarget = false;
  RunFrames(1);
  Run(2);
  EXPECT_NEAR(glm::length(Eye() - Vector3(13, 3, -4)), 0, 0.05);
}

TEST_F(VirtualCameraTest, LooksAtItsTarget) {
  Transform& target = SceneObject::Create("target").GetTransform();
  VirtualCamera& watcher = Make("watcher", {0, 0, -10});
  watcher.lookAt = &target;
  watcher.zoomScale = 0.5f;
  target.SetPosition({10, 0, 0});
  const auto yaw = [this] { return camera.GetTransform().GetEuler().y; };
  RunFrames(1);
  EXPECT_NEAR(yaw(), 45, 0.01);
  EXPECT_EQ(camera.fieldOfView, 20);
  target.SetPosition({0, 0, 0});
  Run(0.25);
  // A tenth of the former 45 degrees is left after 0.25 s.
  EXPECT_NEAR(yaw(), 4.5f, 0.2);
  Run(1);
  watcher.tilt = 10;
  watcher.lookAtOffset = {0, 10, 0};
  Run(1);
  // Looking at a point 10 up and 10 ahead is a pitch of -45, given as 315; a positive tilt lowers
  // the view to 325.
  EXPECT_NEAR(camera.GetTransform().GetEuler().x, 360 - 45 + 10, 0.1);
}

TEST_F(VirtualCameraTest, KeepsGroupInView) {
  TargetGroup& group = SceneObject::Create("group").AddComponent<TargetGroup>();
  for (const float x : {-6.0f, 2.0f}) {
    for (const float z : {-3.0f, 3.0f}) {
      Transform& corner = SceneObject::Create("corner").GetTransform();
      corner.SetPosition({x, x / 2, z});
      group.targets.push_back({&corner});
    }
  }
  VirtualCamera& watcher = Make("watcher", {-2, 30, -30});
  watcher.lookAt = &group.GetTransform();
  for (const bool isOrthographic : {false, true}) {
    camera.isOrthographic = isOrthographic;
    blender->UpdateNow();
    blender->UpdateNow();
    float widest = 0;
    for (const GroupTarget& member : group.targets) {
      // Maps the viewport from 0..1 to -1..1, so that a distance of 0.8 from the middle means 0.1
      // or 0.9 in the viewport.
      const Vector3 at = camera.WorldToViewport(member.target->GetPosition()) * 2.0f - 1.0f;
      widest = std::max({widest, std::abs(at.x), std::abs(at.y)});
    }
    EXPECT_NEAR(widest, 0.8f, 0.01) << isOrthographic;
  }
}

TEST_F(VirtualCameraTest, ImpulsesFadeOut) {
  Make("still", {1, 2, 3});
  RunFrames(1);
  SceneObject::Create("blow").AddComponent<CameraImpulse>().Fire();
  float farthest = 0;
  for (int i = 0; i < 20; ++i) {
    RunFrames(1);
    farthest = std::max(farthest, glm::length(Eye() - Vector3(1, 2, 3)));
  }
  EXPECT_GT(farthest, 0.1f);
  EXPECT_LT(farthest, 0.2f);
  Run(0.2);
  // Equality is exact: an impulse is an offset that ends, and must not add up in the camera's
  // position.
  EXPECT_EQ(Eye(), Vector3(1, 2, 3));
}

}  // namespace
}  // namespace racer::engine
