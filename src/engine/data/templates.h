#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/scene/scene_object.h"

// The authored objects: dialogs, cells, scenes and effects, each an XML file under
// assets/templates/. A path such as "Dialogs/TipsDialog" is only ever a key of the index built from
// that folder, never a piece of a file path, so it may come from a server or a table.
// assets/templates/README.md tells how to write one.
namespace racer::engine {

// The template, outside the scene and ready to be copied with Instantiate; null when there is none.
// Read once, then kept. What is wrong in the file goes to the log, the rest still works.
const SceneObject* FindTemplate(std::string_view path);
// The same as one of its root's components; null when the root has none of that class.
template <class T>
const T* FindTemplate(std::string_view path) {
  const SceneObject* found = FindTemplate(path);
  return found ? found->GetComponent<T>() : nullptr;
}
// One that must be there: MissingObject tells its name.
const SceneObject& RequireTemplate(std::string_view path);
// One that a screen can do without, such as an effect or a banner. Whoever misspelt its name reads
// it in the log, once.
const SceneObject* WantTemplate(std::string_view path);
void MissTemplate(std::string_view path, const std::type_info& type);
template <class T>
const T* WantTemplate(std::string_view path) {
  const T* const found = FindTemplate<T>(path);
  if (!found) MissTemplate(path, typeid(T));
  return found;
}
// Reads it in small pieces over the next frames, so that FindTemplate has it at once later.
void ReadTemplateAhead(std::string_view path);

// A template out of a text, for tests and tools; null when the text is no XML. The caller destroys
// it. Problems read "name:line: what is wrong". Where a part was given something wrong, the places
// lead from the template down to the part.
SceneObject* ReadTemplate(std::string_view xml, const std::string& name,
                          std::vector<std::string>& problems);

// A component that makes objects of its own, such as a model its nodes. It does so when its
// template is read, so that the rest of the template can name them.
class ContentMaker {
 public:
  virtual void MakeContent() = 0;

 protected:
  ~ContentMaker() = default;
};

// Reads all templates and tells all that is wrong with them, also what the checks below find.
std::vector<std::string> CheckTemplates();

// Looks at each component of that class in all templates and tells what is wrong with its values:
// a style, sound or text that does not exist. An empty text means that all is well.
//   RACER_TEMPLATE_CHECK(Shape, [](const Shape& shape) { … });
#define RACER_TEMPLATE_CHECK(Class, check)                                                \
  [[maybe_unused]] static const bool registeredCheck##Class =                             \
      ::racer::engine::AddTemplateCheck([](const ::racer::engine::Component& component) { \
        const auto* typed = dynamic_cast<const Class*>(&component);                       \
        return typed ? std::string((check)(*typed)) : std::string();                      \
      })
bool AddTemplateCheck(std::string (*check)(const Component& component));

}  // namespace racer::engine
