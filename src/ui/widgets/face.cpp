#include "ui/widgets/face.h"

#include "engine/text/text.h"
#include "engine/ui/shape.h"

namespace racer::ui {

using namespace engine;

void ApplyFace(SceneObject& surface, std::string_view face) {
  if (auto* shape = surface.GetComponent<Shape>()) {
    // A style consists of a kind of surface and a face, such as "buttonL sun". Replaces only the
    // face. In shapes with a fill, such as tags and chips, the fill is the face.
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
