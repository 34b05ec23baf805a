// The chat service's records on the wire, byte for byte.
#include <gtest/gtest.h>

#include "proto/ws.pb.h"

namespace racer {
namespace {

TEST(GroupInfo, TellsAnEmptyRoleListFromNone) {
  server_api_params::GroupInfo group;
  group.set_grouptype(2);
  EXPECT_EQ(group.SerializeAsString(), "\x60\x02");
  group.mutable_grouprole();
  EXPECT_EQ(group.SerializeAsString(), std::string("\x60\x02\xAA\x01\x00", 5));
}

}  // namespace
}  // namespace racer
