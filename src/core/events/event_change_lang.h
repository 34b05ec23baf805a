#pragma once

namespace racer::core {

// The player has chosen another language. Texts beside a LocalisedText follow by themselves.
struct EventChangeLang {};

}  // namespace racer::core
