#pragma once

#include "engine/base/delegate.h"
#include "engine/base/ordered_map.h"
#include "net/config/athlete_records.h"
#include "net/push/paid_order.h"
#include "net/push/routes.h"

namespace racer::athletes {

class BoutiqueMgr;

// Prizes that were converted into something else, by index in the list of rewards.
using TransformItems = engine::OrderedMap<std::int32_t, pb::TransformItem>;

struct BoutiqueListener {
  engine::Event<const std::vector<core::RewardData>&, const TransformItems&> OnCaptureSkinComplete;
};

class BoutiqueMsgHandler : public net::ManagerMsgHandler<BoutiqueMgr> {
 public:
  using ManagerMsgHandler::ManagerMsgHandler;
  void AddListener() override;
  void OnCaptureSuccess(const pb::ItemChangeResp& grant);
};

// Draws clothes from the boutique's machine. The server chooses them. Available as
// Context::Services<BoutiqueMgr>().
class BoutiqueMgr : public core::ManagerOf<BoutiqueMgr, BoutiqueMsgHandler> {
 public:
  using Totals = net::BalanceSyncHandler::Totals;

  BoutiqueMgr();

  BoutiqueListener Listener;
  net::PaidOrder<Totals> Drawing;  // the draw in progress, with the totals before it

  static const net::CaptureSkinCfg& Config();
  // Whether the machine's red dot is lit.
  static bool CouldCost();

  // Returns false, and tells the player, if the last draw is still in progress or the request could
  // not be sent. Prizes arrive through the listener, or in the lobby if the player has left the
  // machine. `onStopWaiting` is called once if no answer arrives in time.
  bool Capture(std::int32_t clawType, engine::Component& machine,
               std::function<void()> onStopWaiting);
  void OnDrawn(const std::vector<core::RewardData>& rewards,
               const TransformItems& transforms) const;

 private:
  // Finds the result of a draw from what the player has now. Returns false if nothing was drawn.
  bool RecoverLostDraw(const Totals& before) const;
};

}  // namespace racer::athletes
