/*
 * Checks how layout components place and size the children of a group of 300 x 200, and how sizes
 * are derived from several elements on one object. The tests add components and children, let the
 * layout run and compare the areas from GetPlaces with lists worked out by hand. The layout runs
 * either at once through RebuildLayout or with the next frame through Run(0), which must notice
 * changes without being told. Wanted sizes are queried directly and need neither.
 */
#include "engine/ui/layout.h"

#include <gmock/gmock.h>

#include "engine/ui/canvas.h"
#include "engine/ui/fitters.h"
#include "engine/ui/layout_element.h"
#include "engine/ui/layout_groups.h"
#include "support/engine_test.h"

namespace racer::engine {

// Makes failed comparisons readable. It stays outside the unnamed namespace, because GoogleTest
// finds it by argument-dependent lookup in the namespace of the type.
void PrintTo(const Rect& r, std::ostream* out) {
  *out << fmt::format("{} {} {}x{}", r.x, r.y, r.width, r.height);
}

namespace {

using testing::ElementsAre;

class LayoutTest : public test::EngineTest {
 protected:
  LayoutTest() {
    canvas = &SceneObject::CreateRect("canvas");
    canvas->AddComponent<Canvas>();
    group = &Add(canvas.Get(), {300, 200});
  }
  static SceneObject& Add(SceneObject* parent, Vector2 size) {
    SceneObject& object = SceneObject::CreateRect("element", parent);
    object.GetRect()->SetSizeDelta(size);
    return object;
  }
  SceneObject& Add(Vector2 size) { return Add(group.Get(), size); }

  // Returns the areas of the children, measured from the group's upper left corner.
  std::vector<Rect> GetPlaces() const {
    // Local rectangles are relative to the pivot and their y axis points up. The top of the child
    // is therefore subtracted from the top of the group to get a y that grows downward. The scale
    // of the group is left out, so a shrunk row still reports its full sizes.
    std::vector<Rect> places;
    const Rect area = group->GetRect()->GetLocalRect();
    for (const SceneObject* child : group->GetChildren()) {
      const auto* element = child->GetComponent<LayoutElement>();
      if (element && element->IgnoresLayout()) continue;
      const Rect own = child->GetRect()->GetLocalRect();
      const Vector3 at = child->GetTransform().GetLocalPosition();
      places.push_back({at.x + own.x - area.x, area.y + area.height - at.y - own.y - own.height,
                        own.width, own.height});
    }
    return places;
  }

