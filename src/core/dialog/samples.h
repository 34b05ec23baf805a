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

}  // namespace racer::core
