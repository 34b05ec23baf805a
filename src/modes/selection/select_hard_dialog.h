/*
 * Declares the dialog behind SelectHardCtx, kept apart from select_hard.h so that code which only
 * opens the warning needs no widget types. The class description lists the click handlers and
 * widgets by name, so a renamed member must be renamed there too.
 */
#pragma once

#include "core/dialog/dialog.h"
#include "modes/selection/select_hard.h"

namespace racer::economy {
class ShopExBanner;
}
namespace racer::engine {
class Icon;
class Text;
}  // namespace racer::engine

namespace racer::modes {

class SelectHardDialog : public core::Dialog<SelectHardCtx> {
 public:
  void Show() override;

  void TrainGuide();
  void UseGoldWhistle();
  void OnClick();

 protected:
  void OnShowComplete() override;

 private:
  engine::Ref<engine::Text> powerText, question;
  engine::Ref<engine::Icon> ScoreIcon;
  engine::Ref<engine::SceneObject> goldWhistle;  // suggests using the whistle
  engine::Ref<economy::ShopExBanner> exBanner;

  BOOST_DESCRIBE_CLASS(SelectHardDialog, (Dialog<SelectHardCtx>),
                       (TrainGuide, UseGoldWhistle, OnClick), (),
                       (powerText, question, ScoreIcon, goldWhistle, exBanner))
};

}  // namespace racer::modes
