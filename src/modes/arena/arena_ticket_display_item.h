/*
 * Declares the ticket display, which redraws itself from the arena data on each of its two events.
 */
#pragma once

#include "engine/text/text.h"

namespace racer::modes {

struct EventArenaTicket;
struct EventArenaUpdate;

// The player's arena tickets, and the time until the next one. Template: arena/tickets.
class ArenaTicketDisplayItem : public engine::Component {
 public:
  void Setup() { SetView(); }

  void OnCreated() override;
  void OnDestroyed() override;

 private:
  // Starting and stopping must use the same key, or the countdown would outlive this object.
  static constexpr const char* CountDownKey = "ArenaTicketCountDown";

  void SetView();
  void StartCountDown(std::int32_t leftTime);
  void CountDown(std::int32_t seconds);
  // The event is only a signal. SetView reads the current values from ArenaManager.
  void OnTicket(const EventArenaTicket&) { SetView(); }
  void OnUpdateData(const EventArenaUpdate&) { SetView(); }

  engine::Ref<engine::Text> ticketCountText, ticketRecoverTimeText;

  BOOST_DESCRIBE_CLASS(ArenaTicketDisplayItem, (Component), (), (),
                       (ticketCountText, ticketRecoverTimeText))
};

}  // namespace racer::modes
