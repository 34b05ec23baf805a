#include "progression/advert/advertise_mgr.h"

#include "core/dialog/dialog.h"
#include "core/events/advertise_show_next.h"
#include "core/events/event_bus.h"
#include "core/services/player_services.h"
#include "engine/base/log.h"
#include "net/push/ws_client_events.h"
#include "net/ws/ws_client.h"

namespace racer::progression {

using net::WsClientEvents;

RACER_PLAYER_SERVICE(AdvertiseMgr);

void AdvertiseMsgHandler::AddListener() {
  routes.On(WsClientEvents::AdvertiseSync, engine::Bind<&AdvertiseMgr::SyncData>(&Mgr));
  routes.On(WsClientEvents::AdvertiseChange, engine::Bind<&AdvertiseMgr::SyncData>(&Mgr));
}

void AdvertiseMgr::SyncData(const pb::AdvertisePosListResp& message) {
  for (const pb::AdvertisementResp& position : message.adposlist()) {
    AdvertiseGroup group;
    for (const pb::AdvertisementData& ad : position.adlist()) {
      group[ad.adid()] = {ad.adid(), ad.priority(), static_cast<ui::RedirectType>(ad.rdtype()),
                          ad.data()};
    }
    DataDict[static_cast<AdPosType>(position.adposid())] = std::move(group);
  }
  core::Bus().Publish(core::AdvertiseShowNext{});
}

void AdvertiseMgr::PopTip(AdPosType posType) {
  const auto group = DataDict.find(posType);
  if (core::Dialog<>::CheckDialogShowingCount() > 0 || group == DataDict.end()) return;
  // Those for parts that are still locked, or that only a later version knows, wait.
  const auto& ways = core::Context::Services<ui::RedirectManager>();
  const AdvertiseData* first = nullptr;
  for (const auto& [id, ad] : group->second) {
    if (ways.IsOpen(ad.RdType) && (!first || ad.Priority < first->Priority)) first = &ad;
  }
  if (!first) return;
  const AdvertiseData ad = *first;
  group->second.erase(ad.AdId);
  try {
    ways.DoRedirect(ad.RdType, ad.Data);
  } catch (const std::exception& failure) {
    engine::LogWarning(fmt::format("promotion {} leads nowhere: {}", ad.AdId, failure.what()));
  }
  pb::AdvertisementReportReq report;
  report.set_adid(ad.AdId);
  net::WsClient::Instance().SendEvent(WsClientEvents::AdvertiseReport, report);
}

}  // namespace racer::progression
