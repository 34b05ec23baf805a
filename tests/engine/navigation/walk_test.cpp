/*
 * Builds a walkable surface from box colliders, then checks the nearest points on it and the
 * movement of an agent across it. The fixture waits until the surface is built, since agents and
 * queries depend on it. Distances and times in the tests follow from the agent's speed of 2 units
 * per second and from the margin that the surface keeps to edges and walls.
 */
#include "engine/navigation/walk_agent.h"
#include "engine/navigation/walk_surface.h"
#include "engine/physics/collider.h"
#include "support/engine_test.h"

namespace racer::engine {
namespace {

// A room of 10 x 10 with a wall of 8 across its middle, open at the far right.
class WalkTest : public test::EngineTest {
 protected:
  WalkTest() {
    SceneObject& room = SceneObject::Create("room");
    surface = &room.AddComponent<WalkSurface>();
    // The center at -0.5 and the height of 1 put the top of the floor at y = 0. The wall covers x
    // from -5 to 3 and z from -0.2 to 0.2, which leaves a gap from x = 3 to 5.
    AddBox(room, {0, -0.5f, 0}, {10, 1, 10});
    AddBox(room, {-1, 1, 0}, {8, 2, 0.4f});
    agent = &SceneObject::Create("agent").AddComponent<WalkAgent>();
    agent->speed = 2;
    // Building is a task that goes on over time, so the tests may start only once IsBuilt()
    // reports its end.
    StartTask(*surface, surface->Build());
    EXPECT_TRUE(WaitFor([&] { return surface->IsBuilt(); }));
  }
  static void AddBox(SceneObject& room, Vector3 center, Vector3 size) {
    SceneObject& box = SceneObject::Create("box", &room);
    box.GetTransform().SetPosition(center);
    box.AddComponent<BoxCollider>().SetSize(size);
  }
  Vector3 Position() const { return agent->GetTransform().GetPosition(); }

  WalkSurface* surface;
  WalkAgent* agent;
};

TEST_F(WalkTest, FindsTheNearestPoint) {
  struct Case {
    Vector3 point;
    float distance;
    std::optional<Vector3> expected;
  };
  // The surface ends 0.3 before the floor does, at 4.7 instead of 5. From x = 7 that is 2.3 away,
  // within a distance of 3 but not of 1. The last point lies inside the wall, whose face at z =
  // 0.2 plus the same 0.3 gives 0.5.
  for (const Case& c : std::vector<Case>{
           {{2, 0.1f, 3}, 1, Vector3(2, 0, 3)},
           {{7, 0, 3}, 3, Vector3(4.7f, 0, 3)},  // as near to the edge as the body allows
           {{7, 0, 3}, 1, std::nullopt},
           {{0, 0, 0.1f}, 1, Vector3(0, 0, 0.5f)},
       }) {
    const std::optional<Vector3> found = surface->FindNearest(c.point, c.distance);
    ASSERT_EQ(found.has_value(), c.expected.has_value()) << c.point.x;
    if (found) {
      EXPECT_NEAR(glm::length(*found - *c.expected), 0, 0.2) << c.point.x;
    }
  }
}

// A damaged home may contain such a position.
TEST_F(WalkTest, ExtremeDistanceLeavesNoSurface) {
  AddBox(surface->GetObject(), {2e9f, 0, 0}, {1, 1, 1});
  StartTask(*surface, surface->Build());
  // The fixture's surface had a point here, so finding none shows that the new build has replaced
  // it with nothing.
  EXPECT_TRUE(WaitFor([&] { return !surface->FindNearest({2, 0, 3}, 1); }));
}

TEST_F(WalkTest, AgentsWalkAroundWallsToTheirGoal) {
  agent->GetTransform().SetPosition({-3, 0, -3});
  agent->SetDestination({-3, 0, 3});
  // The path is not there at once: it is computed during the next frame, and only then is the
  // remaining distance meaningful.
  EXPECT_TRUE(agent->IsPathPending());
  RunFrames(1);
  EXPECT_FALSE(agent->IsPathPending());
  const float length = agent->GetRemainingDistance();
  // The straight line would be 6 long. Each leg to the end of the wall is about 6.3 across and 2.5
  // to 3 deep, so nearly 7, and two of them plus the way past the wall make a little over 14.
  EXPECT_GT(length, 14);  // around the end of the wall, at x = 3.3
  EXPECT_LT(length, 16);
  float farthest = 0;
  // At most 15 seconds, in which the agent could walk 30 units, about twice the path.
  for (int i = 0; i < 60 && agent->HasPath(); ++i) {
    Run(0.25);
    farthest = std::max(farthest, Position().x);
    // While the agent is level with the wall, it must be in the gap beyond x = 3.
    EXPECT_FALSE(Position().x < 3 && std::abs(Position().z) < 0.2f);
  }
  EXPECT_GT(farthest, 3);
  EXPECT_FALSE(agent->HasPath());
  EXPECT_EQ(agent->GetRemainingDistance(), 0);
  EXPECT_NEAR(glm::length(Position() - Vector3(-3, 0, 3)), 0, 0.15);
  // The last leg leads from the gap back to the left, about (-6.3, 2.5) in x and z, whose
  // direction has x = -0.93.
  EXPECT_LT(agent->GetTransform().GetForward().x, -0.9f);
}

TEST_F(WalkTest, CanBeStoppedAndIgnoresPositionsOffSurface) {
  agent->GetTransform().SetPosition({-3, 0, -3});
  // The agent halts 1 before its goal at x = 1, so at x = 0. After one second it has come from -3
  // to -1.
  agent->stoppingDistance = 1;
  agent->SetDestination({1, 0, -3});
  Run(1);
  EXPECT_NEAR(Position().x, -1, 0.1);
  // Stopping only pauses: the path remains, and the agent continues on it once the flag is
  // cleared.
  agent->isStopped = true;
  Run(1);
  EXPECT_NEAR(Position().x, -1, 0.1);
  EXPECT_TRUE(agent->HasPath());
  agent->isStopped = false;
  Run(2);
  EXPECT_NEAR(Position().x, 0, 0.1);
  EXPECT_FALSE(agent->HasPath());

  agent->SetDestination({4, 0, -3});
  Run(0.1);
  // A disabled agent leaves the transform alone, so the new position must stay although a path was
  // under way.
  agent->SetEnabled(false);
  agent->GetTransform().SetPosition({9, 9, 9});
  Run(1);
  EXPECT_EQ(Position(), Vector3(9));
  agent->SetEnabled(true);
  agent->SetDestination({0, 0, 3});  // no path starts outside the surface
  Run(1);
  EXPECT_EQ(Position(), Vector3(9));
}

}  // namespace
}  // namespace racer::engine
