/*
 * Draws small scenes of boxes offscreen and reads pixels back to check light, shadows, fog,
 * materials, layers, camera targets, coarse meshes and skinning. The fixture supplies a camera
 * that looks down at the origin, a sun and an atmosphere, and its helpers place boxes and find the
 * pixel at which a world point is seen. A test changes the scene, runs a frame and only then
 * reads, since the pixels are those of the last frame drawn. Expected colors are channel values
 * times 255, so the background (0.2, 0.4, 0.8) reads as (51, 102, 204).
 */
#include "engine/data/assets.h"
#include "engine/render/camera.h"
#include "engine/render/light.h"
#include "engine/render/mesh_renderer.h"
#include "engine/render/picture.h"
#include "engine/render/shader.h"
#include "engine/scene/copy.h"
#include "support/engine_test.h"

namespace racer::engine {
namespace {

// A box around the origin, with one part.
MeshData MakeBox(Vector3 size) {
  MeshData data;
  data.parts.emplace_back();
  // Each of the six faces gets four corners of its own, because corners shared between faces could
  // not carry a separate normal for each face.
  for (int axis = 0; axis < 3; ++axis) {
    for (const float side : {-1.0f, 1.0f}) {
      Vector3 normal(0), u(0), v(0);
      normal[axis] = side;
      u[(axis + 1) % 3] = 1;
      // Flipping v together with the side keeps u x v equal to the outward normal. Without it, the
      // triangles of the three negative faces would wind the other way.
      v[(axis + 2) % 3] = side;
      const auto first = static_cast<std::uint32_t>(data.vertices.size());
      for (const Vector3& corner : {-u - v, u - v, u + v, v - u}) {
        // The normal and the corner together reach 1 from the center on each axis, so half the
        // size scales them to a box of exactly that size.
        data.vertices.push_back({.position = (normal + corner) * size / 2.0f, .normal = normal});
      }
      for (std::uint32_t corner : {0u, 1u, 2u, 0u, 2u, 3u}) {
        data.parts[0].push_back(first + corner);
      }
    }
  }
  return data;
}

class RendererTest : public test::EngineTest {
 protected:
  // The target is 200 by 200 and the camera looks at the origin, so the origin is seen at about
  // pixel (100, 100).
  RendererTest() : EngineTest(MakeOffscreenHost({200, 200})) {
    camera = &SceneObject::Create("camera").AddComponent<Camera>();
    camera->GetTransform().SetPosition({0, 6, -6});
    camera->GetTransform().LookAt({0, 0, 0});
    camera->fieldOfView = 40;
    camera->background = {0.2f, 0.4f, 0.8f, 1};
    SceneObject& sun = SceneObject::Create("sun");
    sun.GetTransform().SetEuler({50, 60, 0});
    sun.AddComponent<Light>();
    sun.AddComponent<Atmosphere>();
  }

  // The mesh and material are created anew for each box, so boxes share nothing unless a test
  // assigns it.
  MeshRenderer& Place(Vector3 size, Vector3 position, const Surface& surface) {
    MeshRenderer& renderer = SceneObject::Create("box").AddComponent<MeshRenderer>();
    renderer.mesh = &Mesh::Create(MakeBox(size));
    renderer.materials = {&Material::Create(surface)};
    renderer.GetTransform().SetPosition(position);
    return renderer;
  }

  // Returns the color at the place on the screen where a point of the world is seen.
  std::array<int, 4> Look(Vector3 world) {
    const Vector3 at = camera->WorldToScreen(world);
    return ReadScreen().At(static_cast<int>(at.x), static_cast<int>(at.y));
  }

