/*
 * Checks shapes, models and athletes: their geometry, their limits on triangles, the messages
 * about mistakes in their files, and which meshes athletes show and keep. Shapes are built
 * directly from numbers, while most other tests load real assets by name, so a changed asset can
 * fail them without a change of code. Meshes of athletes can come from worker threads, so some
 * tests have to wait for them or run extra frames.
 */
#include "engine/model/model.h"

#include "engine/animation/animator.h"
#include "engine/base/failure.h"
#include "engine/base/log.h"
#include "engine/data/asset_files.h"
#include "engine/data/assets.h"
#include "engine/data/read_asset.h"
#include "engine/model/athlete.h"
#include "engine/model/athlete_file.h"
#include "engine/render/camera.h"
#include "engine/scene/copy.h"
#include "support/engine_test.h"
#include "support/temporary_asset.h"

namespace racer::engine {

// Refers to parts of models by name, as templates can.
class ModelUser : public Component {
 public:
  Ref<SceneObject> lever, gachaContent;
  Ref<Transform> headTop;
  Ref<Animator> machine;
  // The names decide what each field gets: lever and gachaContent are parts of a model, headTop is
  // a joint of an athlete, and machine is an object in the template that has an Animator.
  BOOST_DESCRIBE_CLASS(ModelUser, (Component), (lever, gachaContent, headTop, machine), (), ())
};
RACER_COMPONENT(ModelUser);

namespace {

// Adds up the signed volumes of the tetrahedra between the origin and each triangle. In a closed
// mesh, whatever lies outside cancels out, so the place of the origin does not matter. Triangles
// that face the wrong way count with the opposite sign.
float GetVolume(const ShapeMesh& mesh) {
  float volume = 0;
  for (std::size_t i = 0; i < mesh.corners.size(); i += 3) {
    const Vector3 a = mesh.positions[mesh.corners[i]], b = mesh.positions[mesh.corners[i + 1]],
                  c = mesh.positions[mesh.corners[i + 2]];
    volume += glm::dot(a, glm::cross(b, c)) / 6;
  }
  return volume;
}

// Compares the volume, because it changes if a triangle is missing or faces inwards.
TEST(ShapeTest, ShapesAreClosedAndFaceOutwards) {
  // The volume of a ball with radius 1. A sphere of size 2 x 4 x 1 has the half axes 1, 2 and 0.5,
  // which scale it. A capsule of width 2 and height 5 is this ball plus a cylinder of height 3. At
  // height 1 there is no room for a cylinder, and the ball is pressed to half its height.
  const float ball = 4 * Pi / 3;
  // The cones have radius 1 at one end and height 3, so their volume is Pi * (1 + t + t * t),
  // where t is the ratio of the other end's radius to it: 0 gives Pi, 1 gives 3 * Pi and 2 gives 7
  // * Pi. The ring is 4 wide and 1 thick, so the middle of its tube runs at radius 1.5, and its
  // length 2 * Pi * 1.5 is multiplied by the cross-section Pi / 4.
  const struct {
    const char* what;
    Shape shape;
    float volume;
  } cases[] = {
      {"sphere", {ShapeKind::sphere, {2, 4, 1}, 0, 0, 0, 40}, ball * 1 * 2 * 0.5f},
      {"capsule", {ShapeKind::capsule, {2, 5, 2}, 0, 0, 0, 40}, ball + Pi * 3},
      {"short capsule", {ShapeKind::capsule, {2, 1, 2}, 0, 0, 0, 40}, ball / 2},
      {"box", {ShapeKind::box, {1, 2, 3}}, 6},
      {"round box", {ShapeKind::box, {1, 2, 3}, 0.1f, 0, 0, 2}, 5.9f},
      {"tip", {ShapeKind::cone, {2, 3, 2}, 0, 0, 0, 40}, Pi},
      {"cylinder", {ShapeKind::cone, {2, 3, 2}, 0, 1, 0, 40}, 3 * Pi},
      {"cup", {ShapeKind::cone, {2, 3, 2}, 0.05f, 2, 0, 40}, 7 * Pi},
      {"soft tip", {ShapeKind::cone, {2, 3, 2}, 0.1f, 0, 0, 40}, Pi},
      {"ring", {ShapeKind::torus, {4, 0, 4}, 0, 0, 1, 40}, 2 * Pi * 1.5f * Pi / 4},
      {"tapered arc", {ShapeKind::torus, {4, 0, 4}, 0, 0, 1, 40, 120}, 0.65f},
  };
  for (const auto& [what, shape, volume] : cases) {
    const ShapeMesh mesh = MakeShape(shape);
    // The 5 percent allow for flat triangles on curved surfaces and for rounded edges.
    EXPECT_NEAR(GetVolume(mesh), volume, volume * 0.05f) << what;
    for (const Vector3& normal : mesh.normals) ASSERT_NEAR(glm::length(normal), 1, 1e-3f) << what;
  }
}

class ModelTest : public test::EngineTest {};

TEST_F(ModelTest, EveryModelLoadsAndKeepsItsLimits) {
  for (const ModelEntry& entry : GetModels()) {
    auto* asset = FindAsset<ModelAsset>(entry.name);
    ASSERT_TRUE(asset) << entry.name;
    const auto& look = asset->GetWhole();
    ASSERT_TRUE(look.mesh) << entry.name;
    std::size_t corners = 0;
    for (const auto& part : look.mesh->GetData().parts) corners += part.size();
    EXPECT_GT(corners, 0u) << entry.name;
    EXPECT_LT(corners / 3, entry.isFine ? 10000u : 2500u) << entry.name;
    // Each part of the mesh needs its own material, so the two counts must agree.
    EXPECT_EQ(look.mesh->GetPartCount(), look.materials.size()) << entry.name;
  }
  // A name must not lead out of the folder of the models.
  EXPECT_FALSE(FindAsset<ModelAsset>("../athletes/rig"));
}

TEST_F(ModelTest, EveryAthleteLoadsWithItsSkins) {
  const auto species = ListAssetFiles("art/athletes/species/", ".json");
  ASSERT_FALSE(species.empty());
  for (const std::string& file : species) {
    const std::string name = std::filesystem::path(file).stem();
    auto* kind = FindAsset<AthleteSpecies>(name);
    ASSERT_TRUE(kind) << name;
    // These limits apply to body, eye and hair together, not to each mesh.
    const struct {
      AthleteDetail detail;
      std::size_t triangles, vertices;
    } limits[] = {{AthleteDetail::Low, 2100, 1800},
                  {AthleteDetail::Full, 4000, 3300},
                  {AthleteDetail::Fine, 16000, 9700}};
    for (const auto& limit : limits) {
      std::size_t triangles = 0, vertices = 0;
      for (const AthletePart part : {AthletePart::Body, AthletePart::Eye, AthletePart::Hair}) {
        const MeshData& data = kind->GetMesh(part, limit.detail)->GetData();
        triangles += data.parts[0].size() / 3;
        vertices += data.vertices.size();
      }
      EXPECT_LT(triangles, limit.triangles) << name;
      EXPECT_LT(vertices, limit.vertices) << name;
    }
    EXPECT_GE(kind->GetAnimations()->GetStates().size(), 55u) << name;
  }
  for (const auto& [id, file] : ParseAsset<std::map<std::string, SkinFile>>("skins.json")) {
    const auto* skin = FindAsset<AthleteSkin>(id);
    ASSERT_TRUE(skin) << id;
    std::size_t triangles = 0;
    // Either mesh can be missing, and both together share one limit.
    for (const auto& mesh : {skin->mesh, skin->back}) {
      if (mesh) triangles += mesh->GetData().parts[0].size() / 3;
    }
    EXPECT_LT(triangles, 2500u) << id;
  }
  const auto* golden = FindAsset<AthleteSkin>("1020232");
  ASSERT_TRUE(golden);
  EXPECT_EQ(golden->species, "Lando");
  // "Lando" is also the id of a skin. If the golden skin shared its first material, the two could
  // not differ in it.
  EXPECT_NE(golden->materials[0], FindAsset<AthleteSkin>("Lando")->materials[0]);
}

TEST_F(ModelTest, TemplatesCanReferToModelNodesAndJoints) {
  std::vector<std::string> problems;
  // ModelUser stands before the objects that it refers to, and the text itself contains no lever
  // or headTop. These exist only once the model and the athlete have built their parts, so
  // references can be resolved only after that.
  const Ref<SceneObject> source = ReadTemplate(
      "<Object name='scene'><ModelUser/>"
      "<Object name='machine'><Animator speed='2'/><Model name='GachaMachine'/></Object>"
      "<Object name='guest'><Animator startState='Sit'/>"
      "<Athlete species='Lando' skin='1020232' wears='TieScarf'/></Object></Object>",
      "test", problems);
  EXPECT_EQ(problems, std::vector<std::string>());
  SceneObject& scene = Instantiate(*source);
  const auto* user = scene.GetComponent<ModelUser>();
  ASSERT_TRUE(user->lever && user->gachaContent && user->headTop && user->machine);
  // Instantiate copies the source, and the copied references must lead to parts of the copy, not
  // back into the source.
  EXPECT_TRUE(user->lever->IsDescendantOf(scene));
  EXPECT_EQ(user->machine->speed, 2);
  EXPECT_GT(user->machine->GetClipLength("Lever"), 1);

  auto* guest = scene.GetComponentInChildren<Athlete>();
  EXPECT_EQ(user->headTop.Get(), guest->FindJoint("headTop"));
  EXPECT_EQ(guest->GetMesh(AthletePart::Body)->bones[0]->GetObject().IsDescendantOf(scene), true);
  EXPECT_TRUE(guest->FindJoint("Hat_root")->GetObject().Find("HatCrown"));
  EXPECT_TRUE(guest->FindJoint("Tie_root")->GetObject().Find("TieScarf"));
  Run(0);
  EXPECT_EQ(guest->GetComponent<Animator>()->GetState()->name, "Sit");
  Destroy(source);

  // Each text has one wrong word: an unknown model, an item that cannot be worn, or a state that
  // the athlete's animations lack. One mistake must give exactly one message, without others that
  // follow from it.
  for (const char* mistaken : {"<Model name='Frigde'/>", "<Athlete species='Vivi' wears='Fridge'/>",
                               "<Animator startState='Sitt'/><Athlete species='Vivi'/>"}) {
    problems.clear();
    Destroy(ReadTemplate(fmt::format("<Object name='x'>{}</Object>", mistaken), "test", problems));
    EXPECT_EQ(problems.size(), 1u) << mistaken;
  }
}

TEST_F(ModelTest, MistakesAreReportedWithFileLineAndWord) {
  constexpr const char *Sofa = "art/props/home/Sofa.json", *Vivi = "art/athletes/species/Vivi.json";
  const std::string sofa = R"({"palette": {"red": "#FF0000"}, "nodes": [{"name": "root"}],
      "parts": [{"node": "root", "color": "red", "shape": "box"}]})";
  const std::string vivi = R"({"palette": {"red": "#FF0000"}, "parts": [
      {"joint": "boneBody", "color": "red", "mesh": "Body"}]})";
  const struct {
    const char* file;
    const std::string& text;
    const char *right, *wrong;
    std::string message;
  } cases[] = {
      {Sofa, sofa, "\"root\", \"c", "\"rot\", \"c", "there is no node: \"rot\" in line 2"},
      {Sofa, sofa, "\"red\", \"s", "\"rad\", \"s", "there is no color: \"rad\" in line 2"},
      {Sofa, sofa, "box", "bocks", "parts: shape: not a valid ShapeKind: \"bocks\" in line 2"},
      {Vivi, vivi, "boneBody", "boneBdy", "there is no joint: \"boneBdy\" in line 2"},
      {Vivi, vivi, "\"Body\"", "\"Bdy\"", "there is no mesh: \"Bdy\" in line 2"}};
  std::string logged;
  // Each message overwrites the one before, so the mistake has to be the last thing that is
  // logged.
  const LogListener earlier =
      SetLogListener([&](LogLevel, std::string_view text) { logged = text; });
  const FailureHandler strict = SetFailureHandler(nullptr);
  for (const auto& [file, text, right, wrong, message] : cases) {
    std::string mistaken = text;
    // The text must contain the searched words, because replace throws if find returns npos.
    mistaken.replace(mistaken.find(right), std::strlen(right), wrong);
    const test::TemporaryAsset asset(file, mistaken);
    // This compares pointers, not text. It works because the table holds the same two pointers.
    EXPECT_FALSE(file == Sofa ? HasAsset<ModelAsset>("Sofa") : HasAsset<AthleteSpecies>("Vivi"));
    EXPECT_TRUE(logged.ends_with(fmt::format("{}: {}", file, message))) << logged;
  }
  // Both earlier handlers must return before the test ends, since the listener refers to a local
  // string. The loop uses EXPECT and not ASSERT, so a failed check does not skip this.
  SetFailureHandler(strict);
  SetLogListener(earlier);
}

