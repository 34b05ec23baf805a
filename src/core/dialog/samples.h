#pragma once

#include <string_view>
#include <vector>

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
struct DialogSample {
  std::string_view dialog, state;  // the state of the only one is empty
  void (*open)();
};

// In the order in which they are written.
const std::vector<DialogSample>& GetDialogSamples();
bool AddDialogSample(DialogSample sample);

#define RACER_SAMPLE(Dialog, ...)                                                                  \
  static void Open##Dialog##__VA_ARGS__##Sample();                                                 \
  [[maybe_unused]] static const bool isSampled##Dialog##__VA_ARGS__ =                              \
      ::racer::core::AddDialogSample({#Dialog, #__VA_ARGS__, &Open##Dialog##__VA_ARGS__##Sample}); \
  static void Open##Dialog##__VA_ARGS__##Sample()

}  // namespace racer::core
