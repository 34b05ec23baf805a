#pragma once

#include <deque>
#include <functional>
#include <map>
#include <pugixml.hpp>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "engine/data/template_event.h"

// Include this only in .cpp files that load templates. It includes the XML parser.
namespace racer::engine {

struct TemplateFile {
  std::string name, text;
  pugi::xml_document xml;

  int GetLine(pugi::xml_node node) const;
};

// Returns null and adds the reason to `problems` if the text is not a template.
std::unique_ptr<TemplateFile> ParseTemplate(std::string text, const std::string& name,
                                            std::vector<std::string>& problems);

// Creates the objects of a template file in three steps. First, it creates all objects and
// components, including those of the parts that the file uses. Then it sets their values, which may
// refer to any of these objects. Last, it binds the remaining fields by name.
class TemplateReader {
 public:
  using OpenFile = std::function<const TemplateFile*(std::string_view path)>;

  TemplateReader(OpenFile openFile, std::vector<std::string>& problems)
      : openFile(std::move(openFile)), problems(problems) {}

  SceneObject* Read(const TemplateFile& file);
  // Reads in small steps. After Begin, call Step until it returns false. Each call creates one
  // element or sets up one component.
  SceneObject* Begin(const TemplateFile& file);
  bool Step();
  // Runs the check on each component, and reports its problem with the place in the file.
  void Check(std::string (*check)(const Component& component));

 private:
  struct Scope;
  // A text and the scope in which it was written. Names in the text are looked up there first.
  struct Value {
    std::string text;
    const Scope* scope = nullptr;
  };
  // One use of a file, with its parameters and the content of its <Use> element.
  struct Scope {
    const TemplateFile* file = nullptr;
    const Scope* user = nullptr;
    pugi::xml_node content;
    std::map<std::string, Value, std::less<>> parameters;
    mutable bool hasSlot = false;
  };
  // A component, and the element that contains its values or some of them.
  struct Place {
    Component* component;
    pugi::xml_node node;
    const Scope* scope;
    bool isSet = false;
  };

  // The remaining elements to create in an object.
  struct Content {
    SceneObject* object;
    const Scope* scope;
    pugi::xml_node next;
    enum class End { None, Object, Part } end = End::None;  // what is complete after these elements
    std::size_t firstComponent = 0;                         // index of the object's first component
  };

  SceneObject& BeginObject(pugi::xml_node node, const Scope& scope, SceneObject* parent,
                           bool hasRect);
  void BeginPart(pugi::xml_node use, const Scope& scope, SceneObject* parent);
  void EndPart(const Scope& part, SceneObject& object);
  void BuildNext();
  void BuildElement(pugi::xml_node node, const Scope& scope, SceneObject& object);
  void BuildComponent(pugi::xml_node node, const Scope& scope, SceneObject& object);
  void MakeOwnContent(SceneObject& object, std::size_t firstComponent);
  void MarkContent(SceneObject& object, const Scope& scope);
  Scope& OpenScope(const TemplateFile& file, const Scope* user, pugi::xml_node use);
  void SetObject(pugi::xml_node node, const Scope& scope, SceneObject& object);
  bool SetPose(std::string_view name, const std::string& text, SceneObject& object);
  // Copies the attribute to `value`, with parameters filled in. Returns false if the attribute is
  // missing or only has empty parameters.
  bool Expand(pugi::xml_attribute attribute, pugi::xml_node node, const Scope& scope, Value& value);

  void SetMembers(const Place& place);
  void SetMembers(const TypeDescription& type, void* record, const Place& place);
  void SetItem(const TypeDescription& type, void* target, const Place& place);
  void SetText(const TypeDescription& type, void* target, const Value& value, const Place& place);
  void SetList(const TypeDescription& type, void* target, const Value& value, const Place& place);
  void SetReference(const TypeDescription& type, void* target, const Value& value,
                    const Place& place);
  void SetEvent(const TypeDescription& type, void* event, const Value& value, const Place& place);
  TemplateCall ReadCall(const TypeDescription& event, const Value& value, const Place& place);
  bool ReadArguments(std::string_view text, const TypeDescription& event, const Scope* scope,
                     SceneObject& from, TemplateCall& call);
  void BindByName(const Place& place);

  using Accept = std::function<bool(Object*)>;
  static bool Offer(SceneObject& object, const Accept& accept);
  bool FindTarget(std::string_view path, const Scope* scope, SceneObject& from,
                  const Accept& accept) const;
  bool FindBelow(std::string_view path, const Scope* scope, SceneObject& top, bool withTop,
                 const Accept& accept) const;
  Component* FindHandler(std::string_view method, const Scope* scope, SceneObject& from) const;
  // Adds a problem. Its text starts with the place of each <Use> that has passed the value on,
  // outermost first.
  void Report(pugi::xml_node node, const Scope& scope, std::string_view what);

  OpenFile openFile;
  std::vector<std::string>& problems;
  std::deque<Scope> scopes;
  std::vector<Content> contents;  // unfinished, from the outermost to the innermost
  std::vector<Place> components;
  std::size_t steps = 0;  // done since all elements were created
  std::unordered_map<const Object*, const Scope*> writtenIn;
  mutable std::vector<SceneObject*> walk;  // FindBelow reuses its memory, because it runs so often
};

}  // namespace racer::engine
