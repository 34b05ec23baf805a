#pragma once

#include "net/tables/table.h"

namespace racer::net {

// A line of the race announcer. Its table is bound at startup: Table<BroadcastModel>::Ins().
struct BroadcastModel {
  std::int32_t id = 0;
  std::string key;  // the text's key

  std::int32_t Key() const { return id; }
};
BOOST_DESCRIBE_STRUCT(BroadcastModel, (), (id, key))

}  // namespace racer::net
