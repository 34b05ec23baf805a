/*
 * Turns the attributes and child elements of a template into values of described types. SetMembers
 * goes through one element, SetItem handles values that have an element of their own, and SetText
 * chooses by kind whether a text is parsed, split, resolved to an object or read as calls.
 * References and calls share one search, which climbs from the component's object and offers
 * candidates to a callback until it accepts one. Mistakes go to Report, after which reading goes
 * on. BindByName fills only references that are still unset, so it has to come after the
 * attributes.
 */
#include <fmt/core.h>

#include "engine/base/find_value.h"
#include "engine/data/assets.h"
#include "engine/data/template_reader.h"

namespace racer::engine {
namespace {

std::string_view Trim(std::string_view text) {
  const auto isBlank = [](char c) { return c == ' ' || c == '\n' || c == '\t'; };
  while (!text.empty() && isBlank(text.front())) text.remove_prefix(1);
  while (!text.empty() && isBlank(text.back())) text.remove_suffix(1);
  return text;
}

// In calls, separators inside single quotes do not count.
std::size_t FindSeparator(std::string_view text, char separator, bool isCall) {
  bool isQuoted = false;
  for (std::size_t i = 0; i < text.size(); ++i) {
    // Outside calls, an apostrophe is an ordinary character, so the list "it's,ok" still splits at
    // the comma.
    if (isCall && text[i] == '\'') isQuoted = !isQuoted;
    if (text[i] == separator && !isQuoted) return i;
  }
  return std::string_view::npos;
}

// The parts are views into the given text, which must outlive them. Blank text gives no parts, but
// empty parts between separators are kept: "a,,b" gives "a", "" and "b".
std::vector<std::string_view> Split(std::string_view text, char separator, bool isCall = false) {
  std::vector<std::string_view> parts;
  if (Trim(text).empty()) return parts;
  while (true) {
    const std::size_t end = FindSeparator(text, separator, isCall);
    parts.push_back(Trim(text.substr(0, end)));
    if (end == std::string_view::npos) return parts;
    text.remove_prefix(end + 1);
  }
}

}  // namespace

// Sets the members named by attributes and child elements.
void TemplateReader::SetMembers(const TypeDescription& type, void* record, const Place& place) {
  // Attributes come first, so a child element that names the same field is applied on top of them.
  for (const pugi::xml_attribute attribute : place.node.attributes()) {
    const FieldDescription* field = type.FindField(attribute.name());
    if (!field) {
      // The key of a map item is read by SetItem, not by the record inside the item, so it is no
      // mistake here. A record with its own "key" field has already matched above.
      const bool isKey = place.node.name() == std::string_view("item") &&
                         attribute.name() == std::string_view("key");
      if (isKey) continue;
      Report(place.node, *place.scope,
             fmt::format("{} has no \"{}\"", type.name, attribute.name()));
      continue;
    }
    Value value;
    if (Expand(attribute, place.node, *place.scope, value)) {
      SetText(field->type(), field->get(record), value, place);
    }
  }
  for (const pugi::xml_node child : place.node.children()) {
    if (child.type() != pugi::node_element) continue;
    if (const FieldDescription* field = type.FindField(child.name())) {
      // Only the node changes, so problems are reported at the child while names still resolve
      // from the same component and scope.
      SetItem(field->type(), field->get(record), {place.component, child, place.scope});
    } else {
      Report(child, *place.scope, fmt::format("{} has no \"{}\"", type.name, child.name()));
    }
  }
}

// Sets a value that has its own element. Simple values use <item value="3"/>, records use
// attributes for their members, and lists and maps use child elements.
void TemplateReader::SetItem(const TypeDescription& type, void* target, const Place& place) {
  const auto inner = [&](pugi::xml_node node) { return Place{place.component, node, place.scope}; };
  if (type.kind == Kind::Record) return SetMembers(type, target, place);
  // A shared value has no form of its own. The text or element describes what fill returns.
  if (type.kind == Kind::Shared) return SetItem(type.element(), type.fill(target), place);
  if (type.kind == Kind::List) {
    for (const pugi::xml_node item : place.node.children()) {
      // The element is appended before it is read, so an item with a wrong value still takes its
      // place and later items keep their index.
      SetItem(type.element(), type.append(target), inner(item));
    }
    return;
  }
  if (type.kind == Kind::Map) {
    for (const pugi::xml_node item : place.node.children()) {
      // The key's type is known only through its description, so the key is created and destroyed
      // through it. For <item key="a" value="3"/>, the key is set from "a", and the element that
      // insert returns is then set from "3".
      const std::unique_ptr<void, void (*)(void*)> key(type.key().create(), type.key().destroy);
      SetText(type.key(), key.get(), {item.attribute("key").value(), place.scope}, inner(item));
      SetItem(type.element(), type.insert(target, key.get()), inner(item));
    }
    return;
  }
  Value value;
  if (Expand(place.node.attribute("value"), place.node, *place.scope, value)) {
    SetText(type, target, value, place);
  }
}

// Calls itself for shared values and, through SetList, for each part of a list. Each level moves
// to the element's description, while the place stays the same for reports.
void TemplateReader::SetText(const TypeDescription& type, void* target, const Value& value,
                             const Place& place) {
  switch (type.kind) {
    case Kind::Reference:
      return SetReference(type, target, value, place);
    case Kind::Event:
      return SetEvent(type, target, value, place);
    case Kind::List:
    case Kind::Set:
    case Kind::Map:
      return SetList(type, target, value, place);
    case Kind::Shared:
      return SetText(type.element(), type.fill(target), value, place);
    default:
      // A type without a parse function cannot be written as text, and is reported like a text
      // that does not parse.
      if (type.parse && type.parse(target, value.text)) return;
      Report(place.node, *place.scope,
             fmt::format("\"{}\" is not a valid {}", value.text, type.name));
  }
}

// "a,b,c" for lists, "a=1,b=2" for maps. Values that contain commas are separated by ";".
void TemplateReader::SetList(const TypeDescription& type, void* target, const Value& value,
                             const Place& place) {
  // Elements of kind Value can hold commas themselves: "1,2;3,4" gives the two elements "1,2" and
  // "3,4".
  const bool hasCommas = type.element().kind == Kind::Value;
  for (std::string_view part : Split(value.text, hasCommas ? ';' : ',')) {
    if (type.kind == Kind::List) {
      // The part keeps the scope of the whole text, so that references in a list are looked up
      // where the list was written.
      SetText(type.element(), type.append(target), {std::string(part), value.scope}, place);
      continue;
    }
    // A set has no separate key type, since its elements are the keys.
    const TypeDescription& keyType = type.kind == Kind::Map ? type.key() : type.element();
    const std::unique_ptr<void, void (*)(void*)> key(keyType.create(), keyType.destroy);
    // For a set, the key is the whole part. For a map, the first "=" divides it: in "a = 1" it is
    // at 2, which gives the key "a" and the value "1" after trimming.
    const std::size_t equals = type.kind == Kind::Map ? part.find('=') : part.size();
    if (equals == std::string_view::npos) {
      Report(place.node, *place.scope, fmt::format("\"{}\" has no key", part));
      continue;
    }
    SetText(keyType, key.get(), {std::string(Trim(part.substr(0, equals))), value.scope}, place);
    void* element = type.insert(target, key.get());
    if (type.kind == Kind::Map) {
      SetText(type.element(), element, {std::string(Trim(part.substr(equals + 1))), value.scope},
              place);
    }
  }
}

void TemplateReader::SetReference(const TypeDescription& type, void* target, const Value& value,
                                  const Place& place) {
  // An empty text leaves the reference as it is and is not reported.
  if (value.text.empty()) return;
  // refer both decides and stores: it returns whether it took the object, and the search stops at
  // the first one taken. Objects around the component come before assets of the same name.
  const auto accept = [&](Object* object) { return type.refer(target, object); };
  if (FindTarget(value.text, value.scope, place.component->GetObject(), accept)) return;
  Object* asset = FindAsset(*type.target, value.text);
  if (asset && accept(asset)) return;
  // The path of another template refers to its root, or to a component of the root.
  auto* other = FindAsset<SceneObject>(value.text);
  if (other && Offer(*other, accept)) return;
  Report(place.node, *place.scope,
         fmt::format("there is no {} \"{}\"", detail::TypeName(*type.target), value.text));
}

void TemplateReader::SetEvent(const TypeDescription& type, void* event, const Value& value,
                              const Place& place) {
  // The calls are added to those the event already has. "Close;Show('a;b')" gives two calls,
  // because the second semicolon is quoted.
  for (std::string_view text : Split(value.text, ';', true)) {
    TemplateCall call = ReadCall(type, {std::string(text), value.scope}, place);
    // ReadCall returns a call without a target if it is unusable, or optional and unhandled.
    if (call.target) type.calls(event)->push_back(std::move(call));
  }
}

// Reads a call such as "Close", "Select(2)" or "panel.Show('now')". Without a target, it calls the
// nearest component upward that has the method. "Close?" does nothing if there is no such
// component.
TemplateCall TemplateReader::ReadCall(const TypeDescription& event, const Value& value,
                                      const Place& place) {
  std::string_view text = value.text;
  const bool isOptional = text.ends_with('?');
  if (isOptional) text.remove_suffix(1);
  const std::size_t open = text.find('(');
  // The dot is searched only before the parenthesis, since arguments may contain dots.
  // "panel.Show('now')" has its parenthesis at 10 and its dot at 5, which gives the path "panel"
  // and the method "Show".
  const std::string_view called = text.substr(0, open);
  const std::size_t dot = called.rfind('.');
  TemplateCall call;
  call.method = called.substr(dot == std::string_view::npos ? 0 : dot + 1);
  SceneObject& from = place.component->GetObject();
  if (dot == std::string_view::npos) {
    call.target = FindHandler(call.method, value.scope, from);
  } else {
    FindTarget(called.substr(0, dot), value.scope, from, [&](Object* object) {
      auto* component = dynamic_cast<Component*>(object);
      // Refusing a candidate makes the search go on, so an object of the right name without this
      // method does not hide a later one.
      if (!component || !component->GetType().description->FindMethod(call.method)) return false;
      call.target = component;
      return true;
    });
  }
  if (!call.target) {
    if (isOptional) return call;
    Report(place.node, *place.scope, fmt::format("nothing here handles \"{}\"", text));
    return call;
  }
  // Without a parenthesis, open is npos, and substr would throw. The minimum turns that into an
  // empty argument text.
  if (!ReadArguments(text.substr(std::min(open, text.size())), event, value.scope, from, call)) {
    Report(place.node, *place.scope, fmt::format("\"{}\" has wrong arguments", text));
    call.target = nullptr;
  }
  return call;
}

// Reads the arguments in parentheses. Without any, the method receives the arguments of the event,
// and must accept them.
bool TemplateReader::ReadArguments(std::string_view text, const TypeDescription& event,
                                   const Scope* scope, SceneObject& from, TemplateCall& call) {
  // The caller must have set a target that has the method, because neither lookup is checked here.
  const auto& parameters = call.target->GetType().description->FindMethod(call.method)->parameters;
  if (text.empty() || text == "()") {
    // A method may take fewer arguments than the event has, but they must match from the first on:
    // an event with a number and a text fits a method that takes only the number. The sizes are
    // compared first, because std::equal would otherwise read past the event's arguments.
    return parameters.size() <= event.arguments.size() &&
           std::equal(parameters.begin(), parameters.end(), event.arguments.begin());
  }
  if (!text.ends_with(')')) return false;
  // Drops the parentheses: "(2,'a')" has 7 characters, and the 5 after the first are "2,'a'".
  const auto given = Split(text.substr(1, text.size() - 2), ',', true);
  if (given.size() != parameters.size()) return false;
  for (std::size_t i = 0; i < given.size(); ++i) {
    const TypeDescription& type = parameters[i]();
    TemplateCall::Argument& argument = call.arguments.emplace_back();
    argument.text = given[i];
    // The length check keeps a single quote character from counting as both the opening and the
    // closing one.
    if (argument.text.size() > 1 && argument.text.front() == '\'' && argument.text.back() == '\'') {
      argument.text = argument.text.substr(1, argument.text.size() - 2);
    }
    if (!type.create) return false;
    // The value is parsed into a temporary only to find mistakes while the template is read. The
    // call itself keeps the text, or the object for a reference.
    const std::unique_ptr<void, void (*)(void*)> probe(type.create(), type.destroy);
    const bool isGood = type.kind == Kind::Reference
                            ? FindTarget(argument.text, scope, from,
                                         [&](Object* object) {
                                           argument.object = object;
                                           return type.refer(probe.get(), object);
                                         })
                            : type.parse && type.parse(probe.get(), argument.text);
    if (!isGood) return false;
  }
  return true;
}

// Sets each reference that the template leaves open to the descendant that has the field's name.
void TemplateReader::BindByName(const Place& place) {
  // Gives the address of the whole object, even if Component is not at its start.
  void* record = dynamic_cast<void*>(place.component);
  for (const FieldDescription& field : place.component->GetType().description->fields) {
    const TypeDescription& type = field.type();
    if (type.kind != Kind::Reference || type.referred(field.get(record))) continue;
    Value value;
    const pugi::xml_attribute given = place.node.attribute(std::string(field.name).c_str());
    // A reference that the template does write is left alone, even if it is empty or found
    // nothing.
    if (Expand(given, place.node, *place.scope, value)) continue;
    // The component's own object is not a candidate. If nothing fits, the reference stays unset
    // without a report.
    FindBelow(field.name, place.scope, place.component->GetObject(), false,
              [&](Object* object) { return type.refer(field.get(record), object); });
  }
}

// "." is the object itself, "a/b" the b below the nearest a. Searches below the object first, then
// below its ancestors.
bool TemplateReader::FindTarget(std::string_view path, const Scope* scope, SceneObject& from,
                                const Accept& accept) const {
  if (path == ".") return Offer(from, accept);
  // Each step up searches the whole tree below that ancestor, including the ancestor itself, so
  // the closest surrounding tree with a match wins.
  for (SceneObject* at = &from; at; at = at->GetParent()) {
    if (FindBelow(path, scope, *at, true, accept)) return true;
  }
  return false;
}

// Offers the object itself, then its components.
bool TemplateReader::Offer(SceneObject& object, const Accept& accept) {
  const auto& components = object.GetAllComponents();
  return accept(&object) || std::ranges::any_of(components, accept);
}

// Searches breadth-first. Prefers objects from the file in which the path is written to those from
// other templates.
bool TemplateReader::FindBelow(std::string_view path, const Scope* scope, SceneObject& top,
                               bool withTop, const Accept& accept) const {
  // Only the first name is matched here: "a/b/c" looks for "a", then searches for "b/c" below each
  // match.
  const std::size_t slash = path.find('/');
  const std::string_view name = path.substr(0, slash);
  // The matches are collected before any is followed, because the recursive call below overwrites
  // walk, which is shared by all searches of this reader.
  std::vector<SceneObject*> named;
  walk.assign(1, &top);
  for (std::size_t i = 0; i < walk.size(); ++i) {
    // The pointer is copied and the loop uses an index, because appending the children can move
    // the contents of walk.
    SceneObject* const object = walk[i];
    if (object->GetName() == name && (i > 0 || withTop)) named.push_back(object);
    walk.insert(walk.end(), object->GetChildren().begin(), object->GetChildren().end());
  }
  const auto found = [&](SceneObject* object) {
    return slash == std::string_view::npos
               ? Offer(*object, accept)
               : FindBelow(path.substr(slash + 1), scope, *object, false, accept);
  };
  // The first pass takes objects written in the same scope, the second the others. Within a pass,
  // objects closer to the top come first.
  for (const bool isOwn : {true, false}) {
    for (SceneObject* object : named) {
      if ((writtenIn.at(object) == scope) == isOwn && found(object)) return true;
    }
  }
  return false;
}

// A component written in the same scope wins even if one from another template is nearer. The
// nearest of the others is returned only after the climb has found none. A component without an
// entry in writtenIn counts as one of the others.
Component* TemplateReader::FindHandler(std::string_view method, const Scope* scope,
                                       SceneObject& from) const {
  Component* other = nullptr;
  for (SceneObject* at = &from; at; at = at->GetParent()) {
    for (Component* component : at->GetAllComponents()) {
      const TypeDescription* type = component->GetType().description;
      if (!type || !type->FindMethod(method)) continue;
      const auto* const writer = FindValue(writtenIn, component);
      if (writer && *writer == scope) return component;
      if (!other) other = component;
    }
  }
  return other;
}

}  // namespace racer::engine
