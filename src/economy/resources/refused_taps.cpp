#include "core/dialog/tips_dialog.h"
#include "core/events/event_bus.h"
#include "core/services/player_services.h"
#include "engine/data/localisation.h"
#include "net/push/push_msg_controller.h"
#include "net/push/ws_client_events.h"

namespace racer::economy {
namespace {

using Events = net::WsClientEvents;

// What players ask for with a tap while no screen waits for the answer.
constexpr std::string_view asked[] = {Events::ShopBuy.name,         Events::ShopItemConvert.name,
                                      Events::TaskClaim.name,       Events::TaskClaimAll.name,
                                      Events::TaskRefresh.name,     Events::CareerRoadClaimReq.name,
                                      Events::BattlePassClaim.name, Events::MailClaim.name,
                                      Events::IdleClaim.name,       Events::IapOrderCreate.name};

// Tells the player that the server has refused it, which would look like a button that does
// nothing.
class RefusedTaps : public core::Manager {
 public:
  void Init() override { core::Bus().Subscribe(engine::Bind<&RefusedTaps::OnRefused>(this)); }
  void Dispose() override {}

 private:
  void OnRefused(const net::EventPushRefused& refusal) {
    if (std::ranges::count(asked, refusal.EventName) == 0) return;
    core::TipsDialog::ShowDialog(engine::Localise("unknown_error"));
  }
};

RACER_PLAYER_SERVICE(RefusedTaps);

}  // namespace
}  // namespace racer::economy
