/*
 * Shows the ticket count and, while tickets are missing, the time until the next one. SetView
 * reads the data from ArenaManager and starts the countdown, which calls ArenaTicketUpdate when it
 * reaches 0. Ticket and arena events lead back to SetView, which begins the next round.
 */
#include "modes/arena/arena_ticket_display_item.h"

#include "core/events/event_bus.h"
#include "core/kits/time_kit.h"
#include "core/services/context.h"
#include "engine/data/localisation.h"
#include "modes/arena/arena_manager.h"
#include "ui/toolkit/count_down_center.h"

namespace racer::modes {

using core::TimeKit;
using engine::Bind;

RACER_COMPONENT(ArenaTicketDisplayItem);

void ArenaTicketDisplayItem::OnCreated() {
  core::Bus().Subscribe(Bind<&ArenaTicketDisplayItem::OnTicket>(this));
  core::Bus().Subscribe(Bind<&ArenaTicketDisplayItem::OnUpdateData>(this));
}

void ArenaTicketDisplayItem::OnDestroyed() {
  // The countdown center holds a callback bound to this object, so it has to stop before the
  // object is gone.
  ui::CountDownCenter::DefaultCenter().StopCountDown(CountDownKey);
}

// Starts a countdown that is one second longer than the time left, so that the next ticket has
// recovered when it ends.
void ArenaTicketDisplayItem::SetView() {
  const ArenaTicketData& tickets = core::Context::Services<ArenaManager>().ArenaData.TicketData;
  const std::int64_t period = tickets.PerRecoverTime;
  // The check on period also protects the modulo below from dividing by zero.
  const bool isWaiting = tickets.LeftCount < tickets.TotalCount && period > 0;
  ticketRecoverTimeText->GetObject().SetActive(isWaiting);
  if (isWaiting) {
    // The modulo drops whole periods that have passed: with a period of 600 and 1250 seconds gone,
    // 50 remain and the countdown starts at 551.
    const std::int64_t passed = (TimeKit::GetServerTime() - tickets.CalRecoverTime) % period;
    StartCountDown(static_cast<std::int32_t>(period - passed + 1));
  }
  ticketCountText->SetText(fmt::format("{}/{}", tickets.LeftCount, tickets.TotalCount));
}

void ArenaTicketDisplayItem::StartCountDown(std::int32_t leftTime) {
  // Writes the text now instead of at the first tick. SetView passes at least 2, so this call
  // can't request an update.
  CountDown(leftTime);
  ui::CountDownCenter::DefaultCenter().StartCountDown(
      leftTime, CountDownKey, Bind<&ArenaTicketDisplayItem::CountDown>(this));
}

void ArenaTicketDisplayItem::CountDown(std::int32_t seconds) {
  if (seconds == 0) return core::Context::Services<ArenaManager>().ArenaTicketUpdate();
  ticketRecoverTimeText->SetText(
      engine::Localise("label_arena_ticket_recovery_time", TimeKit::TimeLeftFormat(seconds)));
}

}  // namespace racer::modes
