#pragma once

#include "core/dialog/dialog.h"

namespace racer::athletes {

class TraitTipsPanel;

struct TraitTipsDialogCtx : core::DialogContext {
  std::int32_t TraitType = 0;
};

class TraitTipsDialog : public core::Dialog<TraitTipsDialogCtx> {
 public:
  // Does nothing if `traitType` is 0.
  static void ShowDialog(std::int32_t traitType);

  void Show() override;

 private:
  engine::Ref<TraitTipsPanel> traitTipsPanel;

  BOOST_DESCRIBE_CLASS(TraitTipsDialog, (Dialog<TraitTipsDialogCtx>), (), (), (traitTipsPanel))
};

}  // namespace racer::athletes
