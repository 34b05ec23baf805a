#pragma once

#include "net/tables/table.h"

namespace racer::net {

// A line of the race announcer. Table<BroadcastModel>::Ins() is there from the start.
struct BroadcastModel {
  std::int32_t id = 0;
  std::string key;  // of the text

  std::int32_t Key() const { return id; }
};
BOOST_DESCRIBE_STRUCT(BroadcastModel, (), (id, key))

}  // namespace racer::net
