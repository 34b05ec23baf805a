/*
 * Registers SocialController as a player service, so Context can find it.
 */
#include "social/base/social_controller.h"

#include "core/services/player_services.h"

namespace racer::social {

RACER_PLAYER_SERVICE(SocialController);

}  // namespace racer::social
