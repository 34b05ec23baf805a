/*
 * Wraps the finished page name in a protobuf message and sends it over the WebSocket client.
 */
#include "net/analytics/page_open_report.h"

#include "net/push/ws_client_events.h"
#include "net/ws/ws_client.h"

namespace racer::net {

void PageOpenReport::Send(const std::string& page) {
  pb::ReportPageOpen report;
  report.set_event(page);
  WsClient::Instance().SendEvent(WsClientEvents::ReportPageOpen, report);
}

}  // namespace racer::net
