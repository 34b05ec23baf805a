/*
 * Exercises pull-to-refresh, a search bar, attribute formatting and redirects. The widget tests
 * build a scene from markup, look up components by name and drive them with touches or direct
 * calls. Callbacks and the redirect handler write into recorders that the checks read afterwards,
 * so both the number and the order of calls matter.
 */
#include "support/widget_test.h"
#include "ui/redirect/redirect_manager.h"
#include "ui/toolkit/param_data_util.h"
#include "ui/widgets/scroll_rect_refresh.h"
#include "ui/widgets/search_bar.h"

namespace racer::ui {
namespace {

using namespace engine;

class ControlsTest : public test::WidgetTest {};

struct Pulls : Tracked {
  void OnRefresh() { ++refreshes; }
  // Keeps only the latest value, so after a release it must have been set back to false by the
  // widget itself.
  void OnDisplay(bool isShown) { isArmed = isShown; }
  int refreshes = 0;
  bool isArmed = false;
};

TEST_F(ControlsTest, PullingScrollViewFarRefreshesIt) {
  Show(R"(<Object name="list" rect="stretch"><Shape/><ScrollRectRefresh elastic="true"/>
            <Object name="content" rect="top-stretch 1920"/></Object>)");
  ScrollRectRefresh& list = Find<ScrollRectRefresh>("list");
  Pulls pulls;
  list.RefreshCallback += Bind<&Pulls::OnRefresh>(&pulls);
  list.DisplayCallback += Bind<&Pulls::OnDisplay>(&pulls);
  // Steps are offsets from y = 830. A pull of 200 does not arm the refresh and 400 does, but once
  // armed it stays so on the way back at 200 and is dropped only at 0. The refresh itself comes on
  // release, if still armed then.
  const struct {
    std::vector<float> way;
    bool isArmed;
    int refreshes;
  } cases[] = {{{200}, false, 0},
               {{400}, true, 1},
               {{400, 200}, true, 1},
               {{400, 0}, false, 0},
               {{-400}, false, 0}};
  for (const auto& one : cases) {
    pulls.refreshes = 0;
    Press({500, 800});
    MoveTo({500, 801});
    MoveTo({500, 830});
    for (const float step : one.way) MoveTo({500, 830 + step});
    EXPECT_EQ(pulls.isArmed, one.isArmed);
    Release({500, 830 + one.way.back()});
    EXPECT_EQ(pulls.refreshes, one.refreshes) << one.way.front();
    EXPECT_FALSE(pulls.isArmed);
    // Time passes before the next press, so that each case starts from a list at rest.
    Run(2);
  }
}

TEST_F(ControlsTest, ClearingFieldCancelsSearch) {
  Show(R"(<Use template="Controls/SearchBar" name="bar"/>)");
  SearchBar& bar = Find<SearchBar>("bar");
  TextInput& input = Find<TextInput>("input");
  std::string calls;
  bar.onSearchAction = [&](const std::string& text) { calls += "search " + text + " "; };
  bar.onCancelAction = [&] { calls += "cancel "; };
  bar.Init();
  const AnimatedButton& button = Find<AnimatedButton>("searchButton");
  EXPECT_FALSE(button.IsInteractable());
  input.SetText("Pip");
  EXPECT_TRUE(button.IsInteractable());
  bar.OnCancelSearchClick();
  EXPECT_EQ(calls, "");
  input.SetText("Pip");
  bar.OnSearchClick();
  bar.OnCancelSearchClick();
  input.SetText("Vivi");
  bar.OnSearchClick();
  bar.Clear();
  // Only the cancel after a search is reported: the one before the first search adds nothing, and
  // neither does Clear, although it hides the cancel button.
  EXPECT_EQ(calls, "search Pip cancel search Vivi ");
  EXPECT_FALSE(Find<RectTransform>("cancelSearchButton").GetObject().IsActive());
}

TEST_F(ControlsTest, FormatsAttributesAsPercentOrNumber) {
  // Values count ten-thousandths, so 1500 is 0.15 or 15%. Without a format type the plain fraction
  // is printed, as with 12345.
  EXPECT_EQ(ParamDataUtil::FormatToText({1500, {}, net::ParamFormatType::Percent}), "15%");
  EXPECT_EQ(ParamDataUtil::FormatToText({5300, {}, net::ParamFormatType::Percent}), "53%");
  EXPECT_EQ(ParamDataUtil::FormatToText({35, {}, net::ParamFormatType::Percent}), "0.35%");
  EXPECT_EQ(ParamDataUtil::FormatToText({12345}), "1.2345");
}

struct ShopPage : IRedirectData {
  int page = 0;
  BOOST_DESCRIBE_CLASS(ShopPage, (), (page), (), ())
};

class ShopRedirect : public RedirectBase {
 public:
  // The overrides hide the base class's overloads, so the template has to be called by its
  // qualified name. The parsed payload comes back through the pointer overload below.
  void DoRedirect(const std::string& data) override { RedirectBase::DoRedirect<ShopPage>(data); }
  void DoRedirect(const IRedirectData* data) override {
    const auto* page = dynamic_cast<const ShopPage*>(data);
    // Records -1 for null or another payload type, which keeps it apart from a ShopPage with its
    // default page 0.
    pages.push_back(page ? page->page : -1);
  }
  std::vector<int> pages;
};

TEST_F(ControlsTest, RedirectsReachTheirHandlerWithPayload) {
  RedirectManager redirects;
  const auto shop = std::make_shared<ShopRedirect>();
  redirects.Register(RedirectType::Shop, shop);
  redirects.DoRedirect(RedirectType::Shop, "");
  redirects.DoRedirect(RedirectType::Shop, R"({"page":3})");
  redirects.DoRedirect(RedirectType::Shop);
  redirects.DoRedirect(RedirectType::Home, "");
  EXPECT_THROW(redirects.DoRedirect(RedirectType::Shop, "{page"), std::invalid_argument);
  redirects.Dispose();
  redirects.DoRedirect(RedirectType::Shop);
  // Three of the six calls arrive. Home has no handler, the malformed JSON throws before the
  // handler is reached, and Dispose drops the registration.
  EXPECT_EQ(shop->pages, (std::vector<int>{-1, 3, -1}));
}

}  // namespace
}  // namespace racer::ui
