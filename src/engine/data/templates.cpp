#include "engine/data/templates.h"

namespace racer::engine {

const SceneObject* FindTemplate(std::string_view) { return nullptr; }

}  // namespace racer::engine
