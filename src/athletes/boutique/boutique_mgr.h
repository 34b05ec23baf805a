#pragma once

#include "engine/base/delegate.h"
#include "engine/base/ordered_map.h"
#include "net/config/athlete_records.h"
#include "net/push/paid_order.h"
#include "net/push/routes.h"

namespace racer::athletes {

class BoutiqueMgr;

// What was drawn but given as something else, by its place among the rewards.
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

// Draws clothes from the boutique's machine; the server chooses them. Reached with
// Context::Services<BoutiqueMgr>().
class BoutiqueMgr : public core::ManagerOf<BoutiqueMgr, BoutiqueMsgHandler> {
 public:
  using Totals = net::BalanceSyncHandler::Totals;

  BoutiqueMgr();

  BoutiqueListener Listener;
  net::PaidOrder<Totals> Drawing;  // with what he had before

  static const net::CaptureSkinCfg& Config();
  // Whether a red dot invites to the machine.
  static bool CouldCost();

  // False when the last draw is still under way, or the request could not go out; the player hears
  // so. What was drawn comes through the listener, or to the lobby when he has left the machine.
  // letGo is called once when the machine has waited in vain.
  bool Capture(std::int32_t clawType, engine::Component& machine, std::function<void()> letGo);
  void OnDrawn(const std::vector<core::RewardData>& rewards,
               const TransformItems& transforms) const;

 private:
  // By what the player has now. False when nothing was drawn.
  bool FindLostGrant(const Totals& before) const;
};

}  // namespace racer::athletes
