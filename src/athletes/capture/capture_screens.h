#pragma once

#include "athletes/roster/athlete_screens.h"

// The machines from which new athletes are drawn.
namespace racer::athletes {

class CaptureGachaDialog;  // the capsule machine
struct CaptureGachaCtx : core::DialogContext {};
class CaptureGachaRateDialog;  // the capsule machine's drop rates; open it with OpenOnce

class CaptureRandomDialog;  // the capsule machine, shown with a claw
class CaptureDialog;        // a claw with animals to choose from

}  // namespace racer::athletes
