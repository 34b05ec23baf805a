/*
 * Pushes server messages to the client services of a test player and checks what comes out:
 * requests, destinations and native calls. For ads, PopTip picks one from the synced list, hands
 * it to the redirect registered for its type and reports it; Redirects keeps the texts that
 * arrive.
 */
#include "core/dialog/common_msg_dialog.h"
#include "core/platform/desktop_native.h"
#include "core/platform/reg.h"
#include "progression/advert/ad_manager.h"
#include "progression/advert/advertise_mgr.h"
#include "support/player_test.h"

namespace racer::progression {
namespace {

using ui::RedirectType;

// Records the destinations.
struct Redirects : ui::RedirectBase {
  void DoRedirect(const std::string& text) override {
    // Makes ad 7 fail on the way: it is still reported, but its text never reaches `places`, and a
    // later pop must go on to ad 9.
    if (text == "broken") throw std::invalid_argument(text);
    places.push_back(text);
  }
  void DoRedirect(const ui::IRedirectData*) override {}
  bool IsOpen() const override { return isOpen; }
  std::vector<std::string> places;
  bool isOpen = true;
};

class PromotionsTest : public test::PlayerTest {};

TEST_F(PromotionsTest, PopUpByPriorityAndNotOverDialogs) {
  const auto redirects = std::make_shared<Redirects>();
  const auto registry = std::make_shared<ui::RedirectManager>();
  registry->Register(RedirectType::Shop, redirects);
  registry->Register(RedirectType::Home, std::make_shared<Redirects>());
  core::Context::GetPlayerCtx()->GetContainer().Register(registry);
  auto& promotions = core::Context::Services<AdvertiseMgr>();
  const auto pop = [&] { promotions.PopTip(AdPosType::Home); };

  // The lowest Priority number goes first, so the order is 7, 9, 5, 4. Ad 3 would lead with 0, but
  // no redirect is registered for its type 99, so it is passed over.
  Push("game.advertisement.sync", R"({"adPosList": [{"adPosId": 1, "adList": [
       {"adId": 5, "RdType": 6, "Priority": 2, "Data": "five"},
       {"adId": 7, "RdType": 6, "Priority": 1, "Data": "broken"},
       {"adId": 9, "RdType": 6, "Priority": 1, "Data": "nine"},
       {"adId": 3, "RdType": 99, "Priority": 0, "Data": "of a later version"},
       {"adId": 4, "RdType": 1, "Priority": 3}]}]})");
  core::Open<core::CommonMsgDialog>(core::CommonMsgDialogCtx());
  // Must do nothing under the open dialog, or ad 7 would be reported ahead of ad 4.
  pop();
  core::Close<core::CommonMsgDialog>();
  redirects->isOpen = false;
  pop();  // the shop is closed, so only ad 4 can be shown
  redirects->isOpen = true;
  // Three ads are left for five pops, so the last two must not show one again.
  for (int i = 0; i < 5; ++i) pop();
  EXPECT_EQ(redirects->places, (std::vector<std::string>{"nine", "five"}));
  EXPECT_EQ(TakeRequests(4),
            (Requests{R"(advertisement.report {"adId":4})", R"(advertisement.report {"adId":7})",
                      R"(advertisement.report {"adId":9})", R"(advertisement.report {"adId":5})"}));
}

TEST_F(PromotionsTest, RewardOfWatchedAdSurvivesReconnect) {
  core::Context::Services<AdManager>().AdRwdMultiplierReq("race");
  const Requests sent = TakeRequests(1);
  Reconnect();
  // No answer has come for the first request, so the same one must go out again.
  EXPECT_EQ(TakeRequests(1), sent);
}

TEST_F(PromotionsTest, ServerEventsReachAnalytics) {
  core::Reg::PlatformAPI().Initialize();
  // Drops whatever Initialize logged, so that the log holds just the calls of the two pushes.
  core::NativeCallLog::Clear();
  Push("stat.event.trigger", R"({"value": 4.99, "facebook": "fb_mobile_purchase"})");
  Push("stat.event.trigger", R"({"value": 3, "facebook": "level", "firebase": "level_up"})");
  EXPECT_EQ(core::NativeCallLog::Get(),
            (std::vector<std::string>{"purchaseSuccess 4.99 ", "logEvent level 3 ",
                                      R"(sendEvent level_up {"value":3E0})"}));
}

}  // namespace
}  // namespace racer::progression
