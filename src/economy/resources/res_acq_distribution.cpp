/*
 * Groups the server's list of reward sources by item id and translates their names and
 * descriptions on the way.
 */
#include "economy/resources/res_acq_distribution.h"

#include "core/items/reward_data.h"
#include "engine/data/localisation.h"

namespace racer::economy {

engine::OrderedMap<std::int32_t, std::vector<ResAcqDistribution>> ResAcqDistributionUtil::ToDist(
    const google::protobuf::RepeatedPtrField<pb::FinishRwdSource>& sources) {
  engine::OrderedMap<std::int32_t, std::vector<ResAcqDistribution>> distribution;
  for (const pb::FinishRwdSource& source : sources) {
    // Two sources of one item stay two entries in its list, in the server's order; they are not
    // summed.
    distribution[source.rwdinfo().itemid()].push_back(
        {engine::Localise(source.namekey()), engine::Localise(source.desckey()),
         core::RewardData::ToCount(source.rwdinfo().itemcnt())});
  }
  return distribution;
}

}  // namespace racer::economy
