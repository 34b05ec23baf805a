/*
 * Tests a list that creates rows just for the visible part of its items and binds them again while
 * it scrolls. The fixture builds a list from a template and connects callbacks that count or
 * record what the list does. The items live in the fixture, and the list knows only their number,
 * so a test changes `items` first and then tells the list. Expected positions follow from the
 * height of the view, 600, and from the rows and gaps.
 */
#include "engine/widgets/list_view.h"

#include <gmock/gmock.h>

#include <numeric>

#include "engine/text/text.h"
#include "engine/ui/canvas.h"
#include "support/widget_test.h"

namespace racer::engine {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

// A view of 400 x 600 units on rows of 100, with gaps of 10. Each row shows its item, a number.
class ListViewTest : public test::WidgetTest {
 public:
  // Receives the index of an item, but shows the value stored there. After an insertion the two
  // differ, and that is how the tests see which item a row is bound to.
  void ShowItem(SceneObject& row, int item) {
    row.GetComponentInChildren<Text>()->SetText(std::to_string(items.at(item)));
    ++binds;
  }
  void CountRow(SceneObject&) { ++made; }
  // Serves both the pull and the page events. Each test that reads `received` triggers just one of
  // the two kinds.
  void Record(int value) { received.push_back(value); }
  // Every tenth item is a header.
  int PickTemplate(int item) { return item % 10 == 0 ? 1 : 0; }

 protected:
  // Builds the list and connects it, and fills `items` with 0 to count - 1. It does not set the
  // count, so there are no rows until the test calls `SetCount`.
  ListView& Open(int count, const std::string& settings, const std::string& rows = R"(
      <Object name="row" rect="top-stretch 100"><Text/></Object>)") {
    Show(R"(<Object name="list" rect="bottom-left 400x600"><Shape/><ScrollView content="content"/>
              <ListView )" +
         settings + R"(/><Object name="content" rect="top-stretch 100">)" + rows +
         "</Object></Object>");
    list = &Find<ListView>("list");
    list->bind = Bind<&ListViewTest::ShowItem>(this);
    list->rowMade += Bind<&ListViewTest::CountRow>(this);
    list->GetScroll().pulled += Bind<&ListViewTest::Record>(this);
    list->turned += Bind<&ListViewTest::Record>(this);
    items.resize(count);
    std::iota(items.begin(), items.end(), 0);
    return *list;
  }
  std::vector<std::string> GetTexts() const {
    std::vector<std::string> texts;
    for (const ListView::Row& row : list->GetRows()) {
      texts.push_back(row.object->GetComponentInChildren<Text>()->GetText());
    }
    return texts;
  }
  // Returns the row's pivot in canvas units. The canvas is centered on the world's origin.
  static Vector2 GetPlace(const SceneObject& row) {
    return Vector2(row.GetRect()->GetPosition()) * 100.0f + Canvas::ReferenceSize * 0.5f;
  }
  // Moves in five equal steps and leaves the finger down, so a test can look at the list in
  // mid-drag and must call `Release` itself.
  void Drag(Vector2 from, Vector2 to) {
    Press(from);
    for (int i = 1; i <= 5; ++i) MoveTo(from + (to - from) * (i / 5.0f));
  }

  Ref<ListView> list;
  std::vector<int> items, received;
  int binds = 0, made = 0;
};

const std::string Rows = R"(spacing="10")";

TEST_F(ListViewTest, CreatesOnlyVisibleRowsAndReusesThem) {
  Open(1000, Rows).SetCount(1000);
  // Rows start every 110 units. Row 5 starts at 550 and is still partly visible in a view of 600,
  // row 6 would start at 660.
  EXPECT_THAT(GetTexts(), ElementsAre("0", "1", "2", "3", "4", "5"));
  // There is no gap after the last row.
  EXPECT_EQ(Find<RectTransform>("content").GetHeight(), 1000 * 110 - 10);
  for (const float place : {0.7f, 0.2f, 0.0f}) {
    list->GetScroll().SetVerticalPosition(place);
    Run(0);
  }
  // At the end, the last row starts at 600 - 100 = 500. Row 994 is five steps of 110 higher, at
  // -50, so half of it is still visible.
  EXPECT_EQ(list->GetFirstVisible(), 994);
  EXPECT_EQ(list->GetLastVisible(), 999);
  // A view of 600 can touch at most seven rows of this size at once, so more would mean that rows
  // are not reused.
  EXPECT_LE(made, 7);
  EXPECT_EQ(list->FindRow(0), nullptr);
  EXPECT_FLOAT_EQ(list->GetStart(999), 500);
  // The item is exactly at the view's upper edge, and the others follow in order.
  list->JumpTo(500);
  // The view sits at the bottom of the canvas, which puts its upper edge at 600. Item 501 is one
  // step lower.
  EXPECT_NEAR(GetPlace(*list->FindRow(501)).y, 600 - 110, 0.01);
  EXPECT_EQ(list->FindRow(501)->GetRect()->GetWidth(), 400);
}

