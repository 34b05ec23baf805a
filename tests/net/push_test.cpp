/*
 * Sends pushes and timestamps through the client's network singletons and checks what comes out.
 * MakePush wraps a payload in an envelope, PushMsgController finds the handler of its event, and a
 * Feature writes down each call as text, so that one comparison covers content, number and order.
 * Errors logged on the way end up in PushTest::errors. The controller and the server time outlive
 * a test, so what one test leaves in them is still there for the next.
 */
#include "core/kits/time_kit.h"
#include "engine/base/log.h"
#include "net/push/push_msg_controller.h"
#include "net/push/ws_client_events.h"
#include "net/time/server_time_manager.h"
#include "net/ws/ws_client.h"
#include "proto/event_catalogue.h"
#include "support/engine_test.h"

namespace racer::net {
namespace {

using core::ResMainType;
using engine::Bind;

class PushTest : public test::EngineTest {
 protected:
  PushTest() {
    // SetLogListener returns the listener it replaces. The new one captures this, so the
    // destructor has to put the earlier one back before errors is destroyed.
    earlier = engine::SetLogListener([this](engine::LogLevel level, std::string_view text) {
      if (level == engine::LogLevel::Error) errors.emplace_back(text);
    });
  }
  ~PushTest() override { engine::SetLogListener(earlier); }

  PushMsgController& pushes = PushMsgController::Instance();
  std::vector<std::string> errors;

 private:
  engine::LogListener earlier;
};

struct Feature : engine::Tracked {
  void OnChange(const pb::ItemChangeResp& resp) {
    received.push_back(fmt::format("{} of {}", name, resp.rewardtype()));
    if (action) action();
  }
  // A handler that also takes the error code is called for refusals too, even when the payload is
  // empty.
  void OnAnswer(const pb::ItemChangeResp&, std::int32_t errCode) {
    received.push_back(std::to_string(errCode));
  }
  void OnFound(const pb::SearchGroupsResp&, std::int32_t errCode) {
    received.push_back(std::to_string(errCode));
  }
  void OnPush(const pb::GeneralMsgData& push) { received.push_back(push.event()); }
  void OnItems(const std::vector<core::RewardData>& items, bool sync) {
    std::string text = sync ? "all" : "new";
    for (const core::RewardData& item : items) {
      text += fmt::format(" {}:{}", item.ItemId, item.ItemCnt);
    }
    received.push_back(text);
  }

