#pragma once

#include "core/dialog/dialog.h"
#include "engine/tween/tween.h"
#include "modes/arena/arena_screens.h"
#include "modes/selection/select_many_ath_panel.h"
#include "modes/selection/select_many_scene.h"

namespace racer::core {
struct EventMatchCancel;
struct EventStateReceived;
}  // namespace racer::core
namespace racer::economy {
class ResourceCostTips;
}  // namespace racer::economy
namespace racer::net {
struct EventPushRefused;
}
namespace racer::ui {
class AnimatedButton;
}

namespace racer::modes {

class ArenaPowerLevel;
class ArenaTicketDisplayItem;

// The podium of a lineup, with places for the opponent's athletes. Not used yet.
class ArenaSelectScene : public SelectManyScene {
 public:
  const std::vector<engine::Ref<engine::SceneObject>>& GetOtherAthContent() const {
    return otherAthContent;
  }

 private:
  std::vector<engine::Ref<engine::SceneObject>> otherAthContent;

  BOOST_DESCRIBE_CLASS(ArenaSelectScene, (SelectManyScene), (), (), (otherAthContent))
};

// Base of both lineup dialogs: the selection panel, the lineup's power, and a button that looks
// disabled while there is nothing to confirm.
template <class Context>
class ArenaSelectDialog : public core::Dialog<Context> {
 public:
  // Called when another dialog over this one closes or opens.
  void ActiveDialog() override;
  void InactiveDialog() override;
  bool HandleBackEvent() override;
  virtual void OnBack() = 0;
  virtual void OnConfirm() = 0;

  void OnDestroyed() override { levelAnim.Kill(); }

 protected:
  void ShowAppearance() override {}
  void OnClosed() override { panel->ClearAnimals(); }
  // Whether every position of the lineup is filled.
  bool ReachBattleCond() const;
  virtual bool CanConfirm() const = 0;
  void CheckGo();

  engine::Ref<SelectManyAthPanel> panel;
  SelectManyAthPanelCtx ctx;

 private:
  void LevelPanelUpdate();

  engine::Ref<ArenaPowerLevel> powerLevel;
  engine::Ref<ui::AnimatedButton> confirmBtn;
  std::string confirmFace, disabledFace;
  engine::Tween levelAnim;

  BOOST_DESCRIBE_CLASS(ArenaSelectDialog, (core::Dialog<Context>), (OnBack, OnConfirm), (panel),
                       (powerLevel, confirmBtn, confirmFace, disabledFace))
};

// Selects the lineup against one opponent, and starts the race.
class ArenaSelectAttackDialog : public ArenaSelectDialog<ArenaSelectAttackCtx> {
 public:
  void Show() override;
  void OnConfirm() override;
  void OnBack() override;
  void ActiveDialog() override;

  void OnCreated() override;

 protected:
  bool CanConfirm() const override { return ReachBattleCond(); }

 private:
  void InitData();
  void InitView();
  static std::vector<std::int32_t> PrepareSelect();
  void OnMatchCancel(const core::EventMatchCancel&);
  void OnRivals(const EventArenaMatchList&);
  static void OfferTickets();

  engine::Ref<ArenaTicketDisplayItem> arenaTicketDisplayItem;
  engine::Ref<economy::ResourceCostTips> resTip;

  BOOST_DESCRIBE_CLASS(ArenaSelectAttackDialog, (ArenaSelectDialog<ArenaSelectAttackCtx>), (), (),
                       (arenaTicketDisplayItem, resTip))
};

// Selects the lineup that defends the player against attacks.
class ArenaSelectDefenseDialog : public ArenaSelectDialog<void> {
 public:
  void Show() override;
  void OnConfirm() override;
  void OnBack() override;

 protected:
  bool CanConfirm() const override { return HadChange(); }

 private:
  bool HadChange() const { return *ctx.SelectAth != oldSelectAth; }
  void OnRefused(const net::EventPushRefused& refusal);
  void OnStateReceived(const core::EventStateReceived&);
  void OnArenaUpdate(const EventArenaUpdate&);
  void ShowSaved();
  static std::vector<std::int32_t> PrepareSelect();
  // The first `hadSelect` positions stay as they were saved.
  static std::vector<std::int32_t> GetShowSelect(std::size_t hadSelect);

  std::vector<std::int32_t> oldSelectAth;  // the lineup that is saved or being saved

  BOOST_DESCRIBE_CLASS(ArenaSelectDefenseDialog, (ArenaSelectDialog<void>), (), (), ())
};

}  // namespace racer::modes
