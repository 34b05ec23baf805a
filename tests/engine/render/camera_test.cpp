/*
 * Checks how a camera maps world points to pixels and back, and how several cameras share one
 * screen. The fixture draws into an offscreen host of 90 by 160, which puts the screen center at
 * (45, 80). The drawing test changes camera fields between frames and reads pixels only after a
 * run, because a change shows once a frame is drawn.
 */
#include "engine/render/camera.h"

#include "engine/render/picture.h"
#include "support/engine_test.h"

namespace racer::engine {
namespace {

class CameraTest : public test::EngineTest {
 protected:
  CameraTest() : EngineTest(MakeOffscreenHost({90, 160})) {}

  Camera& MakeCamera(Color background, float depth = 0) {
    Camera& camera = SceneObject::Create("camera").AddComponent<Camera>();
    camera.background = background;
    camera.depth = depth;
    return camera;
  }
};

TEST_F(CameraTest, ConvertsPointsToScreenAndBack) {
  for (const bool isOrthographic : {false, true}) {
    Camera& camera = MakeCamera({});
    camera.isOrthographic = isOrthographic;
    camera.GetTransform().SetPosition({3, 2, -4});
    camera.GetTransform().SetEuler({20, -30, 0});
    const Vector3 ahead = camera.GetTransform().ToWorld({0, 0, 7});
    const Vector3 upperRight = camera.GetTransform().ToWorld({1, 2, 7});

    // A point straight ahead lands on the center, and z keeps its distance of 7 from the camera.
    EXPECT_LT(glm::distance(camera.WorldToScreen(ahead), {45, 80, 7}), 0.001f);
    const Vector3 screen = camera.WorldToScreen(upperRight);
    EXPECT_GT(screen.x, 46);
    EXPECT_GT(screen.y, 81);
    EXPECT_LT(glm::distance(camera.ScreenToWorld(screen), upperRight), 0.001f);
    const Ray ray = camera.ScreenToRay(Vector2(screen));
    // The cross product vanishes when the point lies on the ray's line, whatever its distance
    // along it.
    EXPECT_LT(glm::length(glm::cross(upperRight - ray.origin, ray.direction)), 0.001f);

    // A shift of 0.25 moves the image by 0.25 * 80 = 20 pixels, 80 being half the height.
    camera.lensShift = isOrthographic ? 0 : 0.25f;
    const Vector3 shifted = screen + Vector3(0, camera.lensShift * 80, 0);
    EXPECT_LT(glm::distance(camera.WorldToScreen(upperRight), shifted), 0.001f);
    EXPECT_LT(glm::distance(camera.ScreenToWorld(shifted), upperRight), 0.001f);
  }
}

TEST_F(CameraTest, HigherDepthIsDrawnOnTop) {
  Camera& red = MakeCamera({1, 0, 0, 1}, 1);
  Camera& blue = MakeCamera({0, 0, 1, 1}, 0);
  Run(0);
  EXPECT_EQ(ReadScreen().At(5, 5), (std::array{255, 0, 0, 255}));
  blue.depth = 2;
  Run(0);
  EXPECT_EQ(ReadScreen().At(5, 5), (std::array{0, 0, 255, 255}));
  red.target = &RenderTexture::Create(4, 4);
  Run(0);
  EXPECT_EQ(ReadTexture(*red.target).At(3, 3), (std::array{255, 0, 0, 255}));
  EXPECT_EQ(red.GetAspect(), 1);
  Destroy(red.target);
}

}  // namespace
}  // namespace racer::engine