// Otherwise, balls in the shop show corners.
TEST_F(ModelTest, CoarseBallsAreAsRoundAsTheySay) {
  constexpr float Radius = 0.19f;
  const auto& mesh = FindAsset<ModelAsset>("BasketballBall")->GetNodes().back().look.mesh;
  const MeshData& coarse = mesh->coarse->GetData();
  const auto isOnBall = [](Vector3 corner) {
    return std::abs(glm::length(corner) - Radius) < 1e-4f;
  };
  float flattest = 0;
  for (std::size_t i = 0; i < coarse.parts[0].size(); i += 3) {
    const auto get = [&](int corner) {
      return coarse.vertices[coarse.parts[0][i + corner]].position;
    };
    // Triangles with a corner off the ball say nothing about its roundness and are left out.
    if (!isOnBall(get(0)) || !isOnBall(get(1)) || !isOnBall(get(2))) continue;
    // The corners lie on the ball, but the middle of a flat triangle lies deeper. The difference
    // between the radius and the distance of that middle from the origin is the error, and the
    // largest one counts.
    flattest = std::max(flattest, Radius - glm::length(get(0) + get(1) + get(2)) / 3);
  }
  // If the asset gets another size, no corner matches Radius and flattest stays 0. This check then
  // fails, so the next one cannot pass without having measured anything.
  EXPECT_GT(flattest, 0);
  EXPECT_LT(flattest, 1.2f * mesh->coarseError);
}

