/*
 * Covers two kinds of tab bar. TabButtonHub switches the contents that belong to its tabs by
 * changing their alpha, while TabBarController creates pages on demand, enters and leaves them and
 * slides between them. For the second, NumberPage logs its life cycle into a shared list, and
 * SlidingTabsTest builds five such pages before each test. The tests then compare that list and
 * the pages' visibility at chosen moments of a slide.
 */
#include <gmock/gmock.h>

#include "engine/ui/layout_groups.h"
#include "support/widget_test.h"
#include "ui/widgets/tab_bar_controller.h"
#include "ui/widgets/tab_button_hub.h"

namespace racer::ui {
namespace {

using namespace engine;
using testing::ElementsAre;
using testing::IsEmpty;

class TabsTest : public test::WidgetTest {};

TEST_F(TabsTest, SelectingShowsOneContentAndRaisesItsTab) {
  Show(R"xml(
    <Use template="kit/tabs" name="tabs" rect="top 1000x104" contents="first,second,third">
      <Use template="kit/tab" words="A" click="Select(0)"/>
      <Use template="kit/tab" words="B" click="Select(1)"/>
      <Use template="kit/tab" words="C" click="Select(2)"/>
    </Use>
    <Object name="first"><CanvasGroup/><TabContent/></Object>
    <Object name="second"><CanvasGroup/><TabContent/></Object>
    <Object name="third"><CanvasGroup/><TabContent/></Object>)xml");
  TabButtonHub& tabs = Find<TabButtonHub>("tabs");
  // Sums up the state as one word per tab, such as "tab1 -0 -0 " for the first tab raised with its
  // content at alpha 1. On the way it checks that style and selected text agree, and that a
  // content takes touches exactly when it is fully visible.
  const auto look = [&] {
    std::string shown;
    for (int i = 0; i < 3; ++i) {
      const CanvasGroup& group = *tabs.contents[i]->canvasGroup;
      const bool isUp = tabs.tabs[i]->bgImage->GetStyle() == "tabSelected";
      EXPECT_EQ(isUp, tabs.tabs[i]->selectText->GetAlpha() == 1);
      EXPECT_EQ(group.GetAlpha() == 1, group.blocksTouches);
      shown += fmt::format("{}{} ", isUp ? "tab" : "-", group.GetAlpha());
    }
    return shown;
  };
  EXPECT_EQ(tabs.GetSelectedIndex(), -1);
  tabs.Init();
  tabs.Select(0);
  EXPECT_EQ(look(), "tab1 -0 -0 ");
  // The bar lies at the top and x = 540 falls on the middle tab, whose click calls Select(1).
  Tap({540, 1870});
  EXPECT_EQ(look(), "-0 tab1 -0 ");
  EXPECT_EQ(tabs.GetSelectedIndex(), 1);
  tabs.Select(-1);
  EXPECT_EQ(look(), "-0 -0 -0 ");
  // Select(-1) lowers every tab and hides every content, but the index still names the last real
  // selection.
  EXPECT_EQ(tabs.GetSelectedIndex(), 1);
}

// Pages are created from markup and cannot be handed a recorder, so they share this list.
std::vector<std::string> events;

// The page type is ten times the number.
class NumberPage : public TabPageBase {
 public:
  int number = 0;
  // Differs from the page's position, so a test notices if type and index are mixed up.
  int GetPageType() const override { return number * 10; }
  void InitPage() override { events.push_back(fmt::format("make {}", number)); }
  void EnterPage(ITabPageCtx*) override { events.push_back(fmt::format("enter {}", number)); }
  void ExitPage() override { events.push_back(fmt::format("exit {}", number)); }

