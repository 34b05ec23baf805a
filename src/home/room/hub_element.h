#pragma once

#include <map>

#include "engine/data/authored_event.h"
#include "engine/tween/tween.h"
#include "home/hub/hub_data.h"
#include "home/room/hub_parts.h"
#include "ui/home/hub_interact.h"

namespace racer::home {

// Animations that are stopped together.
class HubInteractPlayData {
 public:
  HubInteractPlayData() = default;
  HubInteractPlayData(const HubInteractPlayData&) = delete;
  ~HubInteractPlayData() { Clear(); }

  void SetPlayableAnim(engine::Tween tween) { tweens.push_back(std::move(tween)); }
  // In place of the one with that key.
  void SetPlayableAnim(const std::string& key, engine::Tween tween);
  void Clear();

 private:
  std::vector<engine::Tween> tweens;
  std::map<std::string, engine::Tween> keyTweens;
};

// A piece of furniture. Its `content` is what taps and drags move.
class HubElement : public engine::Component, public ui::IHubInteract {
 public:
  HubElementType GetElementType() const { return elementType; }
  std::int32_t GetElementId() const { return HubDataUtil::ToElementId(elementType); }
  engine::Transform& GetContent() const { return content->GetTransform(); }

  void SetUnlock(bool unlock) { GetObject().SetActive(unlock); }
  // Pops up, and bobs until somebody touches it.
  engine::Tween PlayUnlockAnim();
  void ShowStars();
  void CloseUnlockAnim() { unlockAnim.Clear(); }

  void OnClickInteract() override;
  void OnDestroyed() override { CloseUnlockAnim(); }

 private:
  HubElementType elementType = HubElementType::None;
  engine::Ref<engine::SceneObject> content;
  HubInteractPlayData unlockAnim;

  BOOST_DESCRIBE_CLASS(HubElement, (Component), (), (), (elementType, content))
};

// Furniture that keeps its place.
class HubElementStatic : public HubElement {
 private:
  BOOST_DESCRIBE_CLASS(HubElementStatic, (HubElement), (), (), ())
};

// Furniture that the player carries about.
class HubElementDraggable : public HubElement, public ui::IHubInteractDrag {
 public:
  void EnterSelect() override;
  void ExitSelect() override;
  void OnDragStart() override;
  void OnDragging() override;
  void OnDragEnd() override;
  engine::Bounds CalBounds() const override { return Require<MonoOverlapping>().CalculateBounds(); }
  std::span<engine::Collider* const> OverlappingObjects() override {
    return Require<MonoOverlapping>().OverlappingObjects();
  }

 private:
  engine::Ref<MonoSelection> selectedMark;
  engine::AuthoredEvent<> eventEnterSelect, eventExitSelect;

  BOOST_DESCRIBE_CLASS(HubElementDraggable, (HubElement), (), (),
                       (selectedMark, eventEnterSelect, eventExitSelect))
};

// The lamp, which makes the room light or dark.
class HubInteractParlourLamp : public HubElementDraggable {
 public:
  void SetLight(bool enable);

 private:
  std::vector<engine::Ref<engine::SceneObject>> lightObj;  // there while it is on
  engine::Ref<engine::SpriteRenderer> tipRenderer;
  std::vector<engine::Ref<engine::Sprite>> tipSprites;  // off, on

  BOOST_DESCRIBE_CLASS(HubInteractParlourLamp, (HubElementDraggable), (), (),
                       (lightObj, tipRenderer, tipSprites))
};

// The machine with the capsules, also in other players' homes.
class HubInteractGacha : public HubElementStatic {
 public:
  void OnClickInteract() override;

 private:
  BOOST_DESCRIBE_CLASS(HubInteractGacha, (HubElementStatic), (), (), ())
};

// A wall: taps end there.
class HubInteractObstacle : public engine::Component, public ui::IHubInteract {
 public:
  void OnClickInteract() override {}

 private:
  BOOST_DESCRIBE_CLASS(HubInteractObstacle, (Component), (), (), ())
};

// A sign over a piece of furniture. Tapping it is tapping the furniture.
class HubInteractTip3D : public engine::Component, public ui::IHubInteractSub {
 public:
  // Nothing changes in homes where it has no business.
  void SetActive(bool active);
  void OnCreated() override;
  void OnEnabled() override;  // pops up and bobs
  void OnDisabled() override { engine::Tween::KillAll(GetObject()); }

 private:
  bool showsAtHome = true, showsOnVisits = false;
  float size = 1;
  engine::Vector3 place{0};  // at rest

  BOOST_DESCRIBE_CLASS(HubInteractTip3D, (Component), (SetActive), (), (showsAtHome, showsOnVisits))
};

}  // namespace racer::home
