#pragma once

#include "core/dialog/dialog.h"
#include "economy/resources/resources_screens.h"
#include "engine/task/task.h"

namespace racer::economy {

class Res3DRenderStandalone;
class ResDetailAnimalView;
class ResDetailItemView;

class ResDetailDialog : public core::Dialog<ResDetailCtx> {
 public:
  void Show() override;
  void OnDestroyed() override;
  void OnConfirmClick();
  // Skips the presentation of a single reward, or shows all rewards as a list.
  void OnSkipClick();

 private:
  using Action = std::function<void()>;

  void OnClosed() override;
  bool IsAnimal() const;
  // The rewards in the batch that have a model.
  std::vector<core::RewardData> GetRewardsWithModel() const;
  bool IsAthleteMissing() const;
  void GiveUp();
  engine::Task<> CreateModel(Action next);
  void Unwrap(Action next);
  void FillViews();

  void PresentAnimal();
  void PresentItem();
  void ShowInformation();

  engine::Ref<engine::SceneObject> uiView, skipBtnView;
  engine::Ref<ResDetailAnimalView> animalView;
  engine::Ref<ResDetailItemView> itemView;
  engine::Ref<engine::SceneObject> res3DRenderPre;  // a Res3DRenderStandalone
  engine::Ref<Res3DRenderStandalone> res3DRender;
  engine::Ref<engine::SceneObject> res3DWrapping, model;
  engine::Tween steps;  // the remaining animation steps
  std::uint32_t loads = 0;
  bool isSkip = false;

  BOOST_DESCRIBE_CLASS(ResDetailDialog, (Dialog<ResDetailCtx>), (OnConfirmClick, OnSkipClick), (),
                       (uiView, skipBtnView, animalView, itemView, res3DRenderPre))
};

}  // namespace racer::economy