TEST_F(ModelTest, AthletesChooseTheirMeshesByTheirSize) {
  Camera& camera = SceneObject::Create("camera").AddComponent<Camera>();
  camera.isOrthographic = true;
  Athlete& athlete = SceneObject::Create("Vivi").AddComponent<Athlete>();
  athlete.Show("Vivi");
  auto& kind = *FindAsset<AthleteSpecies>("Vivi");
  // Between two limits, an athlete keeps its meshes.
  const struct {
    float pixels;
    AthleteDetail detail;
  } steps[] = {{60, AthleteDetail::Low},   {78, AthleteDetail::Low},   {85, AthleteDetail::Full},
               {78, AthleteDetail::Full},  {290, AthleteDetail::Full}, {310, AthleteDetail::Fine},
               {290, AthleteDetail::Fine}, {270, AthleteDetail::Full}, {310, AthleteDetail::Fine},
               {60, AthleteDetail::Low}};
  // The order of the steps matters, since the result depends on the meshes shown before. 78 pixels
  // keep Low when coming from 60, but Full when coming from 85. In the same way, 290 keeps Full or
  // Fine, and only 270 gives up Fine. With a single limit, an athlete near it would keep
  // switching.
  for (const auto& [pixels, detail] : steps) {
    // The view shrinks as the wanted number of pixels grows. Including the height of the picture
    // makes the result independent of its resolution.
    camera.orthographicSize = camera.GetPixelSize().y * 0.8f / pixels;
    RunFrames(1);
    // The meshes may arrive some frames later, so this waits until the species has them and the
    // athlete really uses them.
    EXPECT_TRUE(WaitFor([&] {
      return kind.HasMeshes(detail) &&
             athlete.GetMesh(AthletePart::Eye)->mesh == kind.GetMesh(AthletePart::Eye, detail);
    })) << pixels;
  }
}

