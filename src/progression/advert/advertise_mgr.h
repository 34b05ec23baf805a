#pragma once

#include "engine/base/ordered_map.h"
#include "net/push/routes.h"
#include "ui/redirect/redirect_manager.h"

namespace racer::progression {

// Where promotions pop up.
enum class AdPosType { None = 0, Home = 1 };

// A promotion: an offer, an event or another screen that the game opens unasked.
struct AdvertiseData {
  std::int32_t AdId = 0;
  std::int32_t Priority = 0;  // the lowest comes first
  ui::RedirectType RdType = ui::RedirectType::None;
  std::string Data;  // tells RedirectManager what to show on the screen
};

class AdvertiseMgr;

class AdvertiseMsgHandler : public net::ManagerMsgHandler<AdvertiseMgr> {
 public:
  using ManagerMsgHandler::ManagerMsgHandler;
  void AddListener() override;
};

// The promotions sent by the server. Each is shown once. Available as
// Context::Services<AdvertiseMgr>().
class AdvertiseMgr : public core::ManagerOf<AdvertiseMgr, AdvertiseMsgHandler> {
 public:
  // Shows the next promotion, unless a dialog is open. Call it again on AdvertiseShowNext.
  void PopTip(AdPosType posType);

 private:
  friend AdvertiseMsgHandler;
  using AdvertiseGroup = engine::OrderedMap<std::int32_t, AdvertiseData>;  // by id

  void SyncData(const pb::AdvertisePosListResp& message);

  engine::OrderedMap<AdPosType, AdvertiseGroup> DataDict;
};

}  // namespace racer::progression