TEST_F(ListViewTest, IsEmptyUntilItHasItems) {
  Open(0, Rows);
  Run(0);
  // The row in the markup is just a template and must not show up as a row itself.
  EXPECT_FALSE(Find<RectTransform>("row").GetObject().IsActiveInHierarchy());
  list->SetCount(0);
  EXPECT_THAT(GetTexts(), IsEmpty());
}

TEST_F(ListViewTest, ChangesRebindOnlyVisibleRows) {
  Open(100, Rows).SetCount(100);
  binds = 0;
  items[3] = 33;
  list->Refresh(3);
  // Item 50 is not visible, so this binds nothing and the count stays at 1.
  list->Refresh(50);
  EXPECT_EQ(binds, 1);
  EXPECT_EQ(GetTexts()[3], "33");

  list->JumpTo(50);
  items.insert(items.begin(), {-2, -1});
  // With `true`, the visible rows stay where they are. The item at the top is still "50", though
  // its index is now 52.
  list->Insert(0, 2, true);
  EXPECT_EQ(GetTexts().front(), "50");
  EXPECT_EQ(list->GetFirstVisible(), 52);
  items.insert(items.begin(), -3);
  // Without it, the scroll position stays and the items move. Index 52 now holds "49".
  list->Insert(0, 1);
  EXPECT_EQ(GetTexts().front(), "49");
  items.erase(items.begin() + 53, items.begin() + 55);
  // Takes out "50" and "51", right below the first row.
  list->Remove(53, 2);
  EXPECT_THAT(GetTexts(), ElementsAre("49", "52", "53", "54", "55", "56"));

  // With fewer items, the list keeps its position as far as possible.
  items.resize(10);
  list->SetCount(10, true);
  // Ten items are 1090 units long, so the list can scroll by 490 at most, and the last one starts
  // at 990 - 490 = 500.
  EXPECT_EQ(list->GetLastVisible(), 9);
  EXPECT_FLOAT_EQ(list->GetStart(9), 500);
  items.clear();
  list->SetCount(0);
  EXPECT_THAT(GetTexts(), IsEmpty());

  // If the list opens at its end, the rows at the start are never bound.
  items.resize(100);
  std::iota(items.begin(), items.end(), 0);
  binds = 0;
  // The two ones align the end of the item with the end of the view.
  list->SetCountAt(100, 99, 1, 1);
  EXPECT_THAT(GetTexts(), ElementsAre("94", "95", "96", "97", "98", "99"));
  EXPECT_EQ(binds, 6);
}

TEST_F(ListViewTest, MeasuringRowsDoesNotMoveVisibleOnes) {
  // The rows turn out to be 150 high. Until they are measured, the list assumes 100.
  Open(200, R"(templates="row" measures="true")", R"(
      <Object name="row" rect="top-stretch 100"><VerticalLayout controlsHeight="true" controlsWidth="true"/>
        <Object name="words"><Text/><LayoutElement preferredHeight="150"/></Object>
      </Object>)");
  list->SetCount(200);
  // Four rows of 150 fill the view. Item 100 has not been shown yet, so its length is still the
  // assumed one.
  EXPECT_EQ(GetTexts().size(), 4u);
  EXPECT_EQ(list->GetLength(0), 150);
  EXPECT_EQ(list->GetLength(100), 100);

  // While the finger scrolls to the rows above, they turn out to be longer than assumed.
  list->JumpTo(100);
  EXPECT_FLOAT_EQ(list->GetStart(100), 0);
  Drag({200, 300}, {200, 100});
  const float start = list->GetStart(100);
  EXPECT_GT(start, 100);
  // Each row measured above adds 50 units to the assumed length. These must not appear here, so
  // the item stays below the 200 units that the finger moved.
  EXPECT_LT(start, 200);
  EXPECT_EQ(list->GetLength(99), 150);
  Release({200, 100});

  list->JumpTo(150, 1, 1);
  // The end of the item is at the end of the view: 600 - 150 = 450.
  EXPECT_FLOAT_EQ(list->GetStart(150), 450);
}