TEST_F(ModelTest, OnlyFewSpeciesKeepTheirFineMeshes) {
  for (const char* name : {"Vivi", "Cat"}) {
    Athlete& athlete = SceneObject::Create(name).AddComponent<Athlete>();
    athlete.Show(name);
    athlete.ShowDetail(AthleteDetail::Fine);
  }
  // The last root is the cat, which was created after Vivi. While inactive, it no longer protects
  // its fine meshes.
  SceneObject& resting = *Scene::Instance().GetRoots().back();
  resting.SetActive(false);
  std::vector<AthleteSpecies*> all;
  for (const std::string& file : ListAssetFiles("art/athletes/species/", ".json")) {
    all.push_back(FindAsset<AthleteSpecies>(std::filesystem::path(file).stem().string()));
    // Asking every species for its fine mesh pushes out those that were used longer ago, unless an
    // athlete shows them.
    all.back()->GetMesh(AthletePart::Body, AthleteDetail::Fine);
  }
  const auto hasFine = [](AthleteSpecies* kind) { return kind->HasMeshes(AthleteDetail::Fine); };
  EXPECT_TRUE(hasFine(FindAsset<AthleteSpecies>("Vivi")));  // because an athlete shows them
  EXPECT_FALSE(hasFine(FindAsset<AthleteSpecies>("Cat")));
  // Vivi is one of these eight, although it was asked for before most of the others.
  EXPECT_EQ(std::ranges::count_if(all, hasFine), 8);
  resting.SetActive(true);
  // The cat's fine meshes are gone, but it must have some mesh to show as soon as it is active
  // again.
  EXPECT_TRUE(resting.GetComponent<Athlete>()->GetMesh(AthletePart::Body)->mesh);
  // Worker threads now build the missing meshes, but the species are destroyed first.
  for (AthleteSpecies* kind : all) Destroy(kind);
  // The frames before and after the wait give finished work the chance to arrive for species that
  // no longer exist, which must do no harm.
  RunFrames(1);
  test::WaitForOtherThreads(std::chrono::milliseconds(100));
  RunFrames(1);
}

