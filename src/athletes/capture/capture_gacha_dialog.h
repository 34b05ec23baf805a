#pragma once

#include <string>
#include <vector>

#include "athletes/capture/capture_screens.h"
#include "core/dialog/dialog.h"
#include "core/items/reward_data.h"
#include "net/config/athlete_records.h"

namespace racer::economy {
struct EventShowRewardList;
}

namespace racer::athletes {

class CaptureBtns;
class CaptureGacha3DContent;

// Lets the player draw, and presents the rewards one by one.
class CaptureGachaPanel : public engine::Component {
 public:
  using Rewards = std::vector<core::RewardData>;

  void Setup();
  void SetPanelActive(bool enable) { GetObject().SetActive(enable); }
  // Whether the player may leave. False during a draw.
  bool IsReady() const { return backBtn->GetObject().IsActive(); }
  // Called when the remaining rewards have been shown as a list.
  void OnSkipped();
  std::string FindMissingWrapping() const;  // empty if none is missing

  void OnCreated() override;
  void OnDestroyed() override;

 private:
  void SetClickView(bool isShown);
  void PlayEnterAnim();
  void OnCaptureClick(const net::CaptureCostCfg& costCfg);
  void OnCaptureComplete(const Rewards& resp);
  void OnCaptureFailed();
  void ShowCaptureResult();
  void TryShowReward(std::size_t index);

  engine::Ref<engine::SceneObject> capture3DPre;  // a CaptureGacha3DContent
  engine::Ref<engine::SceneObject> resGroup;
  engine::Ref<CaptureBtns> captureBtnContent;
  engine::Ref<engine::RectTransform> backBtn;
  std::vector<std::string> wrappingList;  // templates of wrappings, by rarity

  engine::Ref<CaptureGacha3DContent> capture3D;
  engine::Tween showAnim;
  Rewards rewards;            // being shown; rewards that arrive in the meantime are added
  std::size_t listCount = 0;  // index of the next reward to present if the player skips

  BOOST_DESCRIBE_CLASS(CaptureGachaPanel, (Component), (), (),
                       (capture3DPre, resGroup, captureBtnContent, backBtn, wrappingList))
};

class CaptureGachaDialog : public core::Dialog<CaptureGachaCtx> {
 public:
  void Show() override;
  void ShowAppearance() override {}
  bool Closable() const override { return capturePanel->IsReady(); }
  void ShowRate();

 private:
  void OnShowRewardList(const economy::EventShowRewardList& event);

  engine::Ref<CaptureGachaPanel> capturePanel;

  BOOST_DESCRIBE_CLASS(CaptureGachaDialog, (Dialog<CaptureGachaCtx>), (ShowRate), (),
                       (capturePanel))
};

}  // namespace racer::athletes
