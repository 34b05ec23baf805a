#pragma once

#include <string>
#include <vector>

#include "core/events/launch_events.h"
#include "core/items/reward_data.h"
#include "engine/base/ordered_map.h"
#include "net/push/routes.h"
#include "net/push/silent_changes.h"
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
  void OnStateTold(const core::EventStateTold&);

  bool isKnown = false;  // the server has told all clothes; a later state may bring new ones
};

// Published for clothes that the player has got, and again when he has looked at them.
struct EventNewDressUpAdd {
  std::int32_t ItemId = 0;
};
struct EventNewDressUpDel {
  std::int32_t ItemId = 0;
};

// The player's skins and fashion items, and who wears them. Reached with
// Context::Services<AthleteDressUp>().
class AthleteDressUp : public core::ManagerOf<AthleteDressUp, AthleteDressUpMsgHandler> {
 public:
  static constexpr std::int32_t TakeOff = -1;

  engine::OrderedSet<std::int32_t> ItemSet;
  engine::OrderedSet<std::int32_t> NewItemSet;  // not looked at yet

  void Init() override;

  // What the first state of a login tells was there before.
  void AddItemById(std::int32_t itemId, bool isNew);
  void RemoveItem(std::int32_t itemId);
  void RemoveNewItem(std::int32_t itemId);
  void UpdateRedDot() const;
  // Where the red dot of a new item is; skins belong to no part.
  static std::string GetRedDotPath(roster::FashionPartType part, std::int32_t itemId);
  // Whether there is something new for athletes of that species.
  bool NewDressUpRedDot(std::int32_t modelId) const;

  // Dresses an athlete of the roster and tells the server; TakeOff undresses the part or the skin.
  void UploadFashion(std::int32_t athleteId, roster::FashionPartType part, std::int32_t itemId);
  void UploadSkin(std::int32_t athleteId, std::int32_t skinId);
  void OnStateTold();

 private:
  struct Look {
    std::int32_t SkinId = 0;
    engine::OrderedSet<std::int32_t> FashionSet;
    bool operator==(const Look&) const = default;
    BOOST_DESCRIBE_CLASS(Look, (), (SkinId, FashionSet), (), ())
  };
  static Look GetLook(const roster::AthleteInfo& athlete);
  static void PutOn(const Look& look, roster::AthleteInfo& athlete);
  void Tell(const roster::AthleteInfo& athlete, const Look& before);

  static void SetRedDot(std::int32_t itemId, bool active);
  void UpdateNewStore() const;

  using Looks = net::SilentChanges<Look>;
  // The server keeps it from wearing that: it looks as before.
  void TakeBack(const Looks::Changes& refused);

  Looks changes;  // by athlete
};

}  // namespace racer::athletes
