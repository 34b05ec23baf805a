/*
 * Registers a sample that opens the relaunch dialog through OfferRelaunch itself.
 */
#include "core/dialog/common_msg_dialog.h"
#include "core/dialog/samples.h"
#include "net/push/refusals.h"

namespace racer::net {

using core::CommonMsgDialog;

RACER_SAMPLE(CommonMsgDialog, NoAnswer) { OfferRelaunch(); }

}  // namespace racer::net
