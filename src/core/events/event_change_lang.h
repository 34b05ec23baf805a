#pragma once

namespace racer::core {

// Published when the player has changed the language. Texts with a LocalisedText update themselves.
struct EventChangeLang {};

}  // namespace racer::core
