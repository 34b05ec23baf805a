#pragma once

#include <string>
#include <vector>

#include "core/events/launch_events.h"
#include "core/items/reward_data.h"
#include "engine/base/ordered_map.h"
#include "net/push/optimistic_changes.h"
#include "net/push/routes.h"
#include "roster/model/fashion_part_type.h"

namespace racer::net {
struct EventConfigUpdated;
}
namespace racer::roster {
struct AthleteInfo;
}

namespace racer::athletes {

class AthleteDressUp;

class AthleteDressUpMsgHandler : public net::ManagerMsgHandler<AthleteDressUp> {
 public:
  using ManagerMsgHandler::ManagerMsgHandler;
  void AddListener() override;

 private:
  void OnItems(const std::vector<core::RewardData>& items, bool sync);
  void OnConfigUpdated(const net::EventConfigUpdated& event);
  void OnStateReceived(const core::EventStateReceived&);

  bool isKnown = false;  // the first sync is complete; later items are new
};

// Published when the player receives new clothes (Add), and when they have viewed them (Del).
struct EventNewDressUpAdd {
  std::int32_t ItemId = 0;
};
struct EventNewDressUpDel {
  std::int32_t ItemId = 0;
};

// The player's skins and fashion items, and which athletes wear them. Available as
// Context::Services<AthleteDressUp>().
class AthleteDressUp : public core::ManagerOf<AthleteDressUp, AthleteDressUpMsgHandler> {
 public:
  static constexpr std::int32_t TakeOff = -1;

  engine::OrderedSet<std::int32_t> ItemSet;
  engine::OrderedSet<std::int32_t> NewItemSet;  // not viewed yet

  void Init() override;

  // `isNew` is false for items in the first sync after login.
  void AddItemById(std::int32_t itemId, bool isNew);
  void RemoveItem(std::int32_t itemId);
  void RemoveNewItem(std::int32_t itemId);
  void UpdateRedDot() const;
  // The path of a new item's red dot. For skins, the part is None.
  static std::string GetRedDotPath(roster::FashionPartType part, std::int32_t itemId);
  // Whether there are new clothes for athletes of the species.
  bool NewDressUpRedDot(std::int32_t modelId) const;

  // Dress one of the player's athletes and notify the server. TakeOff removes the item or the skin.
  void UploadFashion(std::int32_t athleteId, roster::FashionPartType part, std::int32_t itemId);
  void UploadSkin(std::int32_t athleteId, std::int32_t skinId);
  void OnStateReceived();

 private:
  struct Look {
    std::int32_t SkinId = 0;
    engine::OrderedSet<std::int32_t> FashionSet;
    bool operator==(const Look&) const = default;
    BOOST_DESCRIBE_CLASS(Look, (), (SkinId, FashionSet), (), ())
  };
  static Look GetLook(const roster::AthleteInfo& athlete);
  static void PutOn(const Look& look, roster::AthleteInfo& athlete);
  void UploadChange(const roster::AthleteInfo& athlete, const Look& before);

  static void SetRedDot(std::int32_t itemId, bool active);
  void UpdateNewStore() const;

  using Looks = net::OptimisticChanges<Look>;
  // Restores the previous look of athletes if the server has refused a change.
  void RollBack(const Looks::Changes& refused);

  Looks changes;  // by athlete
};

}  // namespace racer::athletes
