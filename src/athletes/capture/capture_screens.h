#pragma once

#include "athletes/roster/athlete_screens.h"

// The machines that bring new athletes.
namespace racer::athletes {

class CaptureGachaDialog;  // the capsule machine
struct CaptureGachaCtx : core::DialogContext {};
class CaptureGachaRateDialog;  // its chances; open it with OpenOnce

class CaptureRandomDialog;  // the same draws with a claw
class CaptureDialog;        // a claw over animals that can be chosen

}  // namespace racer::athletes
