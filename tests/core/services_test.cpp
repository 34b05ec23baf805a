/*
 * Tests the service container, the application and player contexts built on it, managers with
 * their message routes, and the season queue. Services are stored under a key and resolved by type
 * or by name, and a context lookup reaches both the player's and the application's container.
 * Services and handlers write to a shared list when they end, which lets the tests check that this
 * happens once and in which scope. Seasons read their time through TimeKit from a variable that
 * the test sets.
 */
#include "core/services/context.h"
#include "core/services/manager.h"
#include "core/services/season_config.h"
#include "support/engine_test.h"

namespace racer::core {
namespace {

// Tests compare the whole list, so the fixture empties it before each of them.
std::vector<std::string> ended;

struct First : IService {
  void Dispose() override { ended.push_back("first"); }
};
struct Second : IService {
  void Dispose() override { ended.push_back("second"); }
};
namespace other {
// Shares its bare name with First above, to provoke a clash of keys.
struct First : IService {};
}  // namespace other

class ServicesTest : public test::EngineTest {
 protected:
  ServicesTest() { ended.clear(); }
  // The player context is static and must not be left to the next test.
  ~ServicesTest() override { Context::SetPlayerContext(nullptr); }
};

TEST_F(ServicesTest, ContainerKeepsOneServicePerKey) {
  ServiceContainer container;
  const auto first = std::make_shared<First>();
  container.Register(first);
  // The default key is the type's name without its namespace, so this First collides with the one
  // already registered.
  EXPECT_THROW(container.Register(std::make_shared<other::First>()), std::logic_error);
  EXPECT_THROW(container.Register("First", std::make_shared<Second>()), std::logic_error);
  EXPECT_EQ(container.Resolve<First>(), first);
  // An unknown key gives null, but a known key with the wrong type throws, as the next line shows.
  EXPECT_EQ(container.Resolve<Second>(), nullptr);
  EXPECT_THROW(container.Resolve<Second>("First"), std::bad_cast);
  // A factory registered this way runs at each Resolve, so two calls return different objects.
  container.Register<Second>([] { return std::make_shared<Second>(); });
  EXPECT_NE(container.Resolve<Second>(), container.Resolve<Second>());
  container.Dispose();
  container.Dispose();
  // The second Dispose adds nothing. The objects made by the factory do not appear either: the
  // container does not end what it merely created for others.
  EXPECT_EQ(ended, std::vector<std::string>{"first"});
  EXPECT_EQ(container.Resolve<First>(), nullptr);
}

TEST_F(ServicesTest, LogoutEndsOnlyPlayerServices) {
  Context::OnInitialize();
  EXPECT_EQ(Context::FindService<First>(), nullptr);
  // FindService returns null for a missing service, while Services throws and names it.
  EXPECT_THAT([] { Context::Services<First>(); },
              testing::ThrowsMessage<engine::MissingObject>(testing::HasSubstr("First")));
  Context::GetApplicationCtx()->GetContainer().Register(std::make_shared<First>());
  Context::SetPlayerContext(std::make_shared<PlayerContext>());
  Context::GetPlayerCtx()->GetContainer().Register(std::make_shared<Second>());
  Context::GetApplicationCtx()->Set("name", std::string("app"));
  // The flag decides whether the search goes on in the application context. Without it, a missing
  // value comes back as an empty string.
  EXPECT_EQ(Context::GetPlayerCtx()->Get<std::string>("name", false), "");
  EXPECT_EQ(Context::GetPlayerCtx()->Get<std::string>("name", true), "app");
  EXPECT_NE(Context::FindService<Second>(), nullptr);
  Context::GetPlayerCtx()->Dispose();
  EXPECT_EQ(ended, std::vector<std::string>{"second"});
  // The player context is still set, but its container no longer offers the service.
  EXPECT_EQ(Context::FindService<Second>(), nullptr);
  EXPECT_NE(Context::FindService<First>(), nullptr);
}

// A service that looks for another service during Init.
struct Asking : IService {
  Asking(const ServiceContainer& services, std::string other)
      : services(services), other(std::move(other)) {}
  void Init() override {
    found = services.Resolve<Asking>(other);
    // Tells whether the service that was found had already run its own Init, since `found` is set
    // there.
    wasWhole = found && found->found;
  }

