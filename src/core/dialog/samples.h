#pragma once

#include <string_view>
#include <vector>

#include "engine/scene/scene.h"
#include "engine/tween/tween.h"

namespace racer::core {

// Opens a dialog with example content, for screenshots and tests. Samples are defined beside their
// dialog in a file named *_samples.cpp, which only development builds include:
//
//   RACER_SAMPLE(ShopConfirmDialog) { Open<ShopConfirmDialog>(ShopConfirmCtx{{}, 7}); }
//   RACER_SAMPLE(ShopConfirmDialog, Free) { … }
//
//   ./play --picture ShopConfirmDialog --state Free
//
// The player is signed in and at home. If the dialog reads the state of managers, push that state
// first with net::ReceivePush. A dialog that shows all its content without help needs no sample.
//
// If the dialog queries the server when it opens, the answer overwrites what the sample has pushed.
// In that case push a moment later:
//
//   Open<MailDialog>();
//   Later<MailDialog>([](MailDialog&) { PushLetters(); });
//
// If a dialog needs more than two seconds until it is fully shown, declare how many:
//
//   RACER_OPENING_TIME(CaptureDialog, 7);
struct DialogSample {
  std::string_view dialog, state;  // the state is empty for the default sample
  void (*open)();
};

// In order of definition.
const std::vector<DialogSample>& GetDialogSamples();
bool AddDialogSample(DialogSample sample);

double GetOpeningTime(std::string_view dialog);  // seconds until the dialog is fully shown
bool SetOpeningTime(std::string_view dialog, double seconds);

#define RACER_OPENING_TIME(Dialog, seconds)            \
  [[maybe_unused]] static const bool isTimed##Dialog = \
      ::racer::core::SetOpeningTime(#Dialog, seconds)

#define RACER_SAMPLE(Dialog, ...)                                                                  \
  static void Open##Dialog##__VA_ARGS__##Sample();                                                 \
  [[maybe_unused]] static const bool isSampled##Dialog##__VA_ARGS__ =                              \
      ::racer::core::AddDialogSample({#Dialog, #__VA_ARGS__, &Open##Dialog##__VA_ARGS__##Sample}); \
  static void Open##Dialog##__VA_ARGS__##Sample()

// Returns the first component of the class in the scene, such as an open dialog, or null.
template <class T>
engine::Ref<T> FindView() {
  for (const engine::SceneObject* root : engine::Scene::Instance().GetRoots()) {
    if (T* const view = root->GetComponentInChildren<T>()) return view;
  }
  return nullptr;
}
// Runs the action half a second later, if there is such a view by then.
template <class T>
void Later(void (*action)(T& view)) {
  constexpr float Moment = 0.5f;
  DelayedCall(engine::Scene::Instance().GetRoots().front()->GetTransform(), Moment, [action] {
    if (const auto view = FindView<T>()) action(*view);
  });
}

}  // namespace racer::core