  Ref<Camera> camera;
};

TEST_F(RendererTest, LightShadesSurfacesAndCastsShadows) {
  // The slab is 0.1 thick and centered at -0.05, which puts its top at y = 0, where the box stands
  // on it.
  Place({8, 0.1f, 8}, {0, -0.05f, 0}, {.color = {0.8f, 0.8f, 0.8f}});
  MeshRenderer& box = Place({1, 1, 1}, {0, 0.5f, 0}, {.color = {0.9f, 0.3f, 0.2f}});
  // The same expectations must hold at both quality levels. The box's shadow is switched on again
  // at the start of each pass because the pass before ended with it off.
  for (const int quality : {2, 0}) {
    running->SetQualityLevel(quality);
    box.castsShadow = true;
    Run(0);
    // This point is on the floor, 0.4 beyond the box's side at x = 0.5, where the shadow falls.
    const Vector3 shadow(0.9f, 0, 0.2f);
    const auto lit = Look({-2, 0, 0}), dark = Look(shadow), top = Look({0, 1, 0}),
               front = Look({0, 0.5f, -0.5f});
    EXPECT_LT(dark[0], lit[0] - 20);
    EXPECT_LT(front[0], top[0] - 20);
    EXPECT_GT(top[0], 2 * top[2]);
    box.castsShadow = false;
    Run(0);
    // Without the shadow, the same spot must match the open floor, which shows that the box alone
    // darkened it.
    EXPECT_NEAR(Look(shadow)[0], lit[0], 2);
  }
}

TEST_F(RendererTest, SpotlightsLightTheirConeAndFogHidesDistance) {
  Place({20, 0.1f, 20}, {0, -0.05f, 0}, {.color = {0.5f, 0.5f, 0.5f}});
  Light& lamp = SceneObject::Create("lamp").AddComponent<Light>();
  lamp.kind = LightKind::Spot;
  lamp.color = {1, 0, 0};
  lamp.intensity = 3;
  lamp.GetTransform().SetPosition({0, 3, 0});
  lamp.GetTransform().LookAt({0, 0, 0});
  Run(0);
  // The lamp hangs 3 above the floor, so a point 2 to the side is about 34 degrees off its axis
  // and outside the cone.
  const auto inside = Look({0, 0, 0}), outside = Look({2, 0, 0});
  EXPECT_GT(inside[0], outside[0] + 30);
  // The lamp is pure red, so blue comes from the other light and must not change across the edge
  // of the cone.
  EXPECT_NEAR(inside[2], outside[2], 2);

  Atmosphere& air = *Atmosphere::GetAll()[0];
  air.fogColor = {0, 1, 0};
  // The origin is about 8.5 from the camera, nearer than the start of the fog, and keeps its
  // color. The point (0, 0, 6) is about 13.4 away, past the far end, and turns into pure fog
  // color.
  air.fogNear = 9;
  air.fogFar = 10;
  Run(0);
  EXPECT_EQ(Look({0, 0, 0}), inside);
  EXPECT_EQ(Look({0, 0, 6}), (std::array{0, 255, 0, 255}));
}

TEST_F(RendererTest, SurfaceSettingsChangeColors) {
  const Color red{0.8f, 0.2f, 0.2f};
  MeshRenderer& box = Place({2, 2, 2}, {0, 0, 0}, {.color = red, .isLit = false});
  MeshRenderer& other = Place({2, 2, 2}, {2.5f, 0, 0}, {});
  // Both boxes now share one material, so a change that leaks out of the first box's own material
  // would show on the second.
  other.materials = box.materials;
  // Half transparent mixes equal parts of surface and background: red gives 0.8 * 0.5 + 0.2 * 0.5
  // = 0.5, or 128. Additive sums them, so green gives 0.2 + 0.4 = 0.6, or 153. A whiteness of 0.5
  // goes halfway to white, from 0.8 to 0.9, or 230. Values above 1 are cut off at 255.
  const struct {
    const char* name;
    Surface surface;
    std::array<int, 3> expected;
  } cases[] = {
      {"plain", {.color = red, .isLit = false}, {204, 51, 51}},
      {"color above 1", {.color = {1.2f, 0.3f, 0.3f}, .isLit = false}, {255, 77, 77}},
      {"gray", {.color = red, .greyscale = 1, .isLit = false}, {97, 97, 97}},
      {"white flash", {.color = red, .whiteness = 0.5f, .isLit = false}, {230, 153, 153}},
      {"half transparent", {.color = red.WithAlpha(0.5f), .isLit = false}, {128, 77, 128}},
      {"additive", {.color = red, .blend = Blend::Additive, .isLit = false}, {255, 153, 255}},
  };
  // The reference stays valid for all cases: each pass overwrites the settings in place instead of
  // creating a new material.
  Surface& own = box.GetOwnMaterial();
  for (const auto& [name, surface, expected] : cases) {
    own = surface;
    Run(0);
    const auto seen = Look({0, 1, 0});
    for (int channel = 0; channel < 3; ++channel) {
      EXPECT_NEAR(seen[channel], expected[channel], 2) << name;
    }
    EXPECT_NEAR(Look({2.5f, 1, 0})[0], 204, 2) << "the shared material changed: " << name;
  }
}

TEST_F(RendererTest, CopiesHaveTheirOwnMaterials) {
  MeshRenderer& box = Place({1, 1, 1}, {0, 0, 0}, {});
  Material& own = box.GetOwnMaterial();
  MeshRenderer& copy = Instantiate(box);
  EXPECT_FALSE(copy.materials[0] == &own);
  // The copy's material must outlive the original box, so it is checked after the original is
  // destroyed and a frame has run.
  Destroy(&box.GetObject());
  Run(0);
  EXPECT_TRUE(copy.materials[0]);
}

TEST_F(RendererTest, FindsMaterialsByName) {
  const auto* grey = FindAsset<Material>("GrayScale");
  ASSERT_TRUE(grey);
  EXPECT_EQ(grey->greyscale, 1);
  // A second search must return the same object, not another one with equal settings.
  EXPECT_EQ(FindAsset<Material>("GrayScale"), grey);
  EXPECT_FALSE(FindAsset<Material>("../materials"));
}

TEST_F(RendererTest, CamerasShowTheirLayersAndDrawIntoTextures) {
  Place({2, 2, 2}, {0, 0, 0}, {.color = {0, 1, 0}, .isLit = false}).GetObject().SetLayer(3);
  // The copy is made before the layer is removed, so it still sees layer 3 while the first camera
  // no longer does.
  Camera& other = Instantiate(*camera);
  camera->layers = ~(1u << 3);
  other.target = &RenderTexture::Create(50, 50);
  other.background = {0, 0, 0, 0};
  Run(0);
  EXPECT_EQ(Look({0, 1, 0}), (std::array{51, 102, 204, 255}));
  const Picture picture = ReadTexture(*other.target);
  EXPECT_EQ(picture.At(25, 25), (std::array{0, 255, 0, 255}));
  // The corner is not covered by the box and keeps the background with its alpha of 0.
  EXPECT_EQ(picture.At(1, 1), (std::array{0, 0, 0, 0}));

  // Draws over the first camera's image instead of replacing it.
  Destroy(other.target);
  // With its texture gone, this camera draws to the screen again. The higher depth puts it after
  // the first camera, and keeping the color leaves that camera's background where the box does not
  // cover it.
  other.depth = 1;
  other.clearsColor = false;
  Run(0);
  EXPECT_EQ(ReadScreen().At(100, 100), (std::array{0, 255, 0, 255}));
  EXPECT_EQ(ReadScreen().At(1, 1), (std::array{51, 102, 204, 255}));
}

TEST_F(RendererTest, UnchangedTexturesAreDrawnOnce) {
  MeshRenderer& box = Place({2, 2, 2}, {0, 0, 0}, {.color = {0, 1, 0}, .isLit = false});
  box.GetObject().SetLayer(3);
  camera->target = &RenderTexture::Create(50, 50);
  // The steps build on each other: each starts from the scene that the one before left behind. For
  // instance, the new texture must show red because the color was changed a step earlier.
  const struct {
    const char* what;
    std::function<void()> change;
    std::array<int, 4> middle;
  } steps[] = {
      {"first frame", [] {}, {0, 255, 0, 255}},
      {"new color",
       [&] {
         box.materials[0]->color = {1, 0, 0};
       },
       {255, 0, 0, 255}},
      {"new texture", [&] { camera->target = &RenderTexture::Create(50, 50); }, {255, 0, 0, 255}},
      {"new background",
       [&] {
         camera->background = {0, 0, 1};
       },
       {255, 0, 0, 255}},
      {"new position",
       [&] {
         box.GetTransform().SetPosition({90, 0, 0});
       },
       {0, 0, 255, 255}},
      {"mesh replaced while hidden",
       [&] {
         box.GetTransform().SetPosition({0, 0, 0});
         // This frame leaves red in the texture. The black expected later can therefore come only
         // from drawing again with the new mesh.
         Run(0);
         camera->GetObject().SetActive(false);
         Destroy(box.mesh);
         Run(0);
         MeshData data = MakeBox({2, 2, 2});
         for (Vertex& corner : data.vertices) corner.color = {0, 0, 0};
         box.mesh = &Mesh::Create(std::move(data));
         camera->GetObject().SetActive(true);
       },
       {0, 0, 0, 255}},
  };
  for (const auto& [what, change, middle] : steps) {
    change();
    Run(0);
    EXPECT_EQ(ReadTexture(*camera->target).At(25, 25), middle) << what;
    // Throws away the calls counted so far, so that the next count covers only the frame in which
    // nothing changed.
    TakeDrawCalls();
    Run(0);
    EXPECT_EQ(TakeDrawCalls(), 0) << what;
    EXPECT_EQ(ReadTexture(*camera->target).At(25, 25), middle) << what;
  }
}

// Here, the coarse form has another color. A meter is about 32 pixels.
TEST_F(RendererTest, DrawsMeshesCoarselyWhereNoCornersShow) {
  MeshRenderer& box = Place({1, 1, 1}, {0, 0, 0}, {.isLit = false});
  MeshData data = MakeBox({1, 1, 1});
  for (Vertex& corner : data.vertices) corner.color = {0, 0, 0};
  box.mesh->coarse = &Mesh::Create(std::move(data));
  // The error is in mesh units and grows with the scale. An error of 0.02 covers 0.02 * 32 = 0.64
  // pixels and allows the coarse mesh at either turn, while 0.02 * 3 * 32 = 1.9 and 0.05 * 32 =
  // 1.6 pixels are too many.
  constexpr struct {
    float error, scale, turn;
    bool isCoarse;
  } cases[] = {
      {0.02f, 1, 0, true}, {0.02f, 1, 45, true}, {0.02f, 3, 0, false}, {0.05f, 1, 0, false}};
  for (const auto& [error, scale, turn, isCoarse] : cases) {
    box.mesh->coarseError = error;
    box.GetTransform().SetLocalScale(scale);
    box.GetTransform().SetEuler({0, turn, 0});
    Run(0);
    EXPECT_EQ(Look({0, 0, 0})[0], isCoarse ? 0 : 255) << error << " " << scale << " " << turn;
  }
}

TEST_F(RendererTest, SkinnedMeshesFollowBonesByName) {
  MeshData data = MakeBox({1, 1, 1});
  data.joints = {"hip", "head"};
  // The index refers to the list of joint names, so every corner follows "head".
  for (Vertex& vertex : data.vertices) vertex.joint = 1;
  SceneObject& model = SceneObject::Create("model");
  // The hip is far out of view, so a mesh bound to the wrong bone would not be seen where the test
  // looks.
  SceneObject::Create("hip", &model).GetTransform().SetPosition({0, -50, 0});
  SceneObject& head = SceneObject::Create("head", model.Find("hip"));
  head.GetTransform().SetPosition({1, 0, 0});
  SkinnedMeshRenderer& skin = model.AddComponent<SkinnedMeshRenderer>();
  skin.mesh = &Mesh::Create(data);
  skin.materials = {&Material::Create({.color = {1, 1, 0}, .isLit = false})};
  EXPECT_TRUE(skin.BindBones(model));
  Run(0);
  EXPECT_EQ(Look({1, 0.5f, 0}), (std::array{255, 255, 0, 255}));
  EXPECT_EQ(Look({-1, 0.5f, 0}), (std::array{51, 102, 204, 255}));

  // The baked mesh keeps the pose with the head at x = 1. Moving the head afterwards must show
  // both, the baked box at 1 and the live one at -1.
  const MeshData baked = skin.BakePose();
  head.GetTransform().SetPosition({-1, 0, 0});
  DrawMesh(Mesh::Create(baked), Matrix4(1), *skin.materials[0]);
  Run(0);
  EXPECT_EQ(Look({-1, 0.5f, 0}), (std::array{255, 255, 0, 255}));
  EXPECT_EQ(Look({1, 0.5f, 0}), (std::array{255, 255, 0, 255}));
  // A mesh drawn directly lasts for one frame, so the baked box is gone unless it is drawn again.
  Run(0);
  EXPECT_EQ(Look({1, 0.5f, 0}), (std::array{51, 102, 204, 255}));
}

}  // namespace
}  // namespace racer::engine
