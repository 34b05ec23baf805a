#pragma once

#include <deque>
#include <functional>
#include <vector>

#include "athletes/boutique/boutique_mgr.h"
#include "athletes/boutique/boutique_screens.h"
#include "core/dialog/dialog.h"

namespace racer::economy {
class ResDetailAnimalView;
class ResDetailItemView;
}  // namespace racer::economy
namespace racer::athletes {
class CaptureBtns;
}

namespace racer::athletes {

class BoutiqueShop3DContent;

// What was drawn, and what the player received for it. They differ if the player already had the
// item.
struct BoutiquePrize {
  core::RewardData drawn, given;
  bool IsTransformed() const { return drawn.ItemId != given.ItemId; }
};

// Describes the prize behind the curtain.
class BoutiqueRewardPanel : public engine::Component {
 public:
  void ShowRewardUI(const BoutiquePrize& prize);

 private:
  engine::Ref<economy::ResDetailItemView> rewardContent;
  engine::Ref<economy::ResDetailAnimalView> animalContent;
  engine::Ref<engine::SceneObject> boutiqueTransformContent;  // "You already had this item"

  BOOST_DESCRIBE_CLASS(BoutiqueRewardPanel, (Component), (), (),
                       (rewardContent, animalContent, boutiqueTransformContent))
};

// Lets the player draw, and reveals the prizes one after another.
class BoutiquePanel : public engine::Component {
 public:
  std::function<void(bool isDrawing)> OnCapture;

  void Setup();
  void TabToContinue();

  void OnCreated() override;
  void OnEnabled() override;
  void OnDestroyed() override;

 private:
  void OnCaptureClick(const net::CaptureCostCfg& costCfg);
  void OnCaptureComplete(const std::vector<core::RewardData>& rewards,
                         const TransformItems& transformItems);
  void OnCaptureFailed();

  // Reveals the next prize that has a model. Prizes without one fly to their counters.
  void TryShowReward();
  engine::Task<> Reveal(BoutiquePrize prize);
  engine::Task<> ReturnToShop();
  void ShowShopContent() { Show(true, false); }
  void ShowRewardContent() { Show(false, true); }
  void HideAll();
  void Show(bool isShop, bool isReward);

  engine::Ref<engine::SceneObject> boutiqueShop3DPre;  // a BoutiqueShop3DContent
  engine::Ref<athletes::CaptureBtns> captureBtnContent;
  engine::Ref<engine::SceneObject> shopContent;
  engine::Ref<BoutiqueRewardPanel> rewardContent;

  engine::Ref<BoutiqueShop3DContent> boutiqueShop3D;
  std::deque<BoutiquePrize> prizes;  // the first is being shown
  engine::TaskId running = 0;

  BOOST_DESCRIBE_CLASS(BoutiquePanel, (Component), (TabToContinue), (),
                       (boutiqueShop3DPre, captureBtnContent, shopContent, rewardContent))
};

class BoutiqueDialog : public core::Dialog<BoutiqueCtx> {
 public:
  void Show() override;
  void ShowAppearance() override {}
  bool Closable() const override { return backObj->IsActive(); }
  void ShowRate() { core::OpenOnce<BoutiqueRateDialog>(); }

 private:
  engine::Ref<BoutiquePanel> shopPanel;
  engine::Ref<engine::SceneObject> backObj;

  BOOST_DESCRIBE_CLASS(BoutiqueDialog, (Dialog<BoutiqueCtx>), (ShowRate), (), (shopPanel, backObj))
};

}  // namespace racer::athletes
