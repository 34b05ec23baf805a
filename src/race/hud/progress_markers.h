#pragma once

#include <string>
#include <tuple>
#include <vector>

#include "core/events/race_events.h"
#include "engine/scene/rect_transform.h"
#include "race/effects/base_effect.h"
#include "race/room/unit_states.h"

namespace racer::engine {
class Shape;
class Text;
}  // namespace racer::engine

namespace racer::race {

// An athlete's marker on the progress bar.
class DragonTipItem : public engine::Component {
 public:
  void SetDetail(int number);
  // Highlights the tracked athlete's marker, and draws it above the other markers.
  void SetFollowed(bool value);
  // Moves the marker forward smoothly or, with forceUpdate, anywhere at once.
  void UpdateLocalPos(float posX, bool forceUpdate);
  float GetTarget() const { return targetX; }
  // Offsets the face from the exact position, so that other markers do not cover it.
  void SetFaceOffset(float value) { aside = value; }

  void OnFirstFrame() override { ShowSelfEffect(); }
  void OnUpdate() override { UpdateLocalPosLerp(); }

 private:
  static constexpr float RandomY = 5, SelfScale = 1.4f;

  void UpdateLocalPosLerp();
  void ShowSelfEffect();

  engine::Ref<engine::Text> numberText;
  engine::Ref<engine::Shape> bg;
  engine::Ref<engine::SceneObject> halo, face;
  std::vector<std::string> bgColors;  // by the athlete's number
  float randomY = 0, targetX = 0, aside = 0;
  bool isFollowed = false;
  EffectHandle selfEffect;

  BOOST_DESCRIBE_CLASS(DragonTipItem, (Component), (), (), (numberText, bg, halo, face, bgColors))
};

// The markers of the progress bar.
class RunCampDragonTipContentMag : public engine::Component {
 public:
  void ItemCreate(int dis);
  void UpdateItemsAbsPos(const UnitDistances& distances);
  // Whether the markers are shown. They are not if there is only one athlete.
  bool ItemEnable() const;

  void OnCreated() override;

 private:
  static constexpr float TipItemMaxPos = 350;  // x of the finish; the start is at -350

  void CreateItem(int unitId);
  void SpreadFaces();
  void ChangeFollow(const core::EventChangeFollow& change);

  engine::Ref<DragonTipItem> itemPrefab;
  engine::Ref<engine::SceneObject> itemContent;
  engine::OrderedMap<int, engine::Ref<DragonTipItem>> items;
  float distance = 0;

  // Used by SpreadFaces. The lists are members to avoid allocations, because SpreadFaces runs in
  // each frame.
  struct Face {
    float target;
    int unitId;
    DragonTipItem* item;
    bool operator<(const Face& other) const {
      return std::tie(target, unitId) < std::tie(other.target, other.unitId);
    }
  };
  // Overlapping markers, placed side by side around their center.
  struct Group {
    float middle, count;
    float GetEnd(float room) const { return middle + room * count / 2; }
    void Add(const Group& next) {
      middle = (middle * count + next.middle * next.count) / (count + next.count);
      count += next.count;
    }
  };
  std::vector<Face> order;
  std::vector<Group> groups;

  BOOST_DESCRIBE_CLASS(RunCampDragonTipContentMag, (Component), (), (), (itemPrefab, itemContent))
};

}  // namespace racer::race
