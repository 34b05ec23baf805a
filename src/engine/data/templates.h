#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/scene/scene_object.h"

// Templates of dialogs, cells, scenes and effects, each an XML file under assets/templates/. A path
// such as "Dialogs/TipsDialog" is only a key of the index of that folder, never part of a file
// path, so it may come from a server or a table. assets/templates/README.md explains how to write
// one.
namespace racer::engine {

// Returns the template, ready to be copied with Instantiate, or null if there is none. It is read
// once, then kept outside the scene. Mistakes in the file are logged; the rest still works.
const SceneObject* FindTemplate(std::string_view path);
// Returns a component of the template's root, or null if the root has none of that class.
template <class T>
const T* FindTemplate(std::string_view path) {
  const SceneObject* found = FindTemplate(path);
  return found ? found->GetComponent<T>() : nullptr;
}
// Returns a template that must exist. Throws MissingObject with the name if it does not.
const SceneObject& RequireTemplate(std::string_view path);
// Returns a template that a screen can do without, such as an effect or a banner. If it is missing,
// logs this once and returns null.
const SceneObject* FindOptionalTemplate(std::string_view path);
void LogMissingTemplate(std::string_view path, const std::type_info& type);
template <class T>
const T* FindOptionalTemplate(std::string_view path) {
  const T* const found = FindTemplate<T>(path);
  if (!found) LogMissingTemplate(path, typeid(T));
  return found;
}
// Reads the template in small steps over the next frames, so that a later FindTemplate is fast.
void ReadTemplateAhead(std::string_view path);

// Reads a template from a text, for tests and tools. Returns null if it is not XML. The caller must
// destroy the object. Problems have the form "name:line: what is wrong". If a part was given a
// wrong value, they list the places from the template down to the part.
SceneObject* ReadTemplate(std::string_view xml, const std::string& name,
                          std::vector<std::string>& problems);

// A component that creates child objects, as a model creates its nodes. MakeContent is called while
// the template is read, so that the rest of the template can refer to these objects.
class ChildBuilder {
 public:
  virtual void MakeContent() = 0;

 protected:
  ~ChildBuilder() = default;
};

// Reads all templates and returns their problems, including those that the checks below find.
std::vector<std::string> CheckTemplates();

// Registers a check for the values of a component, which runs in all templates. It returns what is
// wrong, such as an unknown style, sound or text, or an empty string.
//   RACER_TEMPLATE_CHECK(Shape, [](const Shape& shape) { … });
#define RACER_TEMPLATE_CHECK(Class, check)                                                \
  [[maybe_unused]] static const bool registeredCheck##Class =                             \
      ::racer::engine::AddTemplateCheck([](const ::racer::engine::Component& component) { \
        const auto* typed = dynamic_cast<const Class*>(&component);                       \
        return typed ? std::string((check)(*typed)) : std::string();                      \
      })
bool AddTemplateCheck(std::string (*check)(const Component& component));

}  // namespace racer::engine
