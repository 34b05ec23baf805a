/*
 * Moves a marker for each athlete along the progress bar. ItemCreate stores the race distance,
 * creates the markers once and puts them at the start, so it has to run before UpdateItemsAbsPos
 * turns distances into targets. The marker itself glides to its exact place, while SpreadFaces
 * shifts only the face inside it to prevent overlaps.
 */
#include "race/hud/progress_markers.h"

#include "core/events/event_bus.h"
#include "core/kits/collection_kit.h"
#include "engine/loop/time.h"
#include "engine/math/random.h"
#include "engine/scene/copy.h"
#include "engine/text/text.h"
#include "engine/ui/shape.h"
#include "race/effects/game_effect_manager.h"
#include "race/hud/hud_tools.h"
#include "race/room/battle_room_manager.h"
#include "race/units/game_core_manager.h"

namespace racer::race {

using namespace engine;

RACER_COMPONENT(DragonTipItem);
RACER_COMPONENT(RunCampDragonTipContentMag);

void DragonTipItem::SetDetail(int number) {
  if (number == 0) return;
  // Chosen once and used in every later position, so the marker keeps its height on the way.
  randomY = Random::Shared().Range(-RandomY, RandomY);
  numberText->SetText(std::to_string(number));
  // Numbers start at 1 and colors at 0.
  bg->SetFill(core::CollectionKit::GetElementSafe(bgColors, number - 1));
}

void DragonTipItem::SetFollowed(bool value) {
  if (value == isFollowed) return;
  isFollowed = value;
  GetTransform().SetLocalScale(value ? SelfScale : 1);
  halo->SetActive(value);
  if (value) GetObject().SetSiblingIndex(GetObject().GetParent()->GetChildren().size() - 1);
  ShowSelfEffect();
}

// Does nothing while the marker is inactive, because effects do not stay on inactive objects.
// OnFirstFrame calls this again.
void DragonTipItem::ShowSelfEffect() {
  // Recycling first means that repeated calls leave one effect at most, and that a marker no
  // longer followed loses its effect.
  if (BaseEffect* shown = selfEffect.Get()) shown->Recycle();
  if (!isFollowed || !GetObject().IsActiveInHierarchy()) return;
  selfEffect = GameEffectManager::Instance().ShowEffect("self_tip_effect", Vector3(0), face.Get());
}

void DragonTipItem::UpdateLocalPos(float posX, bool forceUpdate) {
  // A smaller value does not move the marker back: with a target of 100, an update to 90 keeps
  // 100.
  targetX = forceUpdate ? posX : std::max(targetX, posX);
  if (forceUpdate) GetTransform().SetLocalPosition({targetX, randomY, 0});
}

void DragonTipItem::UpdateLocalPosLerp() {
  constexpr float Rate = 10, AsideRate = 4;  // speeds of the smoothing, per second
  Transform& shown = face->GetTransform();
  // The face inherits the marker's scale, so the offset is divided by it: 14 at scale 1.4 becomes
  // 10 and appears as 14.
  shown.SetLocalPosition(Lerp(shown.GetLocalPosition(),
                              Vector3(aside / GetTransform().GetLocalScale().x, 0, 0),
                              AsideRate * Time::Delta()));
  const Vector3 position = GetTransform().GetLocalPosition();
  if (std::abs(targetX - position.x) <= 0.01f) return;
  // The factor is capped at 1, because a frame of 0.2 seconds would give 2 and overshoot the
  // target.
  GetTransform().SetLocalPosition(
      glm::mix(position, Vector3(targetX, randomY, 0), std::min(Rate * Time::Delta(), 1.0f)));
}

bool RunCampDragonTipContentMag::ItemEnable() const {
  return BattleRoomManager::Room().Animals.size() > 1;
}

void RunCampDragonTipContentMag::OnCreated() {
  core::Bus().Subscribe(Bind<&RunCampDragonTipContentMag::ChangeFollow>(this));
}

void RunCampDragonTipContentMag::ChangeFollow(const core::EventChangeFollow& change) {
  for (const auto& [unitId, item] : items) item->SetFollowed(unitId == change.UintId);
}

void RunCampDragonTipContentMag::CreateItem(int unitId) {
  DragonTipItem& item = Instantiate(*itemPrefab, itemContent.Get());
  item.SetDetail(unitId);
  items[unitId] = &item;
}

void RunCampDragonTipContentMag::ItemCreate(int dis) {
  distance = static_cast<float>(dis);
  // Later calls keep the existing markers. For a single athlete none are created, and the steps
  // below have nothing to do.
  if (items.empty() && ItemEnable()) {
    const AthleteCoreData& athletes = GameCoreManager::Instance().AthleteData;
    for (const auto& [unitId, athlete] : athletes.Units) CreateItem(unitId);
    // New markers have not heard of earlier changes, so the tracked one is highlighted here.
    ChangeFollow({athletes.TrackedUnit});
  }
  // Forced, because otherwise the targets of an earlier run would hold the markers ahead of the
  // start.
  for (const auto& [unitId, item] : items) item->UpdateLocalPos(-TipItemMaxPos, true);
  SpreadFaces();
}

// Keeps all numbers readable, in race order and as close to their exact positions as possible.
void RunCampDragonTipContentMag::SpreadFaces() {
  constexpr float Room = 38;
  order.clear();
  for (const auto& [unitId, item] : items) order.push_back({item->GetTarget(), unitId, item.Get()});
  // Equal targets are ordered by unit id, so these faces do not swap places between frames.
  std::sort(order.begin(), order.end());
  groups.clear();
  for (const Face& face : order) {
    groups.push_back({face.target, 1});
    // Merges while the previous group's right end passes this group's left end. The loop repeats
    // because a merged group is wider and may reach the one before it. Targets 0 and 20 have ends
    // at 19 and 1, so they become one group around 10.
    while (groups.size() > 1 &&
           groups[groups.size() - 2].GetEnd(Room) > groups.back().GetEnd(-Room)) {
      const Group next = groups.back();
      groups.pop_back();
      groups.back().Add(next);
    }
  }
  auto face = order.begin();
  for (const Group& group : groups) {
    const float half = Room * (group.count - 1) / 2;
    // Keeps the whole group on the bar. Two faces at -350 have a half of 19, so their middle moves
    // to -331 and they stand at -350 and -312. std::clamp needs a half of at most 350, which
    // allows 19 faces in a group.
    float place = std::clamp(group.middle, half - TipItemMaxPos, TipItemMaxPos - half) - half;
    // `face` runs on across the groups, because each group covers the next `count` entries of the
    // sorted order.
    for (float i = 0; i < group.count; ++i, ++face, place += Room) {
      face->item->SetFaceOffset(place - face->target);
    }
  }
}

void RunCampDragonTipContentMag::UpdateItemsAbsPos(const UnitDistances& distances) {
  for (const auto& [unitId, run] : distances) {
    const auto item = items.find(unitId);
    if (item == items.end()) continue;
    // Maps the ratio from 0 to 1 onto -350 to 350: three quarters of the distance gives 175.
    item->second->UpdateLocalPos((2 * GetRatio(run, distance) - 1) * TipItemMaxPos, false);
  }
  // Runs after the loop, because the grouping needs the new targets of all markers.
  SpreadFaces();
}

}  // namespace racer::race
