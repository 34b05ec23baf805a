#include "ui/widgets/face.h"

#include "engine/text/text.h"
#include "engine/ui/shape.h"

namespace racer::ui {

using namespace engine;

void WearFace(SceneObject& surface, std::string_view face) {
  if (auto* shape = surface.GetComponent<Shape>()) {
    // "buttonL sun": the kind of surface, then the face; tags and chips are filled with it.
    const std::string& style = shape->GetStyle();
    if (shape->GetFill().empty()) {
      shape->SetStyle(fmt::format("{} {}", style.substr(0, style.find(' ')), face));
    } else {
      shape->SetFill(std::string(face));
    }
  }
  for (SceneObject* child : surface.GetChildren()) {
    if (auto* text = child->GetComponent<Text>()) text->SetFace(face);
  }
}

}  // namespace racer::ui
