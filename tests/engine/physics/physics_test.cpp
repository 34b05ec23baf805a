/*
 * Checks bodies, contacts and spatial queries by running simulated time and comparing positions,
 * velocities and events with values worked out by hand. Contact listeners write to one shared
 * journal, so that the order of events across objects can be tested. Each look at the journal also
 * empties it, and each test starts with an empty one. Bodies advance in fixed steps of 0.02
 * seconds, on which several expected values rest, while queries must reflect changed transforms
 * without any step between.
 */
#include "engine/physics/contacts.h"
#include "engine/physics/queries.h"
#include "engine/physics/rigid_body.h"
#include "support/engine_test.h"

namespace racer::engine {
namespace {

using Lines = std::vector<std::string>;
// Shared by the listeners of all objects. Reading it through PhysicsTest::Journal() clears it.
Lines journal;

// Records the contacts of its object.
class ContactRecorder : public Component, public ContactListener {
 public:
  void OnCollisionEnter(const Contact& c) override { Note("hits", c); }
  void OnCollisionExit(const Contact& c) override { Note("leaves", c); }
  void OnTriggerEnter(const Contact& c) override { Note("enters", c); }
  // Only counted, since the number of steps within a trigger would make the journal depend on
  // timing.
  void OnTriggerStay(const Contact&) override { ++stays; }
  void OnTriggerExit(const Contact& c) override { Note("exits", c); }
  void Note(std::string_view what, const Contact& c) {
    journal.push_back(fmt::format("{} {} {}", GetName(), what, c.GetOtherObject().GetName()));
    // Overwritten by each noted event, so after an exit it holds the normal of the exit.
    last = c.normal;
  }
  int stays = 0;
  Vector3 last{0};
};

class PhysicsTest : public test::EngineTest {
 protected:
  PhysicsTest() { journal.clear(); }
  // Returns the events since the last call and leaves the journal empty for the next check.
  static Lines Journal() { return std::exchange(journal, {}); }

