#pragma once

#include "net/config/player_records.h"
#include "net/push/orders.h"
#include "net/push/routes.h"

namespace racer::economy {

class OfflineRes;

// Published when the server has sent the gift boxes' level and the time of the last claim.
struct EventOfflineResUpdate {};

class OfflineResMsgHandler : public net::ManagerMsgHandler<OfflineRes> {
 public:
  using ManagerMsgHandler::ManagerMsgHandler;
  void AddListener() override;
};

// The gift boxes at home. They fill one after another, up to a limit, even while the game is
// closed. Available as Context::Services<OfflineRes>().
class OfflineRes : public core::ManagerOf<OfflineRes, OfflineResMsgHandler> {
 public:
  // Key of the countdown to the next box, which several views share.
  static constexpr const char* BoxTipCountDown = "OfflineResource_BoxTipCountDown";

  std::int32_t Level = -1;          // -1 until the server has sent it
  std::int64_t LastClaimTime = -1;  // Unix seconds

  bool IsSyncEnd() const { return Level != -1; }
  // Clamps the level to the table's range. Returns null only if the table is empty.
  static const net::OfflineResLvCfg* GetOfflineResCfg(std::int32_t lv);
  const net::OfflineResLvCfg* GetOfflineResCfg() const { return GetOfflineResCfg(Level); }
  // False at levels without gift boxes.
  bool HasGifts() const;
  // The number of full boxes.
  std::int32_t GetOwnedBoxCnt() const;
  // Seconds until the next box is full, or -1 if no more boxes will fill.
  std::int32_t GetLeftTimeForNextBox() const;

  void ClaimResReq();
  void OnOfflineResSync(const pb::IdleSync& message);

 private:
  std::int32_t GetPassedTime() const;

  net::Orders orders;
};

}  // namespace racer::economy
