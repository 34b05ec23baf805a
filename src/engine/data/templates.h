#pragma once

#include <string_view>

namespace racer::engine {

class SceneObject;

// The authored objects: dialogs, cells, scenes, effects and models, each a text file under assets/.
// A path such as "Dialogs/TipsDialog" is only ever a key of the index built from that folder, never
// a piece of a file path, so it may come from a server or a table.

// The template, outside the scene and ready to be copied with Instantiate; null when there is none.
// Read once, then kept.
const SceneObject* FindTemplate(std::string_view path);

}  // namespace racer::engine
