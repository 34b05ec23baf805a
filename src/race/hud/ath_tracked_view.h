#pragma once

#include <functional>
#include <optional>
#include <string>

#include "core/events/race_events.h"
#include "engine/scene/scene_object.h"
#include "engine/tween/tween.h"
#include "race/hud/i_run_view.h"
#include "race/room/unit_states.h"
#include "ui/pools/instantiate_pool.h"

namespace racer::engine {
class Canvas;
class CanvasGroup;
class Icon;
class Text;
}  // namespace racer::engine

namespace racer::race {

struct AthTrackedCtx {
  int ModelId = 0, SkinId = 0, UnitId = 0;
  int Rank = 1;
  bool IsSelect = false;
  std::function<void(int unitId)> OnClick;
};

// The portrait of one of the player's athletes, with its current rank.
class AthTrackedItem : public engine::Component {
 public:
  void Setup(AthTrackedCtx ctx);
  void SetSelect(bool isSelect) { Select->SetActive(isSelect); }
  void SetRankNum(int rank);
  // Shows the rank at the finish, as a medal.
  void SetFinalRank(int rank);
  void OnClick() {
    if (ViewModule.OnClick) ViewModule.OnClick(ViewModule.UnitId);
  }

 private:
  engine::Ref<engine::Icon> HeadImage;
  engine::Ref<engine::SceneObject> Select, place, Complete;
  engine::Ref<engine::Icon> rankIcon;
  std::vector<std::string> rankIcons;  // by rank
  engine::Ref<engine::Text> rankNum, rankEx;
  AthTrackedCtx ViewModule;
  int shownRank = 0;

  BOOST_DESCRIBE_CLASS(AthTrackedItem, (Component), (OnClick), (),
                       (HeadImage, Select, place, Complete, rankIcon, rankIcons, rankNum, rankEx))
};

// Lets the player choose which athlete the camera, HUD and controls follow. Stays visible when that
// athlete has finished.
class AthTrackedView : public engine::Component, public IRunView {
 public:
  RunViewType GetViewType() const override { return RunViewType::TrackedView; }
  void InitView() override;
  void DisposeView() override;
  void ShowView() override;
  void HideView() override { Active = true; }
  void UpdateView(const UnitStateMap& unitStateMap);

 private:
  static constexpr float ShowDuration = 0.6f;

  std::vector<AthTrackedCtx> MakeContexts();
  void OnClick(int unitId);
  void ReceiveFinishResult(const core::EventReceiveFinishResult&) { Fade(false); }
  void StopGame(const core::EventStopGame&) { Fade(false); }
  void Fade(bool isShown);

  engine::Ref<engine::CanvasGroup> canvasGroup;
  engine::Ref<AthTrackedItem> itemPre;
  engine::Ref<engine::SceneObject> itemParent;
  engine::Ref<engine::Canvas> canvas;

  engine::OrderedMap<int, engine::Ref<AthTrackedItem>> itemDict;
  std::optional<ui::InstantiatePool<AthTrackedItem>> itemPool;
  int viewId = 0;                       // unit of the selected button
  engine::OrderedSet<int> HadComplete;  // units whose rank is final
  engine::Tween fade;

  BOOST_DESCRIBE_CLASS(AthTrackedView, (Component), (), (),
                       (canvasGroup, itemPre, itemParent, canvas))
};

}  // namespace racer::race
