/*
 * Converts server messages and rewards into AthleteInfo objects and works out what to show for
 * them. A message goes through the first ToAthlete overload, which copies the plain fields itself
 * and leaves nested progress and badges to the helpers above. The reward overload builds an
 * athlete for display, in which whatever the reward does not determine keeps its default. Both
 * return a new object, so a change to it does not reach the roster.
 */
#include "roster/athletes/athlete_info.h"

#include "core/services/context.h"
#include "net/config/boot_config_manager.h"
#include "net/push/map_entries.h"
#include "roster/athletes/athlete.h"
#include "roster/model/dress_up_util.h"
#include "ui/items/res_display_handler.h"

namespace racer::roster {
namespace {

using NumberMap = engine::OrderedMap<std::int32_t, std::int32_t>;

NumberMap ToMap(const google::protobuf::RepeatedPtrField<pb::Int32Entry>& entries) {
  NumberMap map;
  for (const auto& [key, entry] : net::UniqueEntries(entries)) map[key] = entry->value();
  return map;
}

AthleteBasicInfo ToAthleteBasic(const pb::AthleteBasicInfo& message) {
  return {.Star = message.star(),
          .ModelId = message.modelid(),
          .CombatPower = message.combatpower(),
          .PowerLv = message.powerlv(),
          .RegisterTime = message.registertime(),
          .StatsCurrMap = ToMap(message.statscurrmap()),
          .TraitDict = ToMap(message.traitmap())};
}

BadgeInfo ToBadgeInfo(const pb::BadgeInfo& message) {
  BadgeInfo info{.UnlockBadge = message.unlockbadge(), .MaxBadgeCnt = message.maxbadgecnt()};
  // Empty slots arrive as IDs of 0 or less and are dropped, so an index in the result is not a
  // slot number: 1003, 0, 3002 becomes 1003, 3002.
  std::ranges::copy_if(message.badge(), std::back_inserter(info.Badge),
                       [](std::int32_t id) { return id > 0; });
  return info;
}

}  // namespace

std::string AthleteInfo::GetDisplayName() const {
  return Name.empty() ? ui::ResDisplayHandler::GetNameText(BasicInfo.ModelId) : Name;
}

engine::OrderedMap<FashionPartType, std::int32_t> AthleteInfo::GetFashionDict() const {
  engine::OrderedMap<FashionPartType, std::int32_t> parts;
  for (const std::int32_t itemId : FashionSet) {
    // Items without a known part are left out. If two items share a part, the later one in the set
    // replaces the earlier one.
    if (const auto part = DressUpUtil::FindPart(itemId)) parts[*part] = itemId;
  }
  return parts;
}

std::shared_ptr<AthleteInfo> AthleteInfoExt::ToAthlete(const pb::AthleteInfo& message) {
  auto athlete = std::make_shared<AthleteInfo>();
  athlete->Id = message.id();
  athlete->Name = message.name();
  athlete->Lv = message.lv();
  // The order of the message is kept because the first skill counts as the natural one.
  for (const pb::Skill& skill : message.skills()) {
    athlete->Skills.push_back({skill.id(), skill.lv()});
  }
  athlete->SkinId = message.skinid();
  for (const std::int32_t itemId : message.clothes()) athlete->FashionSet.insert(itemId);
  athlete->BasicInfo = ToAthleteBasic(message.athletebasicinfo());
  athlete->BadgeInfo = ToBadgeInfo(message.badgeinfo());
  return athlete;
}

std::shared_ptr<AthleteInfo> AthleteInfoExt::ToAthlete(const core::RewardData& reward) {
  auto athlete = std::make_shared<AthleteInfo>();
  switch (reward.GetMainType()) {
    case core::ResMainType::Animal:
      athlete->BasicInfo.ModelId = reward.ItemId;
      break;
    case core::ResMainType::Skin:
      athlete->BasicInfo.ModelId = SkinUtil::SkinToAnimal(reward.ItemId);
      athlete->SkinId = reward.ItemId;
      break;
    // Here ItemId is the ID of an owned athlete, not a species. The athlete is copied, so the
    // caller cannot alter the object that the screens share. Without a roster service or a
    // matching athlete, the result stays blank with ModelId 0.
    case core::ResMainType::Athlete: {
      auto* const roster = core::Context::FindService<Athlete>();
      const auto own = roster ? roster->Find(reward.ItemId) : nullptr;
      if (own) *athlete = *own;
      break;
    }
    default:
      break;
  }
  return athlete;
}

}  // namespace racer::roster
