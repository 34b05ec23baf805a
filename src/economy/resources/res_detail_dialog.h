#pragma once

#include "core/dialog/dialog.h"
#include "economy/resources/resources_screens.h"

namespace racer::economy {

class Res3DRenderStandalone;
class ResDetailAnimalView;
class ResDetailItemView;

class ResDetailDialog : public core::Dialog<ResDetailCtx> {
 public:
  void Show() override;
  void OnDestroyed() override;
  void OnConfirmClick();
  // Shows what is left of a single thing at once, or all that was won as a list.
  void OnSkipClick();

 private:
  using Action = std::function<void()>;

  void OnClosed() override;
  bool IsAnimal() const;
  // Those of the batch that have something to show.
  std::vector<core::RewardData> GetShown() const;
  bool IsGone() const;
  void GiveUp();
  void CreateModel(Action next);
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
  engine::Tween steps;  // what is still to come
  bool isSkip = false;

  BOOST_DESCRIBE_CLASS(ResDetailDialog, (Dialog<ResDetailCtx>), (OnConfirmClick, OnSkipClick), (),
                       (uiView, skipBtnView, animalView, itemView, res3DRenderPre))
};

}  // namespace racer::economy