  Ref<SceneObject> canvas, group;
};

TEST_F(LayoutTest, RowsKeepOrControlTheSizesOfTheirChildren) {
  HorizontalLayout& row = group->AddComponent<HorizontalLayout>();
  row.SetSpacing(10);
  // The order is left, top, right, bottom, as the centered row below shows: 20 + (260 - 110) / 2 =
  // 95 and 5 + (180 - 40) / 2 = 75.
  row.SetPadding({20, 5, 20, 15});
  Add({50, 40});
  LayoutElement& second = Add({50, 40}).AddComponent<LayoutElement>();
  second.SetMinWidth(30);
  second.SetPreferredWidth(80);
  second.SetPreferredHeight(60);
  LayoutElement& outsider = Add({999, 999}).AddComponent<LayoutElement>();
  outsider.SetIgnoresLayout(true);
  const Vector2 outside = outsider.GetRect().GetAnchoredPosition();
  RebuildLayout(*group->GetRect());
  // Sizes are not controlled yet, so the wishes of the second child have no effect. It starts at
  // 20 + 50 + 10 = 80.
  EXPECT_THAT(GetPlaces(), ElementsAre(Rect{20, 5, 50, 40}, Rect{80, 5, 50, 40}));
  row.SetAlignment(ChildAlignment::Center);
  Run(0);
  EXPECT_THAT(GetPlaces(), ElementsAre(Rect{95, 75, 50, 40}, Rect{155, 75, 50, 40}));
  row.SetAlignment(ChildAlignment::TopLeft);
  row.SetControlsWidth(true);
  row.SetControlsHeight(true);
  Run(0);
  // The first child has no layout element, so its controlled size is 0. The spacing after it
  // remains, which puts the second child at 30.
  EXPECT_THAT(GetPlaces(), ElementsAre(Rect{20, 5, 0, 0}, Rect{30, 5, 80, 60}));
  // Flexible children get the remaining width, even if they prefer more.
  second.SetFlexibleWidth(1);
  Run(0);
  EXPECT_THAT(GetPlaces(), ElementsAre(Rect{20, 5, 0, 0}, Rect{30, 5, 250, 60}));
  // The padding leaves 60 and the spacing 50. That is less than the preferred 80 but above the
  // minimum of 30, so the child gets 50.
  group->GetRect()->SetWidth(100);
  Run(0);
  EXPECT_THAT(GetPlaces(), ElementsAre(Rect{20, 5, 0, 0}, Rect{30, 5, 50, 60}));
  EXPECT_EQ(outsider.GetRect().GetAnchoredPosition(), outside);
}

TEST_F(LayoutTest, RowsThatAreTooLongShrink) {
  group->AddComponent<HorizontalLayout>().SetShrinks(true);
  SceneObject& first = Add({200, 40});
  Add({400, 40});
  Run(0);
  // Half as large, the row exactly fills the group.
  EXPECT_EQ(group->GetTransform().GetLocalScale().x, 0.5f);
  // These are sizes before scaling: the row of 600 is centered on the group of 300 and starts at
  // (300 - 600) / 2 = -150.
  EXPECT_THAT(GetPlaces(), ElementsAre(Rect{-150, 0, 200, 40}, Rect{50, 0, 400, 40}));
  Destroy(&first);
  // Now 400 fits into 500. The scale returns to 1 and does not rise further to fill the group.
  group->GetRect()->SetWidth(500);
  Run(0);
  EXPECT_EQ(group->GetTransform().GetLocalScale().x, 1);
  EXPECT_THAT(GetPlaces(), ElementsAre(Rect{0, 0, 400, 40}));
}

TEST_F(LayoutTest, ColumnGrowsWithItsContentImmediately) {
  group->AddComponent<VerticalLayout>().SetSpacing(10);
  group->AddComponent<SizeToContent>().SetHeight(Fit::Preferred);
  SceneObject& first = Add({100, 40});
  RebuildLayout(*group->GetRect());
  EXPECT_EQ(group->GetRect()->GetHeight(), 40);
  Add({100, 60});
  RebuildLayout(*group->GetRect());
  // The two heights and one spacing: 40 + 10 + 60.
  EXPECT_EQ(group->GetRect()->GetHeight(), 110);

  // Resized, hidden and destroyed children are noticed without a call, also by outer groups.
  SceneObject& outer = Add(canvas.Get(), {300, 300});
  outer.AddComponent<VerticalLayout>().SetAlignment(ChildAlignment::BottomLeft);
  group->SetParent(&outer, false);
  first.GetRect()->SetHeight(100);
  Run(0);
  EXPECT_EQ(group->GetRect()->GetHeight(), 170);
  // At the bottom of the outer group of 300, the column spans 130 to 300 from the top, with its
  // center at 215. With the old height of 110 it would be at 245, so the outer group must be
  // arranged after the inner one has grown.
  EXPECT_EQ(group->GetRect()->GetAnchoredPosition().y, -215);
  first.SetActive(false);
  Run(0);
  // A hidden child takes up neither its height nor the spacing.
  EXPECT_EQ(group->GetRect()->GetHeight(), 60);
  // The hidden child is still in the list at index 0, so index 1 is the visible one.
  Destroy(group->GetChildren()[1]);
  Run(0);
  EXPECT_EQ(group->GetRect()->GetHeight(), 0);
}

TEST_F(LayoutTest, GridsFillRowByRow) {
  GridLayout& grid = group->AddComponent<GridLayout>();
  grid.SetCellSize({90, 50});
  // Three cells take 3 * 90 + 2 * 10 = 290 of the 300 units, so the fourth one starts a new row at
  // 50 + 20 = 70. The children's own size of 1 x 1 is replaced.
  grid.SetSpacing({10, 20});
  for (int i = 0; i < 4; ++i) Add({1, 1});
  Run(0);
  EXPECT_THAT(GetPlaces(), ElementsAre(Rect{0, 0, 90, 50}, Rect{100, 0, 90, 50},
                                       Rect{200, 0, 90, 50}, Rect{0, 70, 90, 50}));
  grid.SetConstraint(GridConstraint::FixedColumnCount);
  grid.SetConstraintCount(2);
  // Two columns are 190 wide, and centering them starts the row at (300 - 190) / 2 = 55.
  grid.SetAlignment(ChildAlignment::Top);
  Run(0);
  EXPECT_THAT(GetPlaces(), ElementsAre(Rect{55, 0, 90, 50}, Rect{155, 0, 90, 50},
                                       Rect{55, 70, 90, 50}, Rect{155, 70, 90, 50}));
  EXPECT_EQ(GetPreferredWidth(*group->GetRect()), 190);
  EXPECT_EQ(GetPreferredHeight(*group->GetRect()), 120);
}

// Limits the preferred size of its object to 300. Does not count itself when it asks for that size.
class Cap : public LayoutElement {
 public:
  WantedSize GetWantedSize(Axis axis) const override {
    // GetLayoutSize asks the elements of this object again, including this one. The flag ends that
    // recursion with an empty wish.
    if (isAsking) return {};
    isAsking = true;
    const float wanted = GetLayoutSize(GetRect(), axis).preferred;
    isAsking = false;
    return {.preferred = std::min(wanted, 300.0f)};
  }
  // While asking, the priority drops below the others so that their sizes count. Otherwise it is
  // higher, so that the limited size wins.
  int GetLayoutPriority() const override { return isAsking ? -1 : 5; }

