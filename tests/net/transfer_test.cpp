/*
 * Checks how Transfer copies between protobuf messages and described structs, in both directions
 * and between two structs. Members are paired by exact name and type, and whatever has no partner
 * keeps its value. Copying through a base reference also fills the members of the derived type,
 * provided that type was registered before.
 */
#include "net/copy/transfer.h"

#include <gtest/gtest.h>

#include "proto/sync.pb.h"
#include "proto/ws.pb.h"

namespace racer::net {
namespace {

namespace pb = server_api_params;

// The members have the names and types of fields of pb::GroupInfo, unless marked otherwise.
struct Clan {
  std::string GroupID, GroupName, groupName = "other";
  std::optional<std::string> Notification;
  std::uint32_t CreateTime = 0;
  std::int64_t GroupType = 7;               // another type there
  std::int32_t Trophy = 0, MemberMax = 50;  // no MemberMax there
  std::shared_ptr<pb::GroupRole> GroupRole;
  std::shared_ptr<std::vector<int>> Scores;
  BOOST_DESCRIBE_CLASS(Clan, (),
                       (GroupID, GroupName, groupName, Notification, CreateTime, GroupType, Trophy,
                        MemberMax, GroupRole, Scores),
                       (), ())
};

struct Card {
  std::string GroupName;
  std::optional<std::string> Notification = "old";
  std::shared_ptr<std::vector<int>> Scores;
  BOOST_DESCRIBE_CLASS(Card, (), (GroupName, Notification, Scores), (), ())
};

pb::GroupInfo MakeGroup() {
  pb::GroupInfo group;
  group.set_groupid("g7");
  group.set_groupname("Foxes");
  // This exceeds the largest signed 32-bit number, 2147483647, so a copy through a signed type
  // would show.
  group.set_createtime(4'000'000'000);
  group.set_grouptype(2);
  group.set_trophy(-3);
  group.mutable_grouprole()->add_roleinfo()->set_roleid(50);
  return group;
}

TEST(TransferTest, CopiesFieldsWithSameNameAndType) {
  const Clan clan = Transfer::Adapt<Clan>(MakeGroup());
  EXPECT_EQ(clan.GroupID, "g7");
  EXPECT_EQ(clan.GroupName, "Foxes");
  EXPECT_EQ(clan.groupName, "other");
  // An unset string field reads as empty, so the optional receives "" and does not stay without a
  // value.
  EXPECT_EQ(clan.Notification, "");
  EXPECT_EQ(clan.CreateTime, 4'000'000'000u);
  EXPECT_EQ(clan.GroupType, 7);
  EXPECT_EQ(clan.Trophy, -3);
  EXPECT_EQ(clan.MemberMax, 50);
  ASSERT_TRUE(clan.GroupRole);
  EXPECT_EQ(clan.GroupRole->roleinfo(0).roleid(), 50);
}

TEST(TransferTest, FillsMessagesAndClearsMissingFields) {
  Clan clan;
  clan.GroupName = "Owls";
  pb::GroupInfo group = MakeGroup();
  group.set_notification("old");
  EXPECT_EQ(&Transfer::Adapt(clan, group), &group);
  EXPECT_EQ(group.groupname(), "Owls");
  EXPECT_EQ(group.groupid(), "");
  // The target is not new, so a member without a value must clear the old text. The group type
  // stays 2 because its types differ.
  EXPECT_EQ(group.notification(), "");
  EXPECT_FALSE(group.has_grouprole());
  EXPECT_EQ(group.grouptype(), 2);
}

TEST(TransferTest, ModelsShareReferencedObjects) {
  Clan clan;
  clan.GroupName = "Owls";
  clan.Scores = std::make_shared<std::vector<int>>(3, 1);
  const Card card = Transfer::Adapt<Card>(clan);
  EXPECT_EQ(card.GroupName, "Owls");
  // A missing value is copied too and replaces "old". For Scores the pointer is copied, so both
  // models refer to one vector.
  EXPECT_EQ(card.Notification, std::nullopt);
  EXPECT_EQ(card.Scores, clan.Scores);
}

struct Result {
  virtual ~Result() = default;
  std::int32_t RewardType = 0;
  BOOST_DESCRIBE_CLASS(Result, (), (RewardType), (), ())
};
struct FullResult : Result {
  pb::ChangeType ChangeType = pb::Show;
  BOOST_DESCRIBE_CLASS(FullResult, (Result), (ChangeType), (), ())
};
struct UnknownResult : Result {};
// Runs during static initialization, so FullResult is known before the tests start. UnknownResult
// is left out to provoke the exception below.
[[maybe_unused]] const bool isKnown = Transfer::Register<FullResult>();

TEST(TransferTest, CopiesIntoDynamicType) {
  pb::ItemChangeResp change;
  change.set_rewardtype(13);
  change.set_changetype(pb::NoShow);
  FullResult full;
  Result& result = full;
  Transfer::Adapt(change, result);
  EXPECT_EQ(full.RewardType, 13);
  EXPECT_EQ(full.ChangeType, pb::NoShow);
  UnknownResult unknown;
  Result& other = unknown;
  EXPECT_THROW(Transfer::Adapt(change, other), std::logic_error);
}

}  // namespace
}  // namespace racer::net
