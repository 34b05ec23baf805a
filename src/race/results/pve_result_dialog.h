#pragma once

#include "core/dialog/dialog.h"

namespace racer::core {
struct EventReceiveFinishResult;
}  // namespace racer::core
namespace racer::race {

struct PveResultCtx : core::DialogContext {
  std::function<void()> OnClose;  // goes on to the result
};

// The banner at the end of a race. It closes by itself once it has been seen and the result is
// there.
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
