#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "engine/base/ordered_map.h"
#include "engine/data/type_description.h"
#include "net/ws/pb.h"

namespace racer::economy {

// The part of a reward that came from one source, such as a bonus.
struct ResAcqDistribution {
  std::string ChannelName, ChannelDesc;  // in the player's language
  std::int32_t ChannelAcqCnt = 0;
};
BOOST_DESCRIBE_STRUCT(ResAcqDistribution, (), (ChannelName, ChannelDesc, ChannelAcqCnt))

struct ResAcqDistributionUtil {
  // Returns the sources of each reward, by item id.
  static engine::OrderedMap<std::int32_t, std::vector<ResAcqDistribution>> ToDist(
      const google::protobuf::RepeatedPtrField<pb::FinishRwdSource>& sources);
};

}  // namespace racer::economy