TEST_F(ModelTest, HatsHideHairThatWouldStickOut) {
  Athlete& athlete = SceneObject::Create("Elvis").AddComponent<Athlete>();
  athlete.Show("Elvis");
  const Transform* comb = athlete.FindJoint("hair");
  // Hair is hidden by shrinking its joint to almost nothing, not by switching off a mesh.
  const auto isHidden = [&] { return comb->GetWorldScale().y < 0.001f; };
  SceneObject* cap = athlete.Wear("HatCap");
  EXPECT_TRUE(isHidden());
  // The hair must stay hidden in later frames too, not only right after Wear.
  RunFrames(2);
  EXPECT_TRUE(isHidden());
  // Hats from a pool are attached without the athlete's help.
  cap->SetParent(nullptr);
  // The athlete notices a hat that came or went by itself only when a frame runs.
  RunFrames(1);
  EXPECT_FALSE(isHidden());
  cap->SetParent(&athlete.FindJoint("Hat_root")->GetObject());
  RunFrames(1);
  EXPECT_TRUE(isHidden());
  Destroy(cap);
  // Not every hat hides the hair: a wreath leaves it visible.
  athlete.Wear("HatWreath");
  RunFrames(1);
  EXPECT_FALSE(isHidden());
}

TEST_F(ModelTest, BackpacksReplaceWhatTheSkinHasOnTheBack) {
  Athlete& athlete = SceneObject::Create("Lando").AddComponent<Athlete>();
  athlete.Show("Lando", "1020232");
  // This relies on the skin's mesh for the back being the last in the list.
  const SkinnedMeshRenderer* cape = athlete.GetMeshes().back();
  EXPECT_TRUE(cape->IsEnabled());
  SceneObject* backpack = athlete.Wear("BackpackSchool");
  EXPECT_FALSE(cape->IsEnabled());
  Destroy(backpack);
  // The backpack is destroyed without telling the athlete, so the cape returns with the next
  // frame.
  RunFrames(1);
  EXPECT_TRUE(cape->IsEnabled());
}

TEST_F(ModelTest, ShowReplacesThePreviousModel) {
  Model& model = CreateModel("Chest");
  const Ref<SceneObject> lid = model.GetObject().Find("lid");
  ASSERT_TRUE(lid);
  model.Show("Fridge");
  // A Ref becomes empty when its object is destroyed, which shows that the parts of the chest are
  // really gone and not just hidden.
  EXPECT_FALSE(lid);
  EXPECT_TRUE(model.GetObject().Find("content"));
  // An unknown name also removes the previous model, so nothing of the fridge stays behind.
  model.Show("no such thing");
  EXPECT_FALSE(model.GetObject().Find("content"));
  // A frame must also run while there is no model to show.
  Run(0);
}

}  // namespace
}  // namespace racer::engine
