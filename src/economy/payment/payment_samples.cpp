#include "core/dialog/samples.h"
#include "economy/payment/store_screens.h"

namespace racer::economy {

RACER_SAMPLE(StoreSheetDialog) {
  core::Open<StoreSheetDialog>(StoreSheetCtx{{}, "gems_500", "$4.99", nullptr});
}

}  // namespace racer::economy