 private:
  BOOST_DESCRIBE_CLASS(NumberPage, (TabPageBase), (number), (), ())
};
RACER_COMPONENT(NumberPage);

class SlidingTabsTest : public TabsTest {
 protected:
  SlidingTabsTest() {
    // Must come before Show, since the default page is already made and entered while the fixture
    // is being built.
    events.clear();
    std::string buttons, pages, parameters;
    for (int i = 0; i < 5; ++i) {
      buttons += fmt::format(
          R"(<Object name="tab{}"><AnimTabButton iconImage="small" iconBigImage="big" iconBigBg="bg" titleText="title"/>
        <Object name="small"><Shape/></Object>
        <Object name="bg"><CanvasGroup/><Object name="big"><Shape/></Object></Object>
        <Object name="title"><Text/></Object></Object>)",
          i);
      pages += fmt::format(
          R"(<Object name="page{0}" active="false"><NumberPage number="{0}"/></Object>)", i);
      // Only item 2 gets "true" here, which makes page 2 the default.
      parameters += fmt::format(
          R"(<item tabButton="tab{0}" pageBasePre="page{0}" setAsDefaultPage="{1}"/>)", i, i == 2);
    }
    Show(buttons + pages + R"(
      <Object name="container" rect="left-stretch 1000" active="false"/>
      <Object name="view"><ScrollView content="content" horizontal="true" vertical="false"/><TabPagedScrollRect scrollRect="."/>
        <Object name="content" rect="left-stretch 5400"><HorizontalLayout/><SizeToContent width="Preferred"/></Object></Object>
      <Object name="bar"><TabBarController containerPre="container" scrollRect="view"><pageParams>)" +
         parameters + "</pageParams></TabBarController></Object>");
    bar = &Find<TabBarController>("bar");
  }
  // Hands over the events and leaves the list empty, so each check sees only what happened since
  // the last one.
  std::vector<std::string> Take() { return std::exchange(events, {}); }
  // The page must be known to the bar, because GetPage returns null for an unknown type and the
  // result is dereferenced.
  bool IsShown(int number) const { return bar->GetPage(number * 10)->GetObject().IsActive(); }

  Ref<TabBarController> bar;
};

TEST_F(SlidingTabsTest, CreatesNearbyPagesAndSlidesToSelectedOne) {
  // The default page is made first, then its neighbours, and only then is it entered. Pages 0 and
  // 4 are not made yet.
  EXPECT_THAT(Take(), ElementsAre("make 2", "make 1", "make 3", "enter 2"));
  EXPECT_TRUE(IsShown(2));
  EXPECT_FALSE(IsShown(1));
  bar->GetTabButton(4)->OnClick();
  // Enter and exit are reported at the click, not at the end of the slide, so page 2 has been left
  // but is still visible.
  EXPECT_THAT(Take(), ElementsAre("exit 2", "make 4", "enter 4"));
  EXPECT_TRUE(IsShown(2));
  Run(0.4);
  EXPECT_FALSE(IsShown(2));
  EXPECT_TRUE(IsShown(4));
  // Page 4 is the last of five, so the view stands at its right end.
  EXPECT_FLOAT_EQ(bar->scrollRect->scrollRect->GetHorizontalPosition(), 1);
  EXPECT_TRUE(bar->GetTabButton(4)->titleText->GetObject().IsActive());
  EXPECT_FALSE(bar->GetTabButton(2)->iconBigBg->GetObject().IsActive());

  // If another page is selected before the slide has ended, all pages on the way are hidden.
  bar->SelectPageByType(0, nullptr, true);
  // Short enough to fall within the slide from page 4 to page 0. Type 10 then redirects it to page
  // 1.
  Run(0.1);
  bar->SelectPageByType(10, nullptr, true);
  Run(0.4);
  EXPECT_FALSE(IsShown(4));
  EXPECT_FALSE(IsShown(0));
  EXPECT_TRUE(IsShown(1));
}

TEST_F(SlidingTabsTest, ReturnsToLastPage) {
  // Discards the events of the fixture's own start.
  Take();
  bar->ExitPage();
  EXPECT_EQ(bar->GetSelectedIndex(), -1);
  bar->EnterPage();
  // The page is entered again without a second "make", so leaving the bar keeps its pages.
  EXPECT_THAT(Take(), ElementsAre("exit 2", "enter 2"));
  EXPECT_EQ(bar->GetSelectedIndex(), 2);
  // No page has type 77, so the current page is neither left nor entered again.
  bar->SelectPageByType(77, nullptr, true);
  EXPECT_THAT(Take(), IsEmpty());
  EXPECT_EQ(bar->GetPage(77), nullptr);
}

}  // namespace
}  // namespace racer::ui