 private:
  // Mutable because the const query above has to set it for the duration of the call.
  mutable bool isAsking = false;
};

TEST_F(LayoutTest, SizeComesFromTheHighestPriority) {
  SceneObject& object = Add({10, 10});
  LayoutElement& low = object.AddComponent<LayoutElement>();
  LayoutElement& equal = object.AddComponent<LayoutElement>();
  low.SetPreferredWidth(500);
  equal.SetPreferredWidth(400);
  equal.SetMinHeight(70);
  const RectTransform& rect = *object.GetRect();
  // At equal priority, the larger wish wins.
  EXPECT_EQ(GetPreferredWidth(rect), 500);
  // No preferred height is set, but the preferred size is never less than the minimum.
  EXPECT_EQ(GetPreferredHeight(rect), 70);
  object.AddComponent<Cap>();
  EXPECT_EQ(GetPreferredWidth(rect), 300);
  low.SetPreferredWidth(200);
  // A negative value withdraws the wish. The 200 that remains is below the limit of 300 and passes
  // unchanged.
  equal.SetPreferredWidth(-1);
  EXPECT_EQ(GetPreferredWidth(rect), 200);
}

TEST_F(LayoutTest, KeepsAspectRatioInParent) {
  struct Case {
    AspectMode mode;
    Vector2 size;
  };
  SceneObject& child = Add({100, 50});
  KeepAspect& keep = child.AddComponent<KeepAspect>();
  keep.SetAspect(2);
  // The first mode comes first because it relies on the original width of 100, which the later
  // modes replace. In a group of 300 x 200, the ratio of 2 fits inside as 300 x 150 and needs 400
  // x 200 to cover it.
  for (const Case& c :
       {Case{AspectMode::HeightFollowsWidth, {100, 50}}, Case{AspectMode::FitsInside, {300, 150}},
        Case{AspectMode::Covers, {400, 200}}}) {
    keep.SetMode(c.mode);
    Run(0);
    EXPECT_EQ(child.GetRect()->GetSize(), c.size);
  }
  // Only the parent changes here, and the child must follow: covering 100 x 100 takes 200 x 100.
  group->GetRect()->SetSize({100, 100});
  Run(0);
  EXPECT_EQ(child.GetRect()->GetSize(), Vector2(200, 100));
}

}  // namespace
}  // namespace racer::engine