  // Unless changed, a box has edges of 1 and a sphere a radius of 0.5. Many of the distances below
  // depend on that.
  template <class Shape>
  static Shape& Make(const char* name, Vector3 position, bool isTrigger = false) {
    SceneObject& object = SceneObject::Create(name);
    object.GetTransform().SetPosition(position);
    Shape& shape = object.AddComponent<Shape>();
    shape.SetIsTrigger(isTrigger);
    return shape;
  }
  static RigidBody& MakeBall(Vector3 position) {
    return Make<SphereCollider>("ball", position).GetObject().AddComponent<RigidBody>();
  }
  // The top of the floor is at y = 0, so a resting ball has its center at 0.5.
  static void MakeFloor() { Make<BoxCollider>("floor", {0, -0.5f, 0}).SetSize({20, 1, 20}); }
  static float Height(const Component& component) {
    return component.GetTransform().GetPosition().y;
  }
};

TEST_F(PhysicsTest, BodiesFallBounceAndComeToRest) {
  MakeFloor();
  RigidBody& ball = MakeBall({0, 5, 0});
  ContactRecorder& feeler = ball.GetObject().AddComponent<ContactRecorder>();
  ball.GetComponent<SphereCollider>()->SetBounciness(1);  // the floor has none, so half is left
  // The ball touches the floor after falling 4.5, which takes about 0.96 seconds. So 0.5 seconds
  // are free fall, and the next 0.7 contain the first bounce.
  Run(0.5);
  EXPECT_NEAR(Height(ball), 5 - 0.5f * 9.81f * 0.25f, 0.15);
  EXPECT_NEAR(ball.GetVelocity().y, -9.81f * 0.5f, 0.25);
  EXPECT_EQ(Journal(), Lines{});
  Run(0.7);
  EXPECT_EQ(Journal(), (Lines{"ball hits floor", "ball leaves floor"}));
  // The normal points from the other object towards the recorder's own, here from the floor up to
  // the ball.
  EXPECT_NEAR(feeler.last.y, 1, 1e-3);
  // The ball lands at about 9.4 and leaves at half of that, 4.7, which carries it some 1.1 above
  // its resting height. It is near that peak now.
  Run(0.25);
  EXPECT_GT(Height(ball), 0.9f);
  Run(5);
  EXPECT_NEAR(Height(ball), 0.5f, 0.02);
  EXPECT_NEAR(glm::length(ball.GetVelocity()), 0, 0.05);
}

// Every push acts on a mass of 2 without gravity. The impulse of 6 gives a speed of 3, and the
// force of 600 acts for one step: 600 * 0.02 / 2 = 6.
TEST_F(PhysicsTest, PushesDependOnMass) {
  struct Case {
    const char* name;
    std::function<void(RigidBody&)> push;
    Vector3 velocity;
  };
  for (const Case& c : std::vector<Case>{
           {"impulse",
            [](RigidBody& b) {
              b.AddImpulse({6, 0, 0});
            },
            {3, 0, 0}},
           {"force of one step",
            [](RigidBody& b) {
              b.AddForce({600, 0, 0});
            },
            {6, 0, 0}},
           {"velocity",
            [](RigidBody& b) {
              b.SetVelocity({0, 0, 4});
            },
            {0, 0, 4}},
           {"kinematic",
            [](RigidBody& b) {
              // A kinematic body ignores the impulse, and the next case checks that it responds
              // again once it is no longer kinematic.
              b.SetIsKinematic(true);
              b.AddImpulse({6, 0, 0});
            },
            {0, 0, 0}},
           {"thrown",
            [](RigidBody& b) {
              b.SetIsKinematic(true);
              b.SetIsKinematic(false);
              b.AddImpulse({6, 0, 0});
            },
            {3, 0, 0}},
       }) {
    RigidBody& body = MakeBall({0, 0, 0});
    body.SetUseGravity(false);
    body.SetMass(2);
    c.push(body);
    Run(0.5);
    EXPECT_NEAR(glm::length(body.GetVelocity() - c.velocity), 0, 0.01) << c.name;
    // The tolerance covers one step of the fastest case, 6 * 0.02 = 0.12.
    EXPECT_NEAR(glm::length(body.GetTransform().GetPosition() - c.velocity * 0.5f), 0, 0.13)
        << c.name;
    // The next ball starts in the same place and would collide with this one.
    Destroy(&body.GetObject());
  }
  RigidBody& slowed = MakeBall({0, 0, 0});
  slowed.SetUseGravity(false);
  slowed.SetDrag(2);
  slowed.SetVelocity({10, 0, 0});
  slowed.AddImpulse({0, 0, 0.1f}, {0.5f, 0, 0});
  Run(1);
  // Drag takes 2 * 0.02 = 4 % of the speed in each step. After the 50 steps of one second, 10 *
  // 0.96^50 = 1.3 is left.
  EXPECT_NEAR(slowed.GetVelocity().x, 10 * std::pow(1 - 2 * 0.02f, 50), 0.1);
  EXPECT_LT(slowed.GetAngularVelocity().y, -0.1f);  // a forward push on the right turns it left
}

TEST_F(PhysicsTest, BodiesFollowTheirTransform) {
  MakeFloor();
  RigidBody& ball = MakeBall({0, 3, 0});
  Run(0.1);
  // Setting the transform moves the body itself, which then falls from the new place. The velocity
  // has to be reset separately, as it is not affected by the move.
  ball.GetTransform().SetPosition({5, 8, 0});
  ball.SetVelocity(Vector3(0));
  Run(0.1);
  EXPECT_NEAR(ball.GetTransform().GetPosition().x, 5, 1e-4);
  EXPECT_NEAR(Height(ball), 8, 0.1);

  // A lift carries what stands on it.
  BoxCollider& lift = Make<BoxCollider>("lift", {-5, 0.5f, 0});
  lift.GetObject().AddComponent<RigidBody>().SetIsKinematic(true);
  // Half the lift and the ball's radius make 1, so the ball starts exactly on top of the lift,
  // whose center is at 0.5.
  ball.GetTransform().SetPosition({-5, 1.5f, 0});
  ball.SetVelocity(Vector3(0));
  Run(0.2);
  for (int i = 0; i < 60; ++i) {
    // The lift rises by 0.02 per frame, 1.18 in all, and is moved through its transform alone.
    lift.GetTransform().SetPosition({-5, 0.5f + 0.02f * static_cast<float>(i), 0});
    RunFrames(1);
  }
  EXPECT_NEAR(Height(ball), Height(lift) + 1, 0.1);
}

// The hinge is added before the body exists, and must hold it all the same.
TEST_F(PhysicsTest, HingedBodySwingsAroundItsAxis) {
  BoxCollider& bag = Make<BoxCollider>("bag", {0, 1, 0});
  bag.SetSize({0.4f, 1, 0.4f});
  // The anchor is relative to the bag. With the bag at y = 1 it lies at y = 2.5 in the world, 1.5
  // above the center, and that distance must stay constant during the swing.
  bag.GetObject().AddComponent<Hinge>().anchor = {0, 1.5f, 0};
  RigidBody& body = bag.GetObject().AddComponent<RigidBody>();
  body.SetMass(10);
  Run(1);
  EXPECT_NEAR(Height(body), 1, 0.01);
  // One step of this force gives 1500 * 0.02 / 10 = 3 units per second, enough to rise by up to
  // 0.46.
  body.AddForce({1500, 0, 0});
  float farthest = 0, nearest = 0, highest = 0;
  // 180 frames are 3 seconds. A pendulum of length 1.5 needs about 2.5 seconds for a full swing,
  // so the bag reaches both sides.
  for (int i = 0; i < 180; ++i) {
    RunFrames(1);
    const Vector3 position = body.GetTransform().GetPosition();
    EXPECT_NEAR(glm::length(position - Vector3(0, 2.5f, 0)), 1.5f, 0.05);
    EXPECT_NEAR(position.z, 0, 0.01);
    farthest = std::max(farthest, position.x);
    nearest = std::min(nearest, position.x);
    highest = std::max(highest, position.y);
  }
  EXPECT_GT(farthest, 0.5f);
  EXPECT_LT(nearest, -0.5f);
  EXPECT_GT(highest, 1.1f);
}

TEST_F(PhysicsTest, TriggersReportEnterStayAndExit) {
  BoxCollider& basket = Make<BoxCollider>("basket", {0, 2, 0}, true);
  ContactRecorder& feeler = basket.GetObject().AddComponent<ContactRecorder>();
  RigidBody& ball = MakeBall({0, 4, 0});
  ball.GetObject().AddComponent<ContactRecorder>();
  // The ball overlaps the basket while its center falls from y = 3 to y = 1, from about 0.45 to
  // 0.78 seconds, so it has left by now. Both objects are told of each event, the trigger first.
  Run(1.2);
  EXPECT_EQ(Journal(), (Lines{"basket enters ball", "ball enters basket", "basket exits ball",
                              "ball exits basket"}));
  EXPECT_GT(feeler.stays, 5);
  EXPECT_LT(ball.GetVelocity().y, -9);  // nothing held it up

  // A trigger notices other triggers, such as a fist that reaches the zone around a sandbag.
  SphereCollider& fist = Make<SphereCollider>("fist", {0, 2, 0}, true);
  Run(0.1);
  EXPECT_EQ(Journal(), Lines{"basket enters fist"});
  // Deactivating an object inside a trigger reports no exit.
  fist.GetObject().SetActive(false);
  Run(0.1);
  EXPECT_EQ(Journal(), Lines{});
}

// The ring is 0.01 thick and the runner 0.1 wide. At a speed of 60 the runner moves 1 per frame,
// from z = 10 to 11, and touches the ring at 10.3 in neither position. The path between the
// positions must count as well.
TEST_F(PhysicsTest, FastRunnersMissNoTrigger) {
  for (const float speed : {5.0f, 40.0f, 60.0f}) {
    BoxCollider& ring = Make<BoxCollider>("ring", {0, 0, 10.3f}, true);
    ring.SetSize({1, 1, 0.01f});
    ring.GetObject().AddComponent<ContactRecorder>();
    SphereCollider& runner = Make<SphereCollider>("runner", {0, 0, 0});
    runner.SetRadius(0.05f);
    for (float z = 0; z < 20; z += speed / 60) {
      runner.GetTransform().SetPosition({0, 0, z});
      RunFrames(1);
    }
    EXPECT_EQ(Journal(), (Lines{"ring enters runner", "ring exits runner"})) << speed;
    // The way back crosses the ring too, but a jump to a far position must not count as passing
    // it.
    runner.GetTransform().SetPosition({0, 0, 0});  // a new position is not a movement
    Run(0.1);
    EXPECT_EQ(Journal(), Lines{}) << speed;
    Destroy(&ring.GetObject());
    Destroy(&runner.GetObject());
  }
}

class Eater : public Component, public ContactListener {
 public:
  // The name is noted first, since the other object is destroyed in the next line.
  void OnTriggerEnter(const Contact& contact) override {
    journal.push_back("eats " + contact.GetOtherObject().GetName());
    Destroy(&contact.GetOtherObject());
    Destroy(&GetObject());
  }
};

TEST_F(PhysicsTest, ContactHandlerMayDestroyBothObjects) {
  // The food has a recorder, which must stay silent: the mouth is told first, and its handler has
  // destroyed the food by then.
  Make<SphereCollider>("food", {0, 0, 0}).GetObject().AddComponent<ContactRecorder>();
  Make<SphereCollider>("mouth", {0, 0, 0}, true).GetObject().AddComponent<Eater>();
  Run(0.1);
  EXPECT_EQ(Journal(), Lines{"eats food"});
}

TEST_F(PhysicsTest, RaycastsUseCurrentPositions) {
  BoxCollider& near = Make<BoxCollider>("near", {0, 0, 5});
  SphereCollider& far = Make<SphereCollider>("far", {0, 0, 8});
  far.GetObject().SetLayer(3);
  // The direction has a length of 2. Distances must still be in units of the world: the box at z =
  // 5 has its face at 4.5.
  const Ray ahead{{0, 0, 0}, {0, 0, 2}};
  RayHit hit;
  ASSERT_TRUE(Raycast(ahead, hit));
  EXPECT_EQ(hit.collider, &near);
  EXPECT_NEAR(hit.distance, 4.5f, 1e-3);
  EXPECT_NEAR(glm::length(hit.point - Vector3(0, 0, 4.5f)), 0, 1e-3);
  EXPECT_NEAR(hit.normal.z, -1, 1e-3);
  EXPECT_FALSE(Raycast(ahead, hit, 4));
  // The mask has one bit per layer, so only layer 3 is searched and the nearer box is passed over.
  ASSERT_TRUE(Raycast(ahead, hit, Unlimited, 1u << 3));
  EXPECT_EQ(hit.collider, &far);
  std::array<RayHit, 3> hits;
  EXPECT_EQ(RaycastAll(ahead, hits), 2u);
  // The count is limited to the size of the buffer, although the ray meets two colliders.
  EXPECT_EQ(RaycastAll(ahead, std::span(hits).first(1)), 1u);

  // No frame runs from here on, so each query must see the change made just before it.
  near.GetTransform().SetPosition({3, 0, 5});
  ASSERT_TRUE(Raycast(ahead, hit));
  EXPECT_EQ(hit.collider, &far);
  // The box is now 8 wide around x = 3, from -1 to 7, and is back in the way of the ray at x = 0.
  near.GetTransform().SetLocalScale({8, 1, 1});
  ASSERT_TRUE(Raycast(ahead, hit));
  EXPECT_EQ(hit.collider, &near);
  near.GetObject().SetActive(false);
  far.SetEnabled(false);
  EXPECT_FALSE(Raycast(ahead, hit));
}

// Several colliders of child objects form one body. A hit must name the part that was struck,
// while GetBody() leads to the body on the parent.
TEST_F(PhysicsTest, RaycastsFindTheRightPartOfABody) {
  RigidBody& cart = SceneObject::Create("cart").AddComponent<RigidBody>();
  cart.SetUseGravity(false);
  std::array<BoxCollider*, 2> wheels{};
  for (int i = 0; i < 2; ++i) {
    SceneObject& wheel = SceneObject::Create("wheel", &cart.GetObject());
    wheel.GetTransform().SetLocalPosition({static_cast<float>(i) * 4, 0, 0});
    wheels[static_cast<std::size_t>(i)] = &wheel.AddComponent<BoxCollider>();
  }
  // Only the parent moves, and the wheels follow: their upper faces are now at 10 + 0.5.
  cart.GetTransform().SetPosition({0, 10, 0});
  RayHit hit;
  for (int i = 0; i < 2; ++i) {
    ASSERT_TRUE(Raycast({{static_cast<float>(i) * 4, 20, 0}, {0, -1, 0}}, hit));
    EXPECT_EQ(hit.collider, wheels[static_cast<std::size_t>(i)]);
    EXPECT_EQ(hit.collider->GetBody(), &cart);
    EXPECT_NEAR(hit.point.y, 10.5f, 1e-3);
  }
}

TEST_F(PhysicsTest, MeshesCarryBodiesAndStopRaycasts) {
  // A slope of two triangles, whose height equals x.
  MeshData data;
  for (const Vector3& corner :
       {Vector3(0, 0, 0), Vector3(0, 0, 4), Vector3(4, 4, 4), Vector3(4, 4, 0)}) {
    data.vertices.push_back({corner});
  }
  // Two triangles share the diagonal from corner 0 to corner 2. The order of their corners makes
  // the normals point up, to (-1, 1, 0).
  data.parts = {{0, 1, 2, 0, 2, 3}};
  MeshCollider& slope = SceneObject::Create("slope").AddComponent<MeshCollider>();
  RayHit hit;
  const Ray down{{1, 10, 1}, {0, -1, 0}};
  // A mesh collider without a mesh is allowed, and is not hit.
  EXPECT_FALSE(Raycast(down, hit));
  const Ref<Mesh> mesh = &Mesh::Create(data);
  slope.SetMesh(mesh);
  ASSERT_TRUE(Raycast(down, hit));
  EXPECT_NEAR(hit.point.y, 1, 1e-3);
  EXPECT_NEAR(glm::length(hit.normal - glm::normalize(Vector3(-1, 1, 0))), 0, 1e-3);
  slope.GetTransform().SetPosition({0, 2, 0});
  slope.GetTransform().SetLocalScale({1, 0.5f, 1});
  ASSERT_TRUE(Raycast(down, hit));
  // The slope has the height 1 at x = 1. Scaled by a half and raised by 2, this gives 2.5.
  EXPECT_NEAR(hit.point.y, 2.5f, 1e-3);
  Destroy(mesh);
}

TEST_F(PhysicsTest, CollidersSurviveZeroScale) {
  MakeFloor();
  RigidBody& ball = MakeBall({0, 1, 0});
  BoxCollider& box = Make<BoxCollider>("box", {3, 0.5f, 0});
  CapsuleCollider& pole = Make<CapsuleCollider>("pole", {6, 1, 0});
  const std::array<Component*, 3> all{&ball, &box, &pole};
  // Each collider spends a second at scale 0 and another at full size. Afterwards it must be found
  // by a ray again, and the ball must rest on the floor instead of having fallen through.
  for (const float scale : {0.0f, 1.0f}) {
    for (Component* one : all) one->GetTransform().SetLocalScale(scale);
    Run(1);
  }
  RayHit hit;
  for (Component* one : all) {
    ASSERT_TRUE(Raycast({one->GetTransform().GetPosition() + Vector3(0, 5, 0), {0, -1, 0}}, hit));
    EXPECT_EQ(&hit.collider->GetObject(), &one->GetObject());
  }
  EXPECT_NEAR(Height(ball), 0.5f, 0.1);
}

TEST_F(PhysicsTest, OverlapsFillTheBuffer) {
  BoxCollider& box = Make<BoxCollider>("box", {2, 0, 0});
  SphereCollider& ball = Make<SphereCollider>("ball", {0, 3, 0});
  CapsuleCollider& pole = Make<CapsuleCollider>("pole", {-2, 0, 0}, true);
  std::array<Collider*, 4> found{};
  // Returns the first `count` colliders as a set, so that the comparisons ignore the order in
  // which they were found.
  const auto names = [&](std::size_t count) {
    std::set<Collider*> set(found.begin(), found.begin() + static_cast<std::ptrdiff_t>(count));
    return set;
  };
  using Set = std::set<Collider*>;
  // The box and the pole both begin 1.5 from the origin, so a radius of 1.6 reaches them and 1.4
  // does not. The ball begins at 2.5. The pole is a trigger, and is found like the others.
  EXPECT_EQ(names(OverlapSphere({0, 0, 0}, 1.6f, found)), (Set{&box, &pole}));
  EXPECT_EQ(names(OverlapSphere({0, 0, 0}, 1.4f, found)), Set{});
  // The upper end at y = 2 plus the radius of 0.6 reaches 2.6, just into the ball, while the sides
  // stay clear of the others.
  EXPECT_EQ(names(OverlapCapsule({0, -1, 0}, {0, 2, 0}, 0.6f, found)), Set{&ball});
  // The sizes are measured from the center: 2 reaches past 1.5 on both sides. Turned by 90 degrees
  // around z in the next check, the long side points up and meets the ball at 2.5 instead.
  EXPECT_EQ(names(OverlapBox({0, 0, 0}, {2, 0.1f, 0.1f}, {1, 0, 0, 0}, found)), (Set{&box, &pole}));
  EXPECT_EQ(names(OverlapBox({0, 0, 0}, {3, 0.1f, 0.1f}, FromEuler({0, 0, 90}), found)),
            Set{&ball});
  // Three colliders are in reach, but only two fit.
  EXPECT_EQ(OverlapSphere({0, 0, 0}, 10, std::span(found).first(2)), 2u);
  ball.GetTransform().SetPosition({0, 0, 0});
  EXPECT_EQ(names(OverlapSphere({0, 0, 0}, 1, found)), Set{&ball});
}

}  // namespace
}  // namespace racer::engine
