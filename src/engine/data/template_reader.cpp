/*
 * Turns the XML of a template into dormant objects, using the stack `contents` instead of
 * recursion so that the work can pause after each element. Begin pushes the root, and Step handles
 * one element at a time until the stack is empty. Step then passes over `components` twice, first
 * to set members and then to bind by name. Each <Use> opens a Scope that links to the scope of its
 * user, and parameters and error places follow these links. Nodes and scopes point into the
 * TemplateFile objects, so these must outlive the reading.
 */
#include "engine/data/template_reader.h"

#include <fmt/core.h>

#include <algorithm>

#include "engine/base/cached_cast.h"
#include "engine/data/templates.h"
#include "engine/scene/rect_transform.h"

namespace racer::engine {
namespace {

// Attributes of <Object> and <Use> that apply to the object itself. All other attributes of <Use>
// are parameters.
constexpr std::array<std::string_view, 8> objectAttributes = {
    "name", "rect", "active", "layer", "tag", "position", "rotation", "scale"};

bool IsObjectAttribute(std::string_view name) {
  return std::ranges::find(objectAttributes, name) != objectAttributes.end();
}

int LineAt(const std::string& text, std::ptrdiff_t offset) {
  const auto end = text.begin() + std::clamp<std::ptrdiff_t>(offset, 0, std::ssize(text));
  return 1 + static_cast<int>(std::count(text.begin(), end, '\n'));
}

bool TakesParameters(pugi::xml_node node) {
  const auto attributes = node.attributes();
  return std::ranges::any_of(attributes, [](const pugi::xml_attribute& each) {
    // Only a letter after the brace marks a parameter: {title} counts, but the placeholder {0}
    // does not.
    const char* open = std::strchr(each.value(), '{');
    return open && std::isalpha(static_cast<unsigned char>(open[1]));
  });
}

}  // namespace

int TemplateFile::GetLine(pugi::xml_node node) const { return LineAt(text, node.offset_debug()); }

std::unique_ptr<TemplateFile> ParseTemplate(std::string text, const std::string& name,
                                            std::vector<std::string>& problems) {
  auto file = std::make_unique<TemplateFile>();
  file->name = name;
  file->text = std::move(text);
  // The parser works on its own copy, so `text` keeps the original characters that GetLine counts.
  const pugi::xml_parse_result result = file->xml.load_buffer(file->text.data(), file->text.size());
  if (!result) {
    problems.push_back(
        fmt::format("{}:{}: {}", name, LineAt(file->text, result.offset), result.description()));
    return nullptr;
  }
  if (file->xml.document_element().name() != std::string_view("Object")) {
    problems.push_back(fmt::format("{}: the outermost element must be an <Object>", name));
    return nullptr;
  }
  return file;
}

void TemplateReader::Report(pugi::xml_node node, const Scope& scope, std::string_view what) {
  std::string problem;
  const Scope* at = &scope;
  while (true) {
    // Inserting at the front puts the outermost place first, as in "menu:12: button:3: ".
    problem.insert(0, fmt::format("{}:{}: ", at->file->name, at->file->GetLine(node)));
    // Adds the place in the file that uses this part if the value may come from there.
    if (!at->user || !TakesParameters(node)) break;
    node = at->content;
    at = at->user;
  }
  problems.push_back(problem.append(what));
}

SceneObject* TemplateReader::Read(const TemplateFile& file) {
  SceneObject* const root = Begin(file);
  while (Step()) continue;
  return root;
}

SceneObject* TemplateReader::Begin(const TemplateFile& file) {
  const Scope& scope = OpenScope(file, nullptr, {});
  const pugi::xml_node node = file.xml.document_element();
  // Here empty() tells whether the attribute is absent, not whether its text is empty.
  return &BeginObject(node, scope, nullptr, !node.attribute("rect").empty());
}

bool TemplateReader::Step() {
  if (!contents.empty()) {
    BuildNext();
    return true;
  }
  const std::size_t count = components.size();
  // With 3 components, steps 0 to 2 set members and steps 3 to 5 bind names. This test also ends
  // the work if there are no components, before the modulo below would divide by zero.
  if (steps == 2 * count) return false;
  const Place& place = components[steps % count];
  if (steps >= count) {
    BindByName(place);
  } else if (!place.isSet) {
    SetMembers(place);
  }
  ++steps;
  return true;
}

void TemplateReader::SetMembers(const Place& place) {
  SetMembers(*place.component->GetType().description, dynamic_cast<void*>(place.component), place);
}

void TemplateReader::Check(std::string (*check)(const Component& component)) {
  for (const Place& place : components) {
    const std::string problem = check(*place.component);
    if (!problem.empty()) Report(place.node, *place.scope, problem);
  }
}

TemplateReader::Scope& TemplateReader::OpenScope(const TemplateFile& file, const Scope* user,
                                                 pugi::xml_node use) {
  // A deque keeps its elements in place when it grows. This matters because values, places and
  // `writtenIn` hold pointers to scopes.
  Scope& scope = scopes.emplace_back(Scope{&file, user, use, {}});
  for (const pugi::xml_attribute parameter :
       file.xml.document_element().child("Parameters").attributes()) {
    scope.parameters[parameter.name()] = {parameter.value(), &scope};
  }
  for (const pugi::xml_attribute given : use.attributes()) {
    const std::string_view name = given.name();
    if (name == "template" || IsObjectAttribute(name)) continue;
    const auto parameter = scope.parameters.find(name);
    if (parameter == scope.parameters.end()) {
      Report(use, *user, fmt::format("{} has no parameter \"{}\"", file.name, name));
      continue;
    }
    // The text is expanded in the user's scope, so a file can pass its own parameters on. If it
    // consists only of empty parameters, Expand leaves the default untouched, whereas a literal
    // empty text replaces it.
    Expand(given, use, *user, parameter->second);
  }
  return scope;
}

SceneObject& TemplateReader::BeginObject(pugi::xml_node node, const Scope& scope,
                                         SceneObject* parent, bool hasRect) {
  SceneObject& object = SceneObject::CreateDormant(node.attribute("name").value(), hasRect);
  writtenIn[&object] = &scope;
  if (parent) {
    object.SetParent(parent, false);
    object.SetLayer(parent->GetLayer());
    if (hasRect) object.GetRect()->Place("stretch");
  }
  // Comes after the inherited layer and the default rect, so that the element's own attributes
  // override them.
  SetObject(node, scope, object);
  contents.push_back(
      {&object, &scope, node.first_child(), Content::End::Object, components.size()});
  return object;
}

void TemplateReader::BuildNext() {
  Content& content = contents.back();
  if (const pugi::xml_node node = content.next) {
    // Advance before building: BuildElement may push to `contents`, which can move the elements
    // and invalidate this reference.
    content.next = node.next_sibling();
    return BuildElement(node, *content.scope, *content.object);
  }
  const Content whole = content;
  contents.pop_back();
  if (whole.end == Content::End::None) return;
  // By now all child elements of the object are complete, because they were above it on the stack.
  MakeOwnContent(*whole.object, whole.firstComponent);
  if (whole.end == Content::End::Part) EndPart(*whole.scope, *whole.object);
}

void TemplateReader::MakeOwnContent(SceneObject& object, std::size_t firstComponent) {
  for (std::size_t i = firstComponent; i < components.size(); ++i) {
    Place& place = components[i];
    // The range also holds components of objects further down, which were handled when those
    // objects were completed.
    if (&place.component->GetObject() != &object) continue;
    auto* maker = CachedCast<ChildBuilder>(place.component);
    if (!maker) continue;
    // A builder needs its values before it makes content, so they are set ahead of the normal
    // pass. `isSet` keeps Step from setting them again.
    SetMembers(place);
    place.isSet = true;
    maker->MakeContent();
    MarkContent(object, *place.scope);
  }
}

void TemplateReader::MarkContent(SceneObject& object, const Scope& scope) {
  for (SceneObject* child : object.GetChildren()) {
    // Children that come from a template already have an entry, which emplace keeps. Only new
    // objects get this scope, and only their children are visited.
    if (writtenIn.emplace(child, &scope).second) MarkContent(*child, scope);
  }
}

void TemplateReader::BuildElement(pugi::xml_node node, const Scope& scope, SceneObject& object) {
  const std::string_view kind = node.name();
  if (node.type() != pugi::node_element || kind == "Parameters") return;
  if (kind == "Object") {
    // Below a parent with a rect, an object gets one too, unless it gives a position.
    const bool hasRect =
        node.attribute("rect") || (object.GetRect() && !node.attribute("position"));
    BeginObject(node, scope, &object, hasRect);
  } else if (kind == "Use") {
    BeginPart(node, scope, &object);
  } else if (kind == "Slot") {
    scope.hasSlot = true;
    // The content of <Use> is built inside the slot's object but in the user's scope, so its
    // parameters are those of the file that wrote it.
    if (scope.user) contents.push_back({&object, scope.user, scope.content.first_child()});
  } else {
    BuildComponent(node, scope, object);
  }
}

void TemplateReader::BeginPart(pugi::xml_node use, const Scope& scope, SceneObject* parent) {
  Value path;
  if (!Expand(use.attribute("template"), use, scope, path)) {
    return Report(use, scope, "<Use> names no template");
  }
  const TemplateFile* file = openFile(path.text);
  if (!file) return Report(use, scope, fmt::format("there is no template \"{}\"", path.text));
  // Walks from this file out to the root, so that A using B using A is stopped. Files are compared
  // by address, so `openFile` must return the same object for the same template.
  for (const Scope* at = &scope; at; at = at->user) {
    if (at->file == file) return Report(use, scope, "the template uses itself");
  }
  const Scope& part = OpenScope(*file, &scope, use);
  const pugi::xml_node node = file->xml.document_element();
  const bool hasRect = use.attribute("rect") || node.attribute("rect") || parent->GetRect();
  BeginObject(node, part, parent, hasRect);
  // BeginObject has just pushed this entry as a plain object. The change makes BuildNext call
  // EndPart when the part is complete.
  contents.back().end = Content::End::Part;
}

// Applies the attributes and the content of <Use>.
void TemplateReader::EndPart(const Scope& part, SceneObject& object) {
  writtenIn[&object] = part.user;
  // Runs after the part's own root attributes were applied, so those of <Use> win.
  SetObject(part.content, *part.user, object);
  // Whether there is a slot is known only now that all elements of the part were visited. Without
  // one, the content goes into the part's root object.
  if (!part.hasSlot) contents.push_back({&object, part.user, part.content.first_child()});
}

void TemplateReader::BuildComponent(pugi::xml_node node, const Scope& scope, SceneObject& object) {
  const ComponentType* type = ComponentType::Find(node.name());
  if (!type || !type->make) {
    return Report(node, scope, fmt::format("there is no component \"{}\"", node.name()));
  }
  Component& component = object.AddComponent(*type);
  writtenIn[&component] = &scope;
  components.push_back({&component, node, &scope});
}

void TemplateReader::SetObject(pugi::xml_node node, const Scope& scope, SceneObject& object) {
  for (const pugi::xml_attribute attribute : node.attributes()) {
    const std::string_view name = attribute.name();
    if (!IsObjectAttribute(name)) {
      if (std::string_view(node.name()) == "Object") {
        Report(node, scope, fmt::format("an object has no \"{}\"", name));
      }
      // On <Use>, the other attributes are parameters, which OpenScope has already checked.
      continue;
    }
    Value value;
    if (Expand(attribute, node, scope, value) && !SetPose(name, value.text, object)) {
      Report(node, scope, fmt::format("\"{}\" is not a valid {}", value.text, name));
    }
  }
}

bool TemplateReader::SetPose(std::string_view name, const std::string& text, SceneObject& object) {
  Transform& transform = object.GetTransform();
  if (name == "name") return object.SetName(text), true;
  if (name == "tag") return object.SetTag(text), true;
  // Needs no null test, because an element with this attribute creates its object with a rect.
  if (name == "rect") return object.GetRect()->Place(text);
  if (name == "layer") {
    int layer;
    return ParseText(text, layer) && (object.SetLayer(layer), true);
  }
  if (name == "active") {
    bool isActive;
    return ParseText(text, isActive) && (object.SetActive(isActive), true);
  }
  // A single angle is a rotation in the plane of the interface.
  float angle;
  // "90" becomes (0, 0, 90). Text that is not a single number falls through and is read as a
  // vector.
  if (name == "rotation" && ParseText(text, angle)) {
    return transform.SetLocalEuler({0, 0, angle}), true;
  }
  Vector3 vector;
  if (!ParseText(text, vector)) return false;
  if (name == "rotation") return transform.SetLocalEuler(vector), true;
  if (name == "scale") return transform.SetLocalScale(vector), true;
  // Only "position" is left. It is refused for an object with a rect.
  return !object.GetRect() && (transform.SetLocalPosition(vector), true);
}

bool TemplateReader::Expand(pugi::xml_attribute attribute, pugi::xml_node node, const Scope& scope,
                            Value& value) {
  if (!attribute) return false;
  std::string_view rest = attribute.value();
  std::string text;
  const Scope* writer = &scope;
  bool hasParameter = false;
  while (true) {
    // Leaves placeholders such as {0} in the text.
    const std::size_t open = rest.find('{');
    // If there is no opening brace, this search starts past the end and finds nothing, so one test
    // covers both braces.
    const std::size_t close = rest.find('}', open);
    if (close == std::string_view::npos) break;
    const std::string_view name = rest.substr(open + 1, close - open - 1);
    const auto parameter = scope.parameters.find(name);
    if (parameter == scope.parameters.end()) {
      if (!name.empty() && std::isalpha(static_cast<unsigned char>(name[0]))) {
        Report(node, scope, fmt::format("there is no parameter \"{}\"", name));
      }
      text += rest.substr(0, close + 1);
    } else {
      text += rest.substr(0, open);
      text += parameter->second.text;
      hasParameter = true;
      // The parameter is the whole value: "{target}" has 8 characters, 6 for the name and 2 for
      // the braces. Names in its text are then looked up where it was written. Mixed text such as
      // "{a}/{b}" stays in this scope.
      if (name.size() + 2 == std::string_view(attribute.value()).size()) {
        writer = parameter->second.scope;
      }
    }
    rest.remove_prefix(close + 1);
  }
  text += rest;
  // A value made only of empty parameters counts as not given, so callers keep what they had.
  if (hasParameter && text.empty()) return false;
  value = {std::move(text), writer};
  return true;
}

}  // namespace racer::engine
