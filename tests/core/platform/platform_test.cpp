/*
 * Tests the platform layer against a fake phone. The fixture initialises an AndroidAPI, and the
 * tests compare the native call log, the clipboard and the returned values with what the game
 * asked for. Further tests take a native class away, queue work from another thread and deliver
 * advertisement events by hand. The call log, the table of native classes, the vibration option
 * and the fake advertisements are shared between tests, so each has to be cleared or put back.
 */
#include <gmock/gmock.h>
#include <sys/stat.h>

#include <thread>

#include "core/platform/android_api.h"
#include "core/platform/default_api.h"
#include "core/platform/desktop_native.h"
#include "core/platform/main_thread_call.h"
#include "core/platform/native_class.h"
#include "core/platform/reg.h"
#include "core/platform/reward_ad.h"
#include "core/platform/vibration.h"
#include "core/settings/game_options.h"
#include "engine/base/log.h"
#include "engine/data/encoding.h"
#include "engine/data/files.h"
#include "engine/data/localisation.h"
#include "engine/host/device.h"
#include "support/engine_test.h"

namespace racer::core {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;

class PlatformTest : public test::EngineTest {
 protected:
  PlatformTest() {
    // ElementsAre compares the whole log, so entries of an earlier test must go first.
    NativeCallLog::Clear();
    api.Initialize();
  }
  // One test turns vibration off in the shared options. Restoring it here works even if that test
  // ends early.
  ~PlatformTest() override { GameOptions::Instance().SetIsVibrateOn(true); }
  // Members are built in this order and destroyed in reverse, so the phone is there before the
  // AndroidAPI and outlives it.
  const FakePhone phone;
  AndroidAPI android;
  IPlatformAPI& api = android;
};

TEST_F(PlatformTest, DeviceIdIsStoredPrivately) {
  const std::string id = api.GetDeviceId();
  EXPECT_EQ(id.size(), 32u);
  // An AndroidAPI that was not initialised answers with an empty id, although the id has been
  // created by now.
  EXPECT_EQ(AndroidAPI().GetDeviceId(), "");
  EXPECT_EQ(api.GetDeviceId(), id);
  const auto file = engine::Device::GetDataFolder() / "device_id";
  struct stat state {};
  ASSERT_EQ(stat(file.c_str(), &state), 0);
  // The mask drops the bits for the file type. 0600 lets the owner read and write and gives others
  // no access.
  EXPECT_EQ(state.st_mode & 0777, 0600u);
  std::filesystem::remove(file);
  // The file is what keeps the id: once it is gone, the same object makes a new one.
  EXPECT_NE(api.GetDeviceId(), id);
  EXPECT_THAT(*engine::DecodeBase64(api.GetHttpHeader()), testing::Not(HasSubstr(id)));
}

TEST_F(PlatformTest, HttpHeaderContainsLanguageUserAndVersion) {
  engine::Localisation::Instance().SetLanguage("ko");
  api.SaveUserInfo("1234", "token-of-the-user");
  const std::string info = *engine::DecodeBase64(api.GetHttpHeader());
  EXPECT_THAT(info, HasSubstr(R"("cvc":1550)"));
  EXPECT_THAT(info, HasSubstr(R"("lang":"ko")"));
  EXPECT_THAT(info, HasSubstr(R"("uid":"1234")"));
  // Saving the user puts the id into the header, but the token must stay out of it.
  EXPECT_EQ(info.find("token-of"), std::string::npos);
  EXPECT_EQ(api.GetAppId(), "258");
  EXPECT_GE(api.GetVersionCode(), 1540);
}

TEST_F(PlatformTest, CallsReachTheNativeSide) {
  api.CopyToClipboard("a friend's code");
  EXPECT_EQ(running->GetHost().GetClipboard(), "a friend's code");
  EXPECT_EQ(api.GetSafeAreaTopHeight(), 0);
  api.ReportEvent("shop", 12, "gem");
  api.ReportEvent("shop", "open");
  api.RecordFbAppEvent("level");
  api.RecordFbAppEvent("level", "3", "{}");
  api.Vibrate(20);
  PlatformVibration::Vibrate(50, ImpactStyle::Rigid);
  GameOptions::Instance().SetIsVibrateOn(false);
  api.Vibrate(20);
  PlatformVibration::Vibrate(50, ImpactStyle::Rigid);
  // The second event has no third argument, hence the space at the end of its entry. The two
  // vibrations after the option was turned off leave no entry.
  EXPECT_THAT(NativeCallLog::Get(),
              ElementsAre("sendEvents shop 12 gem", "sendEvents shop open ", "logEvent level",
                          "logEvent level 3 {}", "vibrate 20", "vibrate 50"));
}

TEST_F(PlatformTest, ScrambledTextsCanBeDecoded) {
  DefaultAPI plain;
  IPlatformAPI& withoutNativeSide = plain;
  for (IPlatformAPI* each : {&api, &withoutNativeSide}) {
    const std::string text = "{\"name\":\"Zoë 🦊\"}", scrambled = each->eudd(text);
    EXPECT_NE(scrambled, text);
    // The two directions are not symmetric: eudd returns raw bytes, while eud expects them in
    // Base64.
    EXPECT_EQ(each->eud(engine::EncodeBase64(scrambled)), text);
    EXPECT_EQ(each->eud("no base64!"), "");
  }
}

TEST_F(PlatformTest, MissingNativeClassesHaveDefaultAnswers) {
  // extract() takes the entry out of the table without destroying it, so the same entry can be
  // inserted again below.
  auto missing = NativeClass::All().extract(Reg::GetJavaClassName("util.Utility"));
  AndroidAPI partly;
  std::string log;
  const auto earlier = engine::SetLogListener(
      [&](engine::LogLevel, std::string_view line) { log += std::string(line) + "\n"; });
  partly.Initialize();
  // The listener refers to the local string, so it must be replaced before that string goes.
  engine::SetLogListener(earlier);
  // The class is back before the calls below, yet they still give default answers: what Initialize
  // found is not looked up again.
  NativeClass::All().insert(std::move(missing));

  EXPECT_THAT(log, HasSubstr("API initialize failed!"));
  partly.RateUs();
  partly.ReportBasicAnalytics("login");
  partly.CopyToClipboard("lost");
  // RateUs still arrives, so one missing class does not stop the calls that go through others.
  EXPECT_THAT(NativeCallLog::Get(), ElementsAre("rateUs"));
  EXPECT_EQ(partly.GetAppId(), "0");
  EXPECT_EQ(partly.GetVersionCode(), 0);
  EXPECT_EQ(partly.GetSafeAreaTopHeight(), -1);
  EXPECT_EQ(partly.GetHttpHeader() + partly.GetDeviceId(), "");
  EXPECT_FALSE(partly.IsAppInstalled("1") || partly.OpenInMarket("1"));
  EXPECT_TRUE(partly.GetFBClassicLoginEnable());
}

TEST_F(PlatformTest, MainThreadRunsWorkOfOtherThreads) {
  std::string order;
  // join() ends the thread before "b" is queued, which fixes the order of "a" and "b".
  std::thread([&] {
    MainThreadCall::ExecuteActionInMainThread([&] {
      order += "a";
      // Queued while the queue is being run, so it has to wait for the next frame.
      MainThreadCall::ExecuteActionInMainThread([&] { order += "c"; });
    });
    // A null action must not keep the actions behind it from running.
    MainThreadCall::ExecuteActionInMainThread(nullptr);
  }).join();
  MainThreadCall::ExecuteActionInMainThread([&] { order += "b"; });
  RunFrames(2);
  // Without a MainThreadCall component in the scene, actions wait and are not lost.
  EXPECT_EQ(order, "");
  engine::SceneObject::Create("calls").AddComponent<MainThreadCall>();
  RunFrames(1);
  EXPECT_EQ(order, "ab");
  RunFrames(1);
  EXPECT_EQ(order, "abc");
}

struct AdListener : engine::Tracked {
  explicit AdListener(AppRewardAd& ad) {
    ad.OnVideoLoaded += engine::Bind<&AdListener::Loaded>(this);
    ad.OnVideoRewarded += engine::Bind<&AdListener::Rewarded>(this);
    ad.OnVideoClosed += engine::Bind<&AdListener::Closed>(this);
  }
  void Loaded() { received += "loaded "; }
  void Rewarded() { received += "rewarded "; }
  // The number of native calls so far shows whether the next advertisement was requested before or
  // after this event.
  void Closed() { received += fmt::format("closed after {} calls ", NativeCallLog::Get().size()); }
  std::string received;
};

TEST_F(PlatformTest, AdsReportToTheNewestPlacement) {
  FakeAds::Install();
  auto& bridge = engine::SceneObject::Create("ads").AddComponent<AndroidAdBridge>();
  // Both use the id 5. The second takes over its events, and the first hears nothing more.
  const auto first = AppRewardAd::Setup(5), second = AppRewardAd::Setup(5);
  AdListener replaced(*first), listener(*second);
  EXPECT_FALSE(second->IsLoadedWhenShow());
  FakeAds::Deliver(5);
  // No placement has the id 6, so this must not add a second "loaded".
  FakeAds::Deliver(6);
  EXPECT_TRUE(second->IsLoadedWhenShow() && second->IsLoaded());
  second->ShowAd();
  FakeAds::isLoadedAgain = true;
  FakeAds::End(5, true);
  FakeAds::isLoadedAgain = false;
  // Nothing is loaded this time, so loadAd is called before the close event: the listener counts 2
  // calls, showAd and loadAd. After the first end it counted just showAd.
  FakeAds::End(5, false);
  EXPECT_EQ(replaced.received, "");
  EXPECT_EQ(listener.received, "loaded rewarded closed after 1 calls closed after 2 calls ");
  EXPECT_THAT(NativeCallLog::Get(), ElementsAre("showAd 5", "loadAd 5"));

  // The whole text must be a number; a number with something behind it is rejected.
  EXPECT_THROW(bridge.OnAdLoaded("5x"), std::invalid_argument);
  listener.received.clear();
  bridge.Dispose();
  FakeAds::Deliver(5);
  EXPECT_EQ(listener.received, "");
  // This list is static and would otherwise reach the next test.
  FakeAds::ready.clear();
}

}  // namespace
}  // namespace racer::core