  std::string name = "change";
  std::vector<std::string> received;
  std::function<void()> action;
};

// A message without any field set serialises to an empty string, so a default payload makes a push
// without data. The error text is set even for code 0, which shows that the text alone does not
// count as an error.
pb::GeneralMsgData MakePush(std::string_view event, const google::protobuf::Message& payload,
                            int errCode = 0) {
  pb::GeneralMsgData push;
  push.set_event(event.data(), event.size());
  push.set_data(payload.SerializeAsString());
  push.set_errcode(errCode);
  push.set_errmsg("sold out");
  return push;
}

TEST_F(PushTest, ReachesTheOneHandlerOfItsEvent) {
  Feature first, second;
  pb::ItemChangeResp change;
  change.set_rewardtype(13);
  pushes.AddHandler("shop.test", Bind<&Feature::OnChange>(&first));
  pushes.AddHandler("shop.test", Bind<&Feature::OnChange>(&second));
  // The exchange empties the list, so the next comparison sees only the errors of the pushes. The
  // second registration is reported but still wins: second gets the pushes and first stays empty.
  EXPECT_EQ(std::exchange(errors, {}), std::vector<std::string>{"Duplicate event registration"});
  pushes.HandlePushMsg(MakePush("shop.test", change, 1));
  pushes.HandlePushMsg(MakePush("shop.test", pb::ItemChangeResp(), 504));
  pushes.HandlePushMsg(MakePush("nobody.listens", change, -1));
  EXPECT_EQ(errors, (std::vector<std::string>{"shop.test: error code 504-sold out",
                                              "nobody.listens: error code -1-sold out"}));
  EXPECT_EQ(second.received, std::vector<std::string>{"change of 13"})
      << "must not pass on a refusal without a payload";

  // The handler removes itself while it runs. The first of the next two pushes still reaches it,
  // the second finds no handler, so received grows from 1 to 2.
  second.action = [&] { pushes.RemoveHandle("shop.test"); };
  pushes.HandlePushMsg(MakePush("shop.test", change));
  pushes.HandlePushMsg(MakePush("shop.test", change));
  EXPECT_EQ(second.received.size(), 2u);
  EXPECT_TRUE(first.received.empty());
  pushes.AddHandler("shop.test", Bind<&Feature::OnAnswer>(&first));
  pushes.HandlePushMsg(MakePush("shop.test", change, 504));
  EXPECT_EQ(first.received, std::vector<std::string>{"504"});
}

TEST_F(PushTest, FindsErrorCodeInEnvelopeOrPayload) {
  Feature asker;
  pushes.AddHandler(WsClientEvents::GroupSearch, Bind<&Feature::OnFound>(&asker));
  pb::SearchGroupsResp found;
  found.set_grouptype(2);
  pushes.HandlePushMsg(MakePush(WsClientEvents::GroupSearch, found, 200));  // 200 is not an error
  pushes.HandlePushMsg(MakePush(WsClientEvents::GroupSearch, pb::SearchGroupsResp(), 504));
  pb::JoinGroupResp refused;
  // The envelope's code is 0 here, so the payload decides: 200 passes silently, while 403 is
  // logged with the payload's text "full" and not the envelope's "sold out". It is logged although
  // nobody handles the event.
  refused.mutable_commonresp()->set_errcode(200);
  pushes.HandlePushMsg(MakePush(WsClientEvents::GroupJoin, refused));
  refused.mutable_commonresp()->set_errcode(403);
  refused.mutable_commonresp()->set_errmsg("full");
  pushes.HandlePushMsg(MakePush(WsClientEvents::GroupJoin, refused));
  EXPECT_EQ(asker.received, (std::vector<std::string>{"0", "504"}));
  EXPECT_EQ(errors, (std::vector<std::string>{"group.search: error code 504-sold out",
                                              "group.join: error code 403-full"}));
  pushes.RemoveHandle(WsClientEvents::GroupSearch);
}

TEST_F(PushTest, FailingHandlerDoesNotStopOthers) {
  pushes.OnInit();
  WsClient& client = WsClient::Instance();
  Feature feature, other;
  feature.action = [] { throw std::runtime_error("broken"); };
  pushes.AddHandler("shop.test", Bind<&Feature::OnChange>(&feature));
  // This listens to the same event as the controller, so its two entries show that neither the
  // exception nor the damaged payload ends the round.
  client.EventReceiveBytesMsg += Bind<&Feature::OnPush>(&other);
  client.EventReceiveBytesMsg.Raise(MakePush("shop.test", pb::ItemChangeResp()));
  pb::GeneralMsgData damaged;
  damaged.set_event("shop.test");
  // 0xFF announces another byte of a varint that never comes, so parsing has to fail.
  damaged.set_data("\xFF");
  client.EventReceiveBytesMsg.Raise(damaged);
  EXPECT_EQ(other.received.size(), 2u);
  EXPECT_EQ(TakeFailures(),
            (std::vector<std::string>{"shop.test: broken", "shop.test: unreadable payload"}));
  pushes.RemoveHandle("shop.test");
}

TEST_F(PushTest, BalancesGoToTheOwnerOfTheirType) {
  pushes.OnInit();
  Feature currencies, boxes, shop;
  pushes.SyncHandler.RegisterSyncChange(ResMainType::Digital, Bind<&Feature::OnItems>(&currencies));
  pushes.SyncHandler.RegisterSyncChange(ResMainType::Athlete, Bind<&Feature::OnItems>(&boxes));
  pushes.ChangeHandler.RegisterItemChange(ItemChangeType::ShopBuyType,
                                          Bind<&Feature::OnChange>(&shop));
  pb::ItemBalanceResp balance;
  pb::SyncBaseResp base;
  // The Digital listener gets 101 and 301, the Athlete listener 203, and 102 shows up in neither
  // list. 101 comes twice and its last count, 3, is the one that counts. 5'000'000'000 does not
  // fit into an int and is cut to 2147483647.
  const std::pair<int, std::int64_t> items[] = {
      {101, 1}, {203, 5'000'000'000}, {301, 2}, {102, 9}, {101, 3}};
  for (const auto& [id, count] : items) {
    for (pb::Int64Entry* entry : {balance.add_currencybalance(), base.add_item()}) {
      entry->set_key(id);
      entry->set_value(count);
    }
  }
  pushes.HandlePushMsg(MakePush(WsClientEvents::ItemBalance, balance));
  pushes.HandlePushMsg(MakePush(WsClientEvents::BaseSync, base));
  EXPECT_EQ(currencies.received, (std::vector<std::string>{"new 101:3 301:2", "all 101:3 301:2"}));
  EXPECT_EQ(boxes.received.front(), "new 203:2147483647");
  // Registering a new listener, as happens when another player signs in, clears the totals of that
  // type.
  pushes.SyncHandler.RegisterSyncChange(ResMainType::Digital, Bind<&Feature::OnItems>(&currencies));
  EXPECT_FALSE(pushes.SyncHandler.GetTotals().contains(101));
  EXPECT_TRUE(pushes.SyncHandler.GetTotals().contains(203));

  pb::ItemChangeResp change;
  // Only the first 13 arrives: 2 is not the registered type, and the listener is gone before the
  // second 13.
  for (const int type : {13, 2, 13}) {
    change.set_rewardtype(type);
    pushes.HandlePushMsg(MakePush(WsClientEvents::ItemChange, change));
    if (type == 2) pushes.ChangeHandler.UnRegisterItemChange(ItemChangeType::ShopBuyType);
  }
  EXPECT_EQ(shop.received, std::vector<std::string>{"change of 13"});
}

class ServerTimeTest : public test::EngineTest {
 protected:
  ~ServerTimeTest() override { ServerTimeManager::OnTimestampSynced(0); }
  static std::int64_t Since1970(std::chrono::local_seconds time) {
    return time.time_since_epoch().count();
  }
};

TEST_F(ServerTimeTest, FollowsTheServerAndNotTheDevice) {
  EXPECT_EQ(ServerTimeManager::GetServerTimestamp(), 1'767'225'600);
  ServerTimeManager::OnTimestampSynced("3600");
  engine::Time::AdvanceManualClock(1);
  EXPECT_EQ(core::TimeKit::GetServerTime(), 3602);
  EXPECT_EQ(Since1970(ServerTimeManager::GetServerTime()), 3602 + 9 * 3600);
  // The expected values fit the synced 3600 plus one second plus the time passed, with halves
  // rounded to the even second: 3602.5 gives 3602, 3603.5 gives 3604, and 3603.75 gives 3604
  // again.
  for (const auto& [passed, expected] : {std::pair(0.5, 3602), {1.0, 3604}, {0.25, 3604}}) {
    engine::Time::AdvanceManualClock(passed);
    EXPECT_EQ(ServerTimeManager::GetServerTimestamp(), expected);
  }
  ServerTimeManager::OnTimestampSynced(1'767'225'600'000);  // milliseconds: refused
  EXPECT_EQ(ServerTimeManager::GetServerTimestamp(), 3604);
  EXPECT_THROW(ServerTimeManager::OnTimestampSynced("soon"), std::invalid_argument);
  ServerTimeManager::OnTimestampSynced("");
  // This is counted from the manual clock again, without the extra second and rounded down: 1 +
  // 0.5 + 1 + 0.25 are 2.75 seconds, of which 2 show.
  EXPECT_EQ(ServerTimeManager::GetServerTimestamp(), 1'767'225'602);
}

}  // namespace
}  // namespace racer::net
