#pragma once

#include <string_view>
#include <vector>

#include "engine/scene/scene.h"
#include "engine/tween/tween.h"

namespace racer::core {

// A way to open a dialog with something in it, for pictures and tests. Samples stand beside their
// dialog in a file that ends in _samples.cpp and belongs to development builds only:
//
//   RACER_SAMPLE(ShopConfirmDialog) { Open<ShopConfirmDialog>(ShopConfirmCtx{{}, 7}); }
//   RACER_SAMPLE(ShopConfirmDialog, SoldOut) { … }
//
//   ./play --picture ShopConfirmDialog --state SoldOut
//
// The player is signed in and at home. When the dialog reads what managers know, push it to them
// first with net::ReceivePush. A dialog that shows all by itself needs no sample.
//
// One that asks the server as it opens gets its answer after what the sample has pushed: push it a
// moment later.
//
//   Open<MailDialog>();
//   Later<MailDialog>([](MailDialog&) { PushLetters(); });
//
// A dialog that takes more than two seconds to arrive says when it stands:
//
//   RACER_ENTRANCE(CaptureDialog, 7);
struct DialogSample {
  std::string_view dialog, state;  // the state of the only one is empty
  void (*open)();
};

// In the order in which they are written.
const std::vector<DialogSample>& GetDialogSamples();
bool AddDialogSample(DialogSample sample);

double GetEntrance(std::string_view dialog);  // in seconds
bool SetEntrance(std::string_view dialog, double seconds);

#define RACER_ENTRANCE(Dialog, seconds) \
  [[maybe_unused]] static const bool isTimed##Dialog = ::racer::core::SetEntrance(#Dialog, seconds)

#define RACER_SAMPLE(Dialog, ...)                                                                  \
  static void Open##Dialog##__VA_ARGS__##Sample();                                                 \
  [[maybe_unused]] static const bool isSampled##Dialog##__VA_ARGS__ =                              \
      ::racer::core::AddDialogSample({#Dialog, #__VA_ARGS__, &Open##Dialog##__VA_ARGS__##Sample}); \
  static void Open##Dialog##__VA_ARGS__##Sample()

// A dialog that stands, or a part of one; missing when there is none.
template <class T>
engine::Ref<T> FindView() {
  for (const engine::SceneObject* root : engine::Scene::Instance().GetRoots()) {
    if (T* const view = root->GetComponentInChildren<T>()) return view;
  }
  return nullptr;
}
// Does it when the view has been there for a moment.
template <class T>
void Later(void (*action)(T& view)) {
  constexpr float Moment = 0.5f;
  DelayedCall(engine::Scene::Instance().GetRoots().front()->GetTransform(), Moment, [action] {
    if (const auto view = FindView<T>()) action(*view);
  });
}

}  // namespace racer::core
