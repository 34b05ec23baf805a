#pragma once

#include <functional>
#include <string>

#include "core/dialog/open.h"

namespace racer::economy {

// The outcome of a purchase in the stand-in store.
enum class StoreAnswer {
  Cancel,
  Buy,
  BuyLate,    // bought, but the game learns of it late
  BuyUnseen,  // bought, but reported as failed; the receipt appears when the store is asked again
  Fail
};

// The purchase screen of the stand-in store. Closing it without an answer cancels the purchase.
class StoreSheetDialog;
struct StoreSheetCtx : core::DialogContext {
  std::string Name, Price;
  std::function<void(StoreAnswer)> OnAnswer;
};

}  // namespace racer::economy
