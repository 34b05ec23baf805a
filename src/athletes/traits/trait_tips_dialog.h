/*
 * Declares a dialog that explains one trait. ShowDialog is the way in: it packs the pair into the
 * context, from which Show later reads it.
 */
#pragma once

#include "core/dialog/dialog.h"

namespace racer::athletes {

class TraitTipsPanel;

struct TraitTipsDialogCtx : core::DialogContext {
  // The trait's id comes first, then its level.
  std::pair<std::int32_t, std::int32_t> TraitAndLevel;
};

class TraitTipsDialog : public core::Dialog<TraitTipsDialogCtx> {
 public:
  // Does nothing if the trait is 0.
  static void ShowDialog(std::pair<std::int32_t, std::int32_t> traitAndLevel);

  void Show() override;

 private:
  engine::Ref<TraitTipsPanel> traitTipsPanel;

  BOOST_DESCRIBE_CLASS(TraitTipsDialog, (Dialog<TraitTipsDialogCtx>), (), (), (traitTipsPanel))
};

}  // namespace racer::athletes
