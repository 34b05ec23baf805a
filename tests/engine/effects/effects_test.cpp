/*
 * Checks effects by letting short spans of time pass and then counting particles, measuring the
 * vertices of a mesh or reading single pixels. Particle systems made by the fixture emit nothing
 * until a test sets a rate, bursts or a rate over distance. Sprites and trails are drawn into a
 * picture of 100 x 100 pixels, where the colour of one pixel tells which object is in front.
 */
#include "engine/effects/particle_system.h"
#include "engine/effects/sprite_renderer.h"
#include "engine/effects/trail.h"
#include "engine/render/mesh_renderer.h"
#include "engine/render/picture.h"
#include "engine/ui/canvas.h"
#include "support/engine_test.h"

namespace racer::engine {
namespace {

class ParticleTest : public test::EngineTest {
 protected:
  ParticleSystem& Make(SceneObject* parent = nullptr) {
    auto& system = SceneObject::Create("particles", parent).AddComponent<ParticleSystem>();
    system.rate = 0;
    system.lifetime = Vector2(0.5f);
    system.speed = Vector2(2);
    system.spread = 0;
    RunFrames(2);  // lets the component start
    // The frames above have already moved the system's time on, so the test begins anew from 0.
    system.Restart();
    return system;
  }
};

TEST_F(ParticleTest, CountFollowsRateBurstsAndLimit) {
  ParticleSystem& steady = Make();
  steady.rate = 40;
  Run(2);
  // 40 particles per second that live for 0.5 seconds make 40 * 0.5 = 20 at a time.
  EXPECT_NEAR(steady.GetCount(), 20, 2);
  steady.limit = 5;
  Run(1);
  EXPECT_EQ(steady.GetCount(), 5);

  ParticleSystem& bursts = Make();
  // The loop lasts 1 second, with 10 particles at 0 and 3 more at 0.25. The checks follow at about
  // 0.1, 0.3, 0.9 and 1.1 seconds. At 0.9 even the later burst is gone, since it ended at 0.75.
  bursts.bursts = {{0, 10}, {0.25f, 3}};
  bursts.duration = 1;
  Run(0.1);
  EXPECT_EQ(bursts.GetCount(), 10);
  Run(0.2);
  EXPECT_EQ(bursts.GetCount(), 13);
  Run(0.6);
  EXPECT_EQ(bursts.GetCount(), 0);
  Run(0.2);  // the next loop
  EXPECT_EQ(bursts.GetCount(), 10);

  ParticleSystem& moved = Make();
  // Ten positions that are 0.5 apart make a path of 4.5, and 4.5 * 4 = 18.
  moved.rateOverDistance = 4;
  for (int i = 0; i < 10; ++i) {
    moved.GetTransform().SetPosition({i * 0.5f, 0, 0});
    Run(0);
  }
  EXPECT_NEAR(moved.GetCount(), 18, 1);
}

TEST_F(ParticleTest, StoppedSystemsFinishTheirParticles) {
  ParticleSystem& parent = Make();
  ParticleSystem& child = Make(&parent.GetObject());
  child.rate = 60;
  Run(0.2);
  // Stopping the parent ends the child's emission too, but HasStopped stays false until the living
  // particles are gone, at most 0.5 seconds later.
  parent.Stop();
  EXPECT_FALSE(child.IsPlaying());
  EXPECT_FALSE(parent.HasStopped());
  Run(0.6);
  EXPECT_TRUE(parent.HasStopped());
  parent.Play();
  Run(0.2);
  EXPECT_GT(child.GetCount(), 0);
  // Unlike Stop, this removes the child's particles at once, and the child plays again when it
  // becomes active.
  parent.GetObject().SetActive(false);
  parent.GetObject().SetActive(true);
  EXPECT_EQ(child.GetCount(), 0);
  EXPECT_TRUE(child.IsPlaying());

  child.loops = false;
  child.duration = 0.1f;
  child.delay = 0.3f;
  child.Restart();
  // At 0.25 the delay of 0.3 is not over. Then the child emits for 0.1 seconds, which makes 60 *
  // 0.1 = 6 particles, all still alive at 0.45.
  Run(0.25);
  EXPECT_EQ(child.GetCount(), 0);
  Run(0.2);
  EXPECT_FALSE(child.IsPlaying());
  EXPECT_NEAR(child.GetCount(), 6, 1);
}

TEST_F(ParticleTest, ParticlesUseUnitsOfTheirCanvas) {
  SceneObject& canvas = SceneObject::CreateRect("canvas");
  canvas.AddComponent<Canvas>();
  canvas.GetTransform().SetLocalScale(0.01f);
  auto& system = SceneObject::CreateRect("particles", &canvas).AddComponent<ParticleSystem>();
  system.GetTransform().SetLocalEuler({0, 0, 90});
  system.rate = 0;
  system.bursts = {{0, 1}};
  system.lifetime = Vector2(10);
  system.speed = Vector2(100);
  system.size = Vector2(20);
  system.spread = 0;
  for (const bool isLocal : {false, true}) {
    system.isLocal = isLocal;
    RunFrames(2);
    system.Restart();
    Run(1);
    GraphicMesh mesh;
    system.DrawFlat(mesh);
    ASSERT_EQ(mesh.GetVertices().size(), 4u);
    // Vertices 0 and 2 are opposite corners, so their mean is the centre of the particle. At speed
    // 100 it is about 100 canvas units away after 1 second. World units would be wrong by a factor
    // of 100, because the canvas is scaled by 0.01.
    const Vector3 low = mesh.GetVertices()[0].position, high = mesh.GetVertices()[2].position;
    EXPECT_NEAR((low.y + high.y) / 2, 98, 3);
    EXPECT_NEAR((low.x + high.x) / 2, 0, 1);
    EXPECT_NEAR(high.x - low.x, 23, 1);  // with room for the smooth edge
  }
}

class WorldGraphicTest : public test::EngineTest {
 protected:
  WorldGraphicTest() : EngineTest(MakeOffscreenHost({100, 100})) {
    camera = &SceneObject::Create("camera").AddComponent<Camera>();
    camera->isOrthographic = true;
    camera->GetTransform().SetPosition({0, 0, -10});
    // A single white pixel, so that a sprite shows exactly the colour of its renderer.
    white = &Texture::Create(1, 1, PixelFormat::Rgba8, std::vector<std::byte>(4, std::byte{255}));
    sprite = new Sprite(white, {0, 0, 1, 1});
  }
  ~WorldGraphicTest() override {
    Destroy(sprite);
    Destroy(white);
  }

