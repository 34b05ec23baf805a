/*
 * Copies a race offer from the server's message into a plain GameTicket, field by field; the
 * repeated tips become a vector of strings.
 */
#include "modes/shared/game_ticket.h"

namespace racer::modes {

GameTicket GameTicketUtil::ToGameTicket(const pb::ScenesMapMatch& message) {
  return {.MatchToken = message.matchtoken(),
          .MapId = message.mapid(),
          .ScenesId = message.scenesid(),
          .TitleKey = message.titlekey(),
          .TitleParam = message.titleparam(),
          .Tips = {message.tips().begin(), message.tips().end()},
          .RecommendPower = message.recommendpower()};
}

}  // namespace racer::modes
