/*
 * Keeps the promotions that the server pushes for each position and opens them one at a time.
 * SyncData stores them and publishes AdvertiseShowNext; PopTip opens the first one of a position
 * that can be shown, removes it and reports its id.
 */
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
  // Each position in the message gets a whole new group, so its old promotions go, while positions
  // that the message doesn't name keep theirs.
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

// Returns false if the promotion must wait: its target is inactive, locked, or only known to a
// later version. An unreadable promotion is dropped.
static bool Show(const AdvertiseData& ad) {
  const auto& ways = core::Context::Services<ui::RedirectManager>();
  try {
    if (!ways.HasContent(ad.RdType, ad.Data)) return false;
    ways.DoRedirect(ad.RdType, ad.Data);
  } catch (const std::exception& failure) {
    engine::LogWarning(fmt::format("promotion {} leads nowhere: {}", ad.AdId, failure.what()));
  }
  return true;
}

void AdvertiseMgr::PopTip(AdPosType posType) {
  if (core::Dialog<>::CheckDialogShowingCount() > 0) return;
  std::vector<AdvertiseData> ads;
  for (const auto& [id, ad] : DataDict[posType]) ads.push_back(ad);
  std::ranges::stable_sort(ads, {}, &AdvertiseData::Priority);
  // find_if stops at the first true, so a call opens one promotion at most. Priorities 5, 1 and 3
  // are tried as 1, 3, 5; if Show refuses 1, it stays in DataDict for a later call.
  const auto shown = std::ranges::find_if(ads, &Show);
  if (shown == ads.end()) return;
  // shown points into the copied list, so its id can still be read after the erase.
  DataDict[posType].erase(shown->AdId);
  pb::AdvertisementReportReq report;
  report.set_adid(shown->AdId);
  net::WsClient::Instance().SendEvent(WsClientEvents::AdvertiseReport, report);
}

}  // namespace racer::progression