  SpriteRenderer& Show(const Color& color, float z) {
    auto& renderer = SceneObject::Create("sprite").AddComponent<SpriteRenderer>();
    renderer.sprite = sprite;
    renderer.color = color;
    renderer.size = {4, 4};
    renderer.GetTransform().SetPosition({0, 0, z});
    return renderer;
  }
  std::array<int, 4> Look(int x = 50, int y = 50) {
    // Draws a frame first, so that the pixel shows all changes made since the last look.
    Run(0);
    return ReadScreen().At(x, y);
  }

  Ref<Camera> camera;
  Ref<Texture> white;
  Ref<Sprite> sprite;
};

TEST_F(WorldGraphicTest, SpritesFollowDepthOrTheirOrder) {
  const Color red{1, 0, 0}, green{0, 1, 0};
  SpriteRenderer& near = Show(red, 1);
  SpriteRenderer& far = Show(green, 5);
  // With equal orders the sprite nearer to the camera at z = -10 wins, which is the red one at z =
  // 1.
  EXPECT_EQ(Look()[0], 255);
  far.order = 1;
  EXPECT_EQ(Look()[1], 255);
  far.order = 0;

  // The blue wall at z = 0 stands in front of both sprites, so red can only return by ignoring
  // depth.
  MeshData wall;
  wall.vertices = {{.position = {-5, -5, 0}}, {.position = {-5, 5, 0}}, {.position = {5, 0, 0}}};
  wall.parts = {{0, 1, 2}};
  auto& renderer = SceneObject::Create("wall").AddComponent<MeshRenderer>();
  renderer.mesh = &Mesh::Create(wall);
  renderer.materials = {&Material::Create({.color = {0, 0, 1}, .isLit = false})};
  EXPECT_EQ(Look()[2], 255);
  near.isOnTop = true;
  EXPECT_EQ(Look()[0], 255);
  near.GetOwnMaterial().greyscale = 1;
  EXPECT_EQ(Look()[0], Look()[1]);
}

TEST_F(WorldGraphicTest, TrailsDisappearAfterTheirTime) {
  Trail& trail = SceneObject::Create("trail").AddComponent<Trail>();
  trail.time = 0.5f;
  trail.width = trail.endWidth = 1;
  trail.endColor = trail.color;
  RunFrames(2);
  for (int i = 0; i <= 12; ++i) {
    trail.GetTransform().SetPosition({i / 3.0f, 0, 0});
    Run(0);
  }
  EXPECT_EQ(Look(60, 50)[0], 255);  // 1 to the right of the middle
  // 10 pixels are 1 unit here, so this pixel is 2 units away from the path, while the trail
  // reaches only 0.5 to each side.
  EXPECT_EQ(Look(60, 70)[0], 0);
  Run(0.6);
  EXPECT_EQ(Look(60, 50)[0], 0);
}

}  // namespace
}  // namespace racer::engine
