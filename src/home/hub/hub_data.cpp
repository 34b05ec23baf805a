/*
 * Converts homes between server messages and HubData, and furniture types to and from item IDs.
 * ParseMaps does the shared work for both kinds of message: ParseData refills an existing home
 * with it, ToHubDataGuest a new one. CompareData reads a message through the same GetPlays filter,
 * so entries that parsing would drop do not count as differences. Positions are floats in HubData
 * and whole hundredths in messages, so a round trip loses a little precision.
 */
#include "home/hub/hub_data.h"

#include <algorithm>

#include "core/items/reward_data.h"
#include "core/settings/game_config.h"
#include "net/push/map_entries.h"
#include "roster/athletes/athlete_info.h"

namespace racer::home {

using core::GameConfig;
using core::ResMainType;
using net::UniqueEntries;

namespace {

// The remainder that marks an item ID as furniture: ToElementId adds it and ToElementType tests
// for it.
constexpr int MainType = static_cast<int>(ResMainType::HubElement);

// Returns the athletes on furniture. Servers may also list athletes that have left their furniture
// or the home.
template <class Layout>
auto GetPlays(const Layout& message) {
  const auto living = UniqueEntries(message.athletelayout());
  auto plays = UniqueEntries(message.athleteplaymap());
  for (auto play = plays.begin(); play != plays.end();) {
    // An interactid of 0 means that the athlete plays on nothing, so such an entry is dropped like
    // that of an athlete who has moved out.
    const bool isThere = play->second->value().interactid() != 0 && living.contains(play->first);
    play = isThere ? std::next(play) : plays.erase(play);
  }
  return plays;
}

// Adds to the containers without emptying them, so hubData must be new or cleared. It is a
// template because the player's own home and a visited one arrive as different message types.
template <class Layout>
void ParseMaps(HubData& hubData, const Layout& message) {
  for (const auto& [id, entry] : UniqueEntries(message.athletelayout())) {
    hubData.AthleteLayout.insert(id);
  }
  for (const auto& [id, entry] : GetPlays(message)) {
    hubData.AthletePlayDict[id] = {id, entry->value().playindex(), entry->value().interactid()};
  }
  for (const auto& [id, entry] : UniqueEntries(message.interactunitstatemap())) {
    hubData.InteractStateDict[id] = entry->value().state();
  }
  for (const auto& [id, entry] : UniqueEntries(message.interactunitmap())) {
    if (entry->value().has_pos()) {
      hubData.InteractPosDict[id] = HubDataUtil::ToVector3(entry->value().pos());
    }
  }
}

// Whether the message has exactly these keys, with the same values.
template <class Dict, class Entries, class Same>
bool IsSame(const Dict& dict, const Entries& sent, Same same) {
  // The loop below looks up the home's own keys and would miss extra ones in the message: {1}
  // against {1, 2} would pass without this test.
  if (dict.size() != sent.size()) return false;
  return std::ranges::all_of(dict, [&](const auto& own) {
    const auto found = sent.find(own.first);
    return found != sent.end() && same(own.second, found->second->value());
  });
}

}  // namespace

HubElementType HubAthletePlayState::GetElementType() const {
  return HubDataUtil::ToElementType(InteractId);
}

std::int32_t HubDataUtil::ToElementId(HubElementType type) {
  if (type == HubElementType::None) return 0;
  return static_cast<std::int32_t>(type) * GameConfig::INT_HUNDRED + MainType;
}

// Undoes ToElementId: Fridge (4) becomes 4 * INT_HUNDRED + MainType, whose remainder is MainType
// and whose quotient is 4. This needs MainType to stay below INT_HUNDRED.
HubElementType HubDataUtil::ToElementType(std::int32_t itemId) {
  if (itemId % GameConfig::INT_HUNDRED != MainType) return HubElementType::None;
  return static_cast<HubElementType>(itemId / GameConfig::INT_HUNDRED);
}

engine::Vector3 HubDataUtil::ToVector3(const pb::Pos& pos) {
  return engine::Vector3(pos.x(), pos.y(), pos.z()) * 0.01f;
}

pb::Pos HubDataUtil::ToPos(engine::Vector3 position) {
  pb::Pos pos;
  // The cast cuts toward zero instead of rounding: 1.239 is sent as 123 and read back as 1.23.
  pos.set_x(static_cast<std::int32_t>(position.x * 100));
  pos.set_y(static_cast<std::int32_t>(position.y * 100));
  pos.set_z(static_cast<std::int32_t>(position.z * 100));
  return pos;
}

void HubDataUtil::ParseData(HubData& hubData, const pb::HomeSelfLayout& message) {
  // Without this, athletes and furniture that the message no longer lists would stay in the home.
  ClearData(hubData);
  hubData.ModeType = HubModeType::UserMode;
  ParseMaps(hubData, message);
}

std::shared_ptr<HubDataGuest> HubDataUtil::ToHubDataGuest(const pb::HomeOtherLayout& message) {
  constexpr int Liked = 1;
  auto guest = std::make_shared<HubDataGuest>();
  guest->ModeType = HubModeType::GuestMode;
  ParseMaps(*guest, message);
  guest->UserInfo = message.userinfo();
  guest->PraiseState = message.praisestate() == Liked;
  for (const auto& [id, entry] : UniqueEntries(message.unlockmap())) {
    guest->UnlockedInteract.insert(id);
  }
  for (const auto& [id, entry] : UniqueEntries(message.athleteinfomap())) {
    guest->AthleteInfoDict[id] = roster::AthleteInfoExt::ToAthlete(entry->value());
  }
  return guest;
}

bool HubDataUtil::CompareData(const HubData& hubData, const pb::HomeSelfLayout& message) {
  // Equal sizes plus containment of all own IDs mean equal sets, whatever the order in the
  // message.
  const auto living = UniqueEntries(message.athletelayout());
  return hubData.AthleteLayout.size() == living.size() &&
         std::ranges::all_of(hubData.AthleteLayout,
                             [&](std::int32_t id) { return living.contains(id); }) &&
         IsSame(hubData.AthletePlayDict, GetPlays(message),
                [](const HubAthletePlayState& own, const pb::AthletePlayState& sent) {
                  return own.PlayIndex == sent.playindex() && own.InteractId == sent.interactid();
                }) &&
         IsSame(hubData.InteractStateDict, UniqueEntries(message.interactunitstatemap()),
                [](std::int32_t own, const auto& sent) { return own == sent.state(); }) &&
         IsSame(hubData.InteractPosDict, UniqueEntries(message.interactunitmap()),
                [](engine::Vector3 own, const auto& sent) {
                  // ToPos cuts off less than 0.01 per axis, which over three axes is a distance of
                  // at most about 0.0173. A limit of 0.02 therefore accepts a position that has
                  // merely been sent and returned.
                  constexpr float Rounding = 0.02f;
                  return glm::distance(own, HubDataUtil::ToVector3(sent.pos())) < Rounding;
                });
}

void HubDataUtil::ClearData(HubData& hubData) {
  hubData.AthleteLayout.clear();
  ClearStateData(hubData);
}

void HubDataUtil::ClearStateData(HubData& hubData) {
  hubData.AthletePlayDict.clear();
  hubData.InteractStateDict.clear();
  hubData.InteractPosDict.clear();
}

}  // namespace racer::home
