#pragma once

#include <functional>
#include <string>

#include "core/dialog/open.h"

namespace racer::economy {

// What becomes of a purchase in the stand-in store.
enum class StoreAnswer {
  Cancel,
  Buy,
  BuyLate,    // the game hears of it after a while
  BuyUnseen,  // the game hears nothing but of a failure, and of the purchase when it is home again
  Fail
};

// The sheet of the stand-in store. Whoever closes it otherwise cancels the purchase.
class StoreSheetDialog;
struct StoreSheetCtx : core::DialogContext {
  std::string Sku, Price;
  std::function<void(StoreAnswer)> OnAnswer;
};

}  // namespace racer::economy
