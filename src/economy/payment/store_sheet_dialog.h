/*
 * Declares the purchase sheet, whose buttons each record one answer and close it. The answer
 * reaches the caller only through OnClosed, so every way of closing ends in the same place.
 */
#pragma once

#include "core/dialog/dialog.h"
#include "economy/payment/store_screens.h"

namespace racer::engine {
class Text;
}

namespace racer::economy {

class StoreSheetDialog : public core::Dialog<StoreSheetCtx> {
 public:
  void Show() override;

  void Buy() { Answer(StoreAnswer::Buy); }
  void BuyLate() { Answer(StoreAnswer::BuyLate); }
  void BuyUnseen() { Answer(StoreAnswer::BuyUnseen); }
  void Fail() { Answer(StoreAnswer::Fail); }

 private:
  void OnClosed() override;
  void Answer(StoreAnswer value);

  engine::Ref<engine::Text> nameText, priceText;
  // Keeps this value unless a button is pressed.
  StoreAnswer answer = StoreAnswer::Cancel;
  bool wasInputOn = true;  // whether the interface took input before; restored on closing

  BOOST_DESCRIBE_CLASS(StoreSheetDialog, (Dialog<StoreSheetCtx>), (Buy, BuyLate, BuyUnseen, Fail),
                       (), (nameText, priceText))
};

}  // namespace racer::economy
