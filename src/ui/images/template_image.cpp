/*
 * Swaps the shown instance only when the name changes.
 */
#include "ui/images/template_image.h"

#include "engine/data/templates.h"
#include "engine/scene/copy.h"

namespace racer::ui {

bool TemplateImage::Show(const std::string& name, engine::SceneObject& place) {
  // Stores the new name even when no template has it, so repeating a missing name returns false
  // without another lookup.
  if (std::exchange(shown, name) == name) return static_cast<bool>(picture);
  engine::Destroy(std::exchange(picture, {}));
  const engine::SceneObject* const source =
      name.empty() ? nullptr : engine::FindOptionalTemplate(name);
  if (source) picture = &engine::Instantiate(*source, &place);
  return source;
}

}  // namespace racer::ui
