#pragma once

#include "net/config/player_records.h"
#include "net/push/orders.h"
#include "net/push/routes.h"

namespace racer::economy {

class OfflineRes;

// The server has told the level of the gift boxes and when they were last claimed.
struct EventOfflineResUpdate {};

class OfflineResMsgHandler : public net::ManagerMsgHandler<OfflineRes> {
 public:
  using ManagerMsgHandler::ManagerMsgHandler;
  void AddListener() override;
};

// Gift boxes fill at home, one after another up to a limit, also while nobody plays. Reached with
// Context::Services<OfflineRes>().
class OfflineRes : public core::ManagerOf<OfflineRes, OfflineResMsgHandler> {
 public:
  // Of the count-down to the next box, which several views share.
  static constexpr const char* BoxTipCountDown = "OfflineResource_BoxTipCountDown";

  std::int32_t Level = -1;          // -1: the server has not told yet
  std::int64_t LastClaimTime = -1;  // Unix seconds

  bool IsSyncEnd() const { return Level != -1; }
  // Levels beyond the table count as its first or last one. Null only when there is no table.
  static const net::OfflineResLvCfg* GetOfflineResCfg(std::int32_t lv);
  const net::OfflineResLvCfg* GetOfflineResCfg() const { return GetOfflineResCfg(Level); }
  // False on levels on which none are packed.
  bool HasGifts() const;
  // Boxes that are full now.
  std::int32_t GetOwnedBoxCnt() const;
  // Seconds until the next one is full; -1 when there will be none.
  std::int32_t GetLeftTimeForNextBox() const;

  void ClaimResReq();
  void OnOfflineResSync(const pb::IdleSync& message);

 private:
  std::int32_t GetPassedTime() const;

  net::Orders orders;
};

}  // namespace racer::economy
