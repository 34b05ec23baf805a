#pragma once

#include <map>

#include "engine/data/template_event.h"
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
  // Replaces the animation with that key.
  void SetPlayableAnim(const std::string& key, engine::Tween tween);
  void Clear();

 private:
  std::vector<engine::Tween> tweens;
  std::map<std::string, engine::Tween> keyTweens;
};

// A piece of furniture. Taps and drags move its `content`.
class HubElement : public engine::Component, public ui::IHubInteract {
 public:
  HubElementType GetElementType() const { return elementType; }
  std::int32_t GetElementId() const { return HubDataUtil::ToElementId(elementType); }
  engine::Transform& GetContent() const { return content->GetTransform(); }

  void SetUnlock(bool unlock) { GetObject().SetActive(unlock); }
  // Makes the furniture pop up, and then bob until the player touches it.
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

// Furniture that cannot be moved.
class HubElementStatic : public HubElement {
 private:
  BOOST_DESCRIBE_CLASS(HubElementStatic, (HubElement), (), (), ())
};

// Furniture that the player can move.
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
  engine::TemplateEvent<> eventEnterSelect, eventExitSelect;

  BOOST_DESCRIBE_CLASS(HubElementDraggable, (HubElement), (), (),
                       (selectedMark, eventEnterSelect, eventExitSelect))
};

// The lamp, which switches the room between light and dark.
class HubInteractParlourLamp : public HubElementDraggable {
 public:
  void SetLight(bool enable);

 private:
  std::vector<engine::Ref<engine::SceneObject>> lightObj;  // visible while the lamp is on
  engine::Ref<engine::SpriteRenderer> tipRenderer;
  std::vector<engine::Ref<engine::Sprite>> tipSprites;  // off, on

  BOOST_DESCRIBE_CLASS(HubInteractParlourLamp, (HubElementDraggable), (), (),
                       (lightObj, tipRenderer, tipSprites))
};

// The capsule machine. Also works in other players' homes.
class HubInteractGacha : public HubElementStatic {
 public:
  void OnClickInteract() override;

 private:
  BOOST_DESCRIBE_CLASS(HubInteractGacha, (HubElementStatic), (), (), ())
};

// A wall, which blocks taps.
class HubInteractObstacle : public engine::Component, public ui::IHubInteract {
 public:
  void OnClickInteract() override {}

 private:
  BOOST_DESCRIBE_CLASS(HubInteractObstacle, (Component), (), (), ())
};

// A sign above a piece of furniture. A tap on it counts as a tap on the furniture.
class HubInteractTip3D : public engine::Component, public ui::IHubInteractSub {
 public:
  // Hides the sign in homes where it is not used.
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