  const ServiceContainer& services;
  const std::string other;
  std::shared_ptr<Asking> found;
  bool wasWhole = false;
};

TEST_F(ServicesTest, ServicesFindEachOtherDuringInit) {
  ServiceContainer services;
  // `b` and `c` ask for each other, and `a` asks for `b` from outside of that circle.
  for (const auto& [name, other] : {std::pair("a", "b"), {"b", "c"}, {"c", "b"}}) {
    services.RegisterSingleton(name, [&services, other = std::string(other)] {
      return std::make_shared<Asking>(services, other);
    });
  }
  // Resolving a service during Init creates it if necessary. Whichever comes first, `a` gets a
  // finished `b`, but within the circle one service must be handed out before its Init has ended,
  // or the two would create each other without end.
  services.CreateAll();
  const auto a = services.Resolve<Asking>("a"), b = services.Resolve<Asking>("b"),
             c = services.Resolve<Asking>("c");
  EXPECT_EQ(a->found, b);
  EXPECT_TRUE(a->wasWhole);
  EXPECT_EQ(b->found, c);
  EXPECT_EQ(c->found, b) << "services may request each other";
  // The two hold shared pointers to each other, so they would never be freed if the circle were
  // not broken here.
  b->found = c->found = nullptr;
}

struct RaceManager;
struct RaceHandler : ManagerMsgHandler<RaceManager> {
  using ManagerMsgHandler::ManagerMsgHandler;
  void AddListener() override;
  ~RaceHandler() override { ended.push_back("routes removed"); }
};
struct RaceManager : ManagerOf<RaceManager, RaceHandler> {
  int races = 5;
};
// Defined after RaceManager, because reading `races` needs the complete type.
void RaceHandler::AddListener() { ended.push_back(fmt::format("routes added at {}", Mgr.races)); }

TEST_F(ServicesTest, ManagersAddAndRemoveTheirRoutes) {
  const auto manager = MakeManager<RaceManager>();
  manager->Dispose();
  manager->Dispose();
  // The 5 proves that routes are added after the manager is fully built; in a base class
  // constructor, `races` would not have its value yet.
  EXPECT_EQ(ended, (std::vector<std::string>{"routes added at 5", "routes removed"}));
}

// Lives outside of the test, so the getter needs no capture and stays valid afterwards.
std::int32_t serverTime = 0;

TEST_F(ServicesTest, SeasonsFollowTheServerClock) {
  TimeKit::SetupServerTimeGetter([] { return serverTime; });
  const auto season = [](std::int32_t id, std::int32_t start, std::int32_t end) {
    auto config = std::make_shared<SeasonConfig>();
    config->sid = id;
    config->startTime = start;
    config->endTime = end;
    return config;
  };
  struct Case {
    std::int32_t now;
    SeasonStatus status;
  };
  // The start belongs to the season and the end does not: 100 and 199 are open, 200 is closed.
  for (const Case& c : {Case{99, SeasonStatus::Close}, Case{100, SeasonStatus::Open},
                        Case{199, SeasonStatus::Open}, Case{200, SeasonStatus::Close}}) {
    serverTime = c.now;
    EXPECT_EQ(season(1, 100, 200)->GetSeasonStatus(), c.status) << c.now;
  }
  serverTime = 199;
  // One more than the plain difference of 200 - 199.
  EXPECT_EQ(season(1, 100, 200)->GetRemainTime(), 2);

  SeasonConfigQueue<SeasonConfig> queue;
  // Registered out of order on purpose; the lookups must go by time and id.
  queue.RegisterConfig({season(3, 30, 40), season(1, 0, 10), season(2, 10, 20)}, true);
  serverTime = 15;
  EXPECT_EQ(queue.GetActivateConfig()->sid, 2);
  EXPECT_TRUE(queue.IsOverdue(1));
  EXPECT_FALSE(queue.IsOverdue(2));
  // 25 lies in the gap between season 2, which ends at 20, and season 3, which starts at 30. No
  // season is active, but past and future ones can still be found.
  serverTime = 25;
  EXPECT_EQ(queue.GetActivateConfig(), nullptr);
  EXPECT_EQ(queue.GetNewestConfig()->sid, 3);
  EXPECT_EQ(queue.TryGetConfig(1)->sid, 1);
  // An end of -1 means that the season does not end.
  queue.RegisterConfig(season(4, 40, -1), true);
  serverTime = 1'000'000;
  EXPECT_EQ(queue.GetActivateConfig()->sid, 4);
}

}  // namespace
}  // namespace racer::core
