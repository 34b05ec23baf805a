#pragma once

#include "core/dialog/dialog.h"

namespace racer::core {
struct EventReceiveFinishResult;
}  // namespace racer::core
namespace racer::race {

struct PveResultCtx : core::DialogContext {
  std::function<void()> OnClose;  // continues to the result
};

// The banner at the end of a race. Closes by itself once its animation has ended and the result has
// arrived.
class PveResultDialog : public core::Dialog<PveResultCtx> {
 public:
  void Show() override;
  void OnCreated() override;
  void OnDestroyed() override;

 protected:
  void ShowAppearance() override {}

 private:
  void PlayFinishAnim();
  void OnAnimComplete();
  void OnReceiveFinishResult(const core::EventReceiveFinishResult&);

  engine::Ref<engine::RectTransform> finishRect;
  engine::Tween animSeq;
  bool animComplete = false;

  BOOST_DESCRIBE_CLASS(PveResultDialog, (Dialog<PveResultCtx>), (), (), (finishRect))
};

}  // namespace racer::race
