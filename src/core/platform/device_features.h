#pragma once

namespace racer::core {

// Features that only some devices have: sending ratings and feedback, and vibration. The game does
// not offer what is missing.
bool CanSendFeedback();
bool CanVibrate();

}  // namespace racer::core
