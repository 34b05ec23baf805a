#include "economy/resources/res_acq_distribution.h"

#include "engine/data/localisation.h"

namespace racer::economy {

engine::OrderedMap<std::int32_t, std::vector<ResAcqDistribution>> ResAcqDistributionUtil::ToDist(
    const google::protobuf::RepeatedPtrField<pb::FinishRwdSource>& sources) {
  engine::OrderedMap<std::int32_t, std::vector<ResAcqDistribution>> distribution;
  for (const pb::FinishRwdSource& source : sources) {
    distribution[source.rwdinfo().itemid()].push_back(
        {engine::Localise(source.namekey()), engine::Localise(source.desckey()),
         static_cast<std::int32_t>(source.rwdinfo().itemcnt())});
  }
  return distribution;
}

}  // namespace racer::economy
