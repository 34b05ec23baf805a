/*
 * Checks that a single sub scene is active at a time. A new stage activates itself and covers the
 * one before, and when the active stage is destroyed, the one it covered returns. The stages find
 * the manager through its static instance, so the fixture creates it first.
 */
#include "core/screen/sub_scene_base.h"
#include "support/engine_test.h"

namespace racer::core {
namespace {

class Stage : public SubSceneBase {
 public:
  SubSceneType GetSceneType() const override { return SubSceneType::Gacha; }
  engine::Camera* GetSceneCamera() const override { return nullptr; }

 private:
  BOOST_DESCRIBE_CLASS(Stage, (SubSceneBase), (), (), ())
};

class SubSceneTest : public test::EngineTest {
 protected:
  SubSceneTest() { engine::SceneObject::Create("manager").AddComponent<SubSceneManager>(); }
  static Stage& Make() { return engine::SceneObject::Create("stage").AddComponent<Stage>(); }
  static SubSceneManager& Manager() { return *SubSceneManager::Instance(); }
};

TEST_F(SubSceneTest, OnlyOneIsActiveAndCoveredOnesReturn) {
  Stage &a = Make(), &b = Make();
  const auto live = [&] { return std::pair(a.GetObject().IsActive(), b.GetObject().IsActive()); };
  // Nothing was activated by hand yet: creating `b` has covered `a`.
  EXPECT_EQ(live(), std::pair(false, true));
  Manager().ActivateScene(a);
  EXPECT_EQ(live(), std::pair(true, false));
  Manager().DeactivateScene(b);  // already covered by `a`
  EXPECT_EQ(live(), std::pair(true, false));

  // A scene that was activated twice must not remain after it is destroyed.
  Manager().ActivateScene(b);
  Manager().ActivateScene(a);
  Manager().ActivateScene(b);
  engine::Destroy(&b.GetObject());
  EXPECT_TRUE(a.GetObject().IsActive());
  Stage& c = Make();
  EXPECT_FALSE(a.GetObject().IsActive());
  // If an entry of the destroyed `b` were left, it would be next in line here instead of `a`.
  engine::Destroy(&c.GetObject());
  EXPECT_TRUE(a.GetObject().IsActive());
}

}  // namespace
}  // namespace racer::core