TEST_F(ListViewTest, GridHeadersHaveTheirOwnLine) {
  Open(30, R"(templates="cell,header" columns="3" spacing="10" padding="0,20,0,0")", R"(
      <Object name="cell" rect="center 100x100"><Text/></Object>
      <Object name="header" rect="top-stretch 40"><Text/></Object>)");
  // Has to be set before `SetCount`, which already lays out the items.
  list->pickTemplate = Bind<&ListViewTest::PickTemplate>(this);
  list->SetCount(30);
  EXPECT_FLOAT_EQ(list->GetStart(0), 20);
  // The header covers 20 to 60, then comes a gap of 10. Three lines of cells follow at 70, 180 and
  // 290, which puts the next header, item 10, at 400.
  EXPECT_FLOAT_EQ(list->GetStart(1), 70);
  EXPECT_FLOAT_EQ(list->GetStart(3), 70);
  EXPECT_FLOAT_EQ(list->GetStart(4), 180);
  EXPECT_FLOAT_EQ(list->GetStart(10), 400);
  EXPECT_EQ(list->FindRow(0)->GetRect()->GetWidth(), 400);
  // Three cells and two gaps are 320 wide and centered in 400. The centers of the columns are thus
  // at 90, 200 and 310.
  EXPECT_NEAR(GetPlace(*list->FindRow(2)).x, 200, 0.01);
  EXPECT_NEAR(GetPlace(*list->FindRow(6)).x, 310, 0.01);
}

TEST_F(ListViewTest, ScrollsSmoothlyToAnItem) {
  Open(100, Rows).SetCount(100);
  bool isThere = false;
  list->ScrollTo(50, 0.5f, 0.5f, 0.5f).OnComplete([&] { isThere = true; });
  Run(0.25);
  EXPECT_TRUE(list->IsScrolling());
  EXPECT_GT(list->GetFirstVisible(), 10);
  EXPECT_FALSE(isThere);
  Run(0.3);
  EXPECT_TRUE(isThere);
  // The middle of the item is in the middle of the view: 300 - 50 = 250.
  EXPECT_NEAR(list->GetStart(50), 250, 0.1);
  // The list cannot scroll beyond its end.
  list->JumpTo(99);
  EXPECT_FLOAT_EQ(list->GetStart(99), 500);
}

TEST_F(ListViewTest, ReportsWhichEndWasPulled) {
  Open(100, Rows).SetCount(100);
  list->GetScroll().pullDistance = 60;
  Drag({200, 500}, {200, 300});
  // A pull is not reported before the finger is lifted.
  EXPECT_THAT(received, IsEmpty());
  Release({200, 300});
  EXPECT_THAT(received, ElementsAre(1));
  Run(1);
  list->JumpTo(99);
  Drag({200, 300}, {200, 500});
  Release({200, 500});
  Run(1);
  // At 40 units, this pull stays below the distance of 60 and is not reported.
  Drag({200, 300}, {200, 340});
  Release({200, 340});
  EXPECT_THAT(received, ElementsAre(1, -1));
}

TEST_F(ListViewTest, CarouselTurnsOnePagePerSwipe) {
  // This list is horizontal and has its own markup, so the test connects the callbacks itself
  // instead of calling `Open`.
  Show(R"(<Object name="list" rect="bottom-left 400x600"><Shape/>
            <ScrollView content="content" horizontal="true" vertical="false"/>
            <ListView templates="page" snaps="true"/>
            <Object name="content" rect="left-stretch 400"><Object name="page" rect="left-stretch 400"><Text/></Object></Object>
          </Object>)");
  list = &Find<ListView>("list");
  list->bind = Bind<&ListViewTest::ShowItem>(this);
  list->turned += Bind<&ListViewTest::Record>(this);
  items = {0, 1, 2, 3, 4};
  list->SetCount(5);
  Drag({300, 300}, {200, 300});
  // The swipe covers only a quarter of the page, but it is released while moving, which is enough
  // to turn the page.
  Release({200, 300});
  Run(0.5);
  EXPECT_NEAR(list->GetStart(1), 0, 0.1);
  // A drag that is slow and too short does not turn the page.
  Drag({300, 300}, {200, 300});
  // Holding the finger still for a second takes the speed out of the drag.
  Run(1);
  Release({200, 300});
  Run(0.5);
  EXPECT_NEAR(list->GetStart(1), 0, 0.1);
  EXPECT_THAT(received, ElementsAre(1));
  EXPECT_THAT(GetTexts(), ElementsAre("1"));
}

}  // namespace
}  // namespace racer::engine
