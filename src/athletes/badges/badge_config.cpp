/*
 * Keeps one deferred handle to the badge configuration, created on the first call and reused
 * afterwards.
 */
#include "athletes/badges/badge_config.h"

#include "net/config/config_type.h"
#include "net/config/deferred.h"

namespace racer::athletes {

const BadgeCfgBundle& GetBadges() {
  static const net::ConfigDeferred<BadgeCfgBundle> badges(net::ConfigType::BadgeCfg);
  return *badges;
}

}  // namespace racer::athletes
