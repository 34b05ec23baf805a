/*
 * Checks the life cycle of scene objects and components, references to them, copying, parenting
 * and the placement of rectangles. Test components write a line to a shared journal for each hook,
 * and the tests compare these lines in exact order. Reading the journal also empties it, so each
 * comparison covers only what happened since the last read, and a bare read discards setup lines
 * that do not matter.
 */
#include "engine/scene/copy.h"
#include "engine/scene/rect_transform.h"
#include "support/engine_test.h"

namespace racer::engine {
namespace {

// Global, because components have no link to the test that made them. The fixture clears it, or
// lines of one test would leak into the next.
std::vector<std::string> journal;

// Records each hook that is called.
class Witness : public Component {
 public:
  void OnCreated() override { Note("created"); }
  void OnEnabled() override { Note("enabled"); }
  void OnDisabled() override { Note("disabled"); }
  void OnFirstFrame() override { Note("first"); }
  void OnUpdate() override { Note("update"); }
  void OnLateUpdate() override { Note("late"); }
  void OnDestroyed() override { Note("destroyed"); }
  void Note(std::string_view hook) { journal.push_back(fmt::format("{} {}", GetName(), hook)); }
};

// The lower order makes its hooks run before those of a plain witness, even when it was added
// later.
class Early : public Witness {
 public:
  static constexpr int executionOrder = -1;
};

// Destroys another object when it is disabled.
class Closer : public Component {
 public:
  // Runs in the middle of a deactivation, which is the moment the test needs.
  void OnDisabled() override { Destroy(other); }
  Ref<SceneObject> other;
};

// Holds references both into and out of its own tree, to show which of them a copy redirects.
class Holder : public Component {
 public:
  Ref<Transform> inside, outside;
  std::vector<Ref<SceneObject>> list;
  int number = 0;
  // The description lists the fields by name, so that generic code can reach them. The copy test
  // relies on it for all four.
  BOOST_DESCRIBE_CLASS(Holder, (Component), (inside, outside, list, number), (), ())
};
RACER_COMPONENT(Holder);

class SceneObjectTest : public test::EngineTest {
 protected:
  SceneObjectTest() { journal.clear(); }
  static std::vector<std::string> Journal() { return std::exchange(journal, {}); }
  using Lines = std::vector<std::string>;
};

TEST_F(SceneObjectTest, HooksRunInOrderOnlyWhileActive) {
  SceneObject& parent = SceneObject::Create("p");
  SceneObject& child = SceneObject::Create("c", &parent);
  child.AddComponent<Witness>();
  EXPECT_EQ(Journal(), (Lines{"c created", "c enabled"}));
  // Added after the child's component, so the parent's lines come first below because of its order
  // and not because of its age.
  parent.AddComponent<Early>();
  Journal();
  RunFrames(1);
  // Each kind of hook runs for all components before the next kind starts.
  EXPECT_EQ(Journal(), (Lines{"p first", "c first", "p update", "c update", "p late", "c late"}));
  parent.SetActive(false);
  RunFrames(1);
  EXPECT_EQ(Journal(), (Lines{"p disabled", "c disabled"}));
  // The child keeps its own switch on. Only the combined state, which includes its parents, turns
  // off.
  EXPECT_TRUE(child.IsActive());
  EXPECT_FALSE(child.IsActiveInHierarchy());
  parent.SetActive(true);
  Journal();
  Destroy(&parent);
  // Everything is disabled before anything is destroyed, so a disabling hook can still use the
  // rest of the tree.
  EXPECT_EQ(Journal(), (Lines{"p disabled", "c disabled", "p destroyed", "c destroyed"}));
}

TEST_F(SceneObjectTest, OnCreatedWaitsForFirstActivation) {
  SceneObject& parent = SceneObject::Create("p");
  parent.SetActive(false);
  SceneObject& child = SceneObject::Create("c", &parent);
  child.AddComponent<Witness>();
  SceneObject& unseen = SceneObject::Create("u", &parent);
  unseen.AddComponent<Witness>();
  // This object is off by its own switch as well, so waking the parent does not create its
  // component. Never having been created, it gets no destroyed hook either.
  unseen.SetActive(false);
  EXPECT_EQ(Journal(), Lines{});
  parent.SetActive(true);
  EXPECT_EQ(Journal(), (Lines{"c created", "c enabled"}));
  Destroy(&parent);
  EXPECT_EQ(Journal(), (Lines{"c disabled", "c destroyed"}));
}

TEST_F(SceneObjectTest, ObjectCanBeDestroyedDuringDeactivation) {
  SceneObject& parent = SceneObject::Create("p");
  SceneObject& child = SceneObject::Create("c", &parent);
  child.AddComponent<Witness>();
  parent.AddComponent<Closer>().other = &child;
  RunFrames(1);
  Journal();
  // The parent's component is disabled first and destroys the child while the deactivation is
  // still under way. The child must be disabled and destroyed once each, not a second time when
  // its turn comes.
  parent.SetActive(false);
  EXPECT_EQ(Journal(), (Lines{"c disabled", "c destroyed"}));
  RunFrames(2);
  EXPECT_EQ(Journal(), Lines{});
}

TEST_F(SceneObjectTest, ReferencesBecomeNullWithTheirTarget) {
  SceneObject& parent = SceneObject::Create("p");
  Ref<Witness> witness = &SceneObject::Create("c", &parent).AddComponent<Witness>();
  Ref<SceneObject> object = &witness->GetObject();
  EXPECT_TRUE(witness);
  Destroy(&parent);
  // Destroying an object twice within a frame must do nothing the second time.
  Destroy(&parent);
  // References turn null at once, before another frame runs, and also for the children of the
  // destroyed object.
  EXPECT_FALSE(witness);
  EXPECT_FALSE(object);
  // Use of a null reference throws an error that names the type it referred to, instead of reading
  // a dead object.
  EXPECT_THAT([&] { witness->GetName(); },
              testing::ThrowsMessage<MissingObject>(testing::HasSubstr("Witness")));
  RunFrames(1);
  EXPECT_EQ(witness.Get(), nullptr);
}

TEST_F(SceneObjectTest, RequireThrowsIfMissing) {
  SceneObject& row = SceneObject::Create("row");
  SceneObject& icon = SceneObject::Create("icon", &row);
  EXPECT_EQ(&row.Require("icon"), &icon);
  EXPECT_THAT([&] { row.Require("badge"); },
              testing::ThrowsMessage<MissingObject>("row has no badge"));
  // A missing component is reported by its type, a missing child by the name that was asked for.
  EXPECT_THAT([&] { icon.Require<Witness>(); },
              testing::ThrowsMessage<MissingObject>("icon has no Witness"));
  Witness& witness = icon.AddComponent<Witness>();
  EXPECT_EQ(&icon.Require<Witness>(), &witness);
}

TEST_F(SceneObjectTest, CopiesReferToTheirOwnParts) {
  SceneObject& outside = SceneObject::Create("outside");
  SceneObject& source = SceneObject::Create("s");
  SceneObject& child = SceneObject::Create("c", &source);
  Holder& holder = source.AddComponent<Holder>();
  holder.inside = &child.GetTransform();
  holder.outside = &outside.GetTransform();
  // The list mixes an object inside the copied tree with one outside it, so both rules are tested
  // within containers too.
  holder.list = {&child, &outside};
  holder.number = 7;
  child.GetTransform().SetLocalPosition({1, 2, 3});

  Holder& copy = Instantiate(holder);
  EXPECT_EQ(copy.GetName(), "s(Clone)");
  SceneObject* copiedChild = copy.GetObject().GetChildren().at(0);
  EXPECT_NE(copiedChild, &child);
  // References to parts of the source now point to the matching parts of the copy, while those to
  // outside objects stay as they were.
  EXPECT_EQ(copy.inside, &copiedChild->GetTransform());
  EXPECT_EQ(copy.outside, &outside.GetTransform());
  EXPECT_EQ(copy.list.at(0), copiedChild);
  EXPECT_EQ(copy.list.at(1), &outside);
  EXPECT_EQ(copy.number, 7);
  EXPECT_EQ(copiedChild->GetTransform().GetPosition(), Vector3(1, 2, 3));
  // Redirecting the copy's references must leave the source's own untouched.
  EXPECT_EQ(holder.inside, &child.GetTransform());
}

TEST_F(SceneObjectTest, FailingHookIsReportedAndFrameContinues) {
  struct Failing : Component {
    void OnUpdate() override { throw std::runtime_error("broken"); }
  };
  // Created before the witness, so its exception comes first and could cut off the witness's
  // update.
  SceneObject::Create("f").AddComponent<Failing>();
  SceneObject::Create("w").AddComponent<Witness>();
  Journal();
  RunFrames(1);
  EXPECT_EQ(TakeFailures(), Lines{"OnUpdate: broken"});
  EXPECT_EQ(Journal(), (Lines{"w first", "w update", "w late"}));
}

TEST_F(SceneObjectTest, ParentsMoveTheirChildren) {
  SceneObject& parent = SceneObject::Create("p");
  SceneObject& child = SceneObject::Create("c", &parent);
  child.GetTransform().SetLocalPosition({0, 0, 1});
  // A yaw of 90 degrees turns the child's offset from (0, 0, 1) to (1, 0, 0). With the parent at x
  // = 10, the child ends up at (11, 0, 0).
  parent.GetTransform().SetLocalEuler({0, 90, 0});
  parent.GetTransform().SetPosition({10, 0, 0});
  const auto near = [](Vector3 a, Vector3 b) { return glm::length(a - b) < 1e-5f; };
  EXPECT_TRUE(near(child.GetTransform().GetPosition(), {11, 0, 0}));
  // By default, a change of parent keeps the place and rotation in the world.
  child.SetParent(nullptr);
  EXPECT_TRUE(near(child.GetTransform().GetPosition(), {11, 0, 0}));
  EXPECT_NEAR(child.GetTransform().GetEuler().y, 90, 1e-3);
  // With false, the local values are kept instead: the child's 90 degrees are added to the
  // parent's 90, which makes 180.
  child.SetParent(&parent, false);
  EXPECT_NEAR(child.GetTransform().GetEuler().y, 180, 1e-3);
}

TEST_F(SceneObjectTest, RectanglesFollowTheirParent) {
  SceneObject& root = SceneObject::CreateRect("root");
  root.GetRect()->SetSize({1080, 1920});
  // The root spans -540 to 540 and -960 to 960. Four insets are left, top, right and bottom, so
  // "10,20,30,40" gives x = -540 + 10, y = -960 + 40, a width of 1080 - 40 and a height of 1920 -
  // 60. For "top 880x180 y=-420", the upper edge is at 960 - 420 = 540 and the lower one at 540 -
  // 180 = 360.
  struct Case {
    const char* place;
    Rect expected;  // relative to the root's center
  };
  for (const Case& c : std::initializer_list<Case>{
           {"stretch", {-540, -960, 1080, 1920}},
           {"stretch 32", {-508, -928, 1016, 1856}},
           {"stretch 10,20,30,40", {-530, -920, 1040, 1860}},
           {"center 200x100 x=5", {-95, -50, 200, 100}},
           {"top 880x180 y=-420", {-440, 360, 880, 180}},
           {"bottom-left 50x60", {-540, -960, 50, 60}},
           {"top-stretch 120", {-540, 840, 1080, 120}},
           {"right-stretch 70", {470, -960, 70, 1920}},
           {"top 100x100 pivot=0.5,0.5", {-50, 910, 100, 100}},
       }) {
    RectTransform& rect = *SceneObject::CreateRect("r", &root).GetRect();
    ASSERT_TRUE(rect.Place(c.place)) << c.place;
    const Rect local = rect.GetLocalRect();
    const Vector3 position = rect.GetPosition();
    // The local rectangle is measured from the pivot, so the position is added to compare it in
    // the root's space.
    EXPECT_EQ((Rect{position.x + local.x, position.y + local.y, local.width, local.height}),
              c.expected)
        << c.place;
  }
  RectTransform& rect = *SceneObject::CreateRect("r", &root).GetRect();
  // Rejected are an empty text, an unknown place, a missing or incomplete size, an unknown key and
  // a word where a number belongs.
  for (const char* bad : {"", "middle 3x3", "top", "center 12", "top 1x1 z=3", "stretch a"}) {
    EXPECT_FALSE(rect.Place(bad)) << bad;
  }
}

}  // namespace
}  // namespace racer::engine
