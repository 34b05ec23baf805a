/*
 * Passes the server's statistics events on to the platform. The handler routes StatEventTrigger to
 * OnReceiveStatEvent, which picks the services by the names filled in.
 */
#include "net/analytics/other_analyzer.h"

#include <boost/json.hpp>

#include "core/platform/reg.h"
#include "core/services/player_services.h"
#include "engine/data/format.h"
#include "net/push/ws_client_events.h"

namespace racer::net {

RACER_PLAYER_SERVICE(OtherAnalyzer);

void OtherAnalyzerMsgHandler::AddListener() {
  routes.On(WsClientEvents::StatEventTrigger,
            engine::Bind<&OtherAnalyzer::OnReceiveStatEvent>(&Mgr));
}

void OtherAnalyzer::OnReceiveStatEvent(const pb::StatEvent& message) {
  core::IPlatformAPI& platform = core::Reg::PlatformAPI();
  const std::string value = engine::Format("{0}", message.value());
  // A purchase has its own platform call, so it is not also sent as a general Facebook event.
  if (message.facebook() == "fb_mobile_purchase") {
    platform.RecordPurchaseSuccess(value, "");
  } else if (!message.facebook().empty()) {
    platform.RecordFbAppEvent(message.facebook(), value, "");
  }
  // Independent of the branch above: one message can reach both services.
  if (!message.firebase().empty()) {
    const boost::json::object parameters{{"value", message.value()}};
    platform.ReportEventByFireBase(message.firebase(), boost::json::serialize(parameters));
  }
}

}  // namespace racer::net
