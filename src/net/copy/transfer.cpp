/*
 * Copies fields between records and protobuf messages through untyped pointers. The fields of both
 * sides become Properties, and MatchProperties joins those with equal name and type into Pairs.
 * Copy keeps the Pairs for each combination of classes, so descriptions are compared once and
 * later copies just run the list. An object passed as its base class is looked up in KnownTypes,
 * so its class has to be registered before such a copy.
 */
#include "net/copy/transfer.h"

#include <google/protobuf/message.h>

#include <algorithm>
#include <boost/core/demangle.hpp>
#include <cctype>
#include <cstring>
#include <functional>
#include <map>
#include <stdexcept>
#include <typeindex>
#include <vector>

#include "engine/base/find_value.h"

namespace racer::net {
namespace {

namespace protobuf = google::protobuf;
using engine::FieldDescription;
using engine::Kind;
using engine::TypeDescription;
using protobuf::FieldDescriptor;
using protobuf::Message;
using protobuf::Reflection;

// Holds a message's value while it is copied.
struct Scratch {
  // Fits the widest number, 8 bytes, and is aligned so that a writer may read it through a pointer
  // to the number's type.
  alignas(std::int64_t) std::byte number[sizeof(std::int64_t)];
  std::string text;
};

// A field of a record or message. Values are passed as pointers to their C++ type, or null if
// absent.
struct Property {
  // `type` is the C++ type's name as text, because AccessEnum has only a descriptor to build it
  // from.
  std::string name, type;
  // The result points into the object or into `scratch`, so both must outlive its use.
  std::function<const void*(const void* object, Scratch& scratch)> read;
  std::function<void(void* object, const void* value)> write;
  const FieldDescription* field = nullptr;  // set if the property belongs to a record
};

std::string GetTypeName(const std::type_info& type) { return boost::core::demangle(type.name()); }

bool IsNumber(const TypeDescription& type) {
  return type.kind == Kind::Bool || type.kind == Kind::Integer || type.kind == Kind::Real ||
         type.kind == Kind::Enum;
}

void Reset(const TypeDescription& type, void* value) {
  void* fresh = type.create();
  type.copy(value, fresh);
  type.destroy(fresh);
}

// Accesses a string or object directly, even if the field holds it in an optional or smart pointer.
Property MakeProperty(const FieldDescription& field) {
  const TypeDescription& type = field.type();
  // Numbers stay in their holder: an optional int has its own type name and does not match a plain
  // int, while an optional string matches a string.
  const bool isHolder = type.kind == Kind::Shared && !IsNumber(type.element());
  const TypeDescription& value = isHolder ? type.element() : type;
  Property property{std::string(field.name), GetTypeName(*value.type)};
  property.field = &field;
  property.read = [&field, &type, isHolder](const void* record, Scratch&) -> const void* {
    const void* place = field.get(const_cast<void*>(record));
    return isHolder ? type.held(place) : place;
  };
  if (!value.copy) return property;
  property.write = [&field, &type, &value, isHolder](void* record, const void* from) {
    void* place = field.get(record);
    // Null means that the source has no value. The target then loses its old one: a holder is
    // emptied, anything else gets its default.
    if (from) {
      value.copy(isHolder ? type.fill(place) : place, from);
    } else if (isHolder) {
      type.clear(place);
    } else {
      Reset(type, place);
    }
  };
  return property;
}

// Returns the field's name in PascalCase, which records use: item_id and itemId become ItemId. A
// letter after a digit becomes a capital, too.
std::string GetPropertyName(const FieldDescriptor& field) {
  std::string name;
  bool isCapital = true;
  for (const char c : field.name()) {
    if (c != '_') name += isCapital ? static_cast<char>(std::toupper(c)) : c;
    // An underscore or digit makes the next letter a capital, so pos_2d becomes Pos2D.
    isCapital = c == '_' || std::isdigit(static_cast<unsigned char>(c));
  }
  // A field named like its message gets an underscore: `stage` in a message Stage becomes Stage_,
  // and a record must use that name to match.
  return name == field.containing_type()->name() ? name + "_" : name;
}

template <class T>
void AccessNumber(Property& property, const FieldDescriptor* field,
                  T (Reflection::*get)(const Message&, const FieldDescriptor*) const,
                  void (Reflection::*set)(Message*, const FieldDescriptor*, T) const) {
  property.type = GetTypeName(typeid(T));
  property.read = [=](const void* object, Scratch& scratch) -> const void* {
    const Message& message = *static_cast<const Message*>(object);
    const T value = (message.GetReflection()->*get)(message, field);
    return std::memcpy(scratch.number, &value, sizeof(value));
  };
  // `value` is not null here: an unset number in a message reads as its default, and MakeProperty
  // does not unwrap holders of numbers in records.
  property.write = [=](void* object, const void* value) {
    Message* message = static_cast<Message*>(object);
    (message->GetReflection()->*set)(message, field, *static_cast<const T*>(value));
  };
}

void AccessEnum(Property& property, const FieldDescriptor* field) {
  // Reflection handles enums as int. The type name is replaced afterwards, or different enums
  // would match each other and plain ints. Enum Kind of package shop becomes shop::Kind, like the
  // demangled name of its generated type.
  AccessNumber<int>(property, field, &Reflection::GetEnumValue, &Reflection::SetEnumValue);
  const protobuf::EnumDescriptor& type = *field->enum_type();
  property.type = type.file()->package() + "::" + type.name();
}

void AccessText(Property& property, const FieldDescriptor* field) {
  property.type = GetTypeName(typeid(std::string));
  property.read = [=](const void* object, Scratch& scratch) -> const void* {
    const Message& message = *static_cast<const Message*>(object);
    // Returns the message's own string if possible, else one placed in `scratch.text`. An unset
    // field reads as its default, so an optional string in a record ends up holding a string.
    return &message.GetReflection()->GetStringReference(message, field, &scratch.text);
  };
  property.write = [=](void* object, const void* value) {
    Message* message = static_cast<Message*>(object);
    message->GetReflection()->SetString(
        message, field, value ? *static_cast<const std::string*>(value) : std::string());
  };
}

// Generated classes begin with their base, so a pointer to one is also a pointer to Message.
void AccessMessage(Property& property, const FieldDescriptor* field) {
  const Message* prototype =
      protobuf::MessageFactory::generated_factory()->GetPrototype(field->message_type());
  property.type = GetTypeName(typeid(*prototype));
  property.read = [=](const void* object, Scratch&) -> const void* {
    const Message& message = *static_cast<const Message*>(object);
    const Reflection& reflection = *message.GetReflection();
    // An unset message reads as null, so the target is cleared instead of receiving a message of
    // defaults.
    return reflection.HasField(message, field) ? &reflection.GetMessage(message, field) : nullptr;
  };
  property.write = [=](void* object, const void* value) {
    Message* message = static_cast<Message*>(object);
    const Reflection& reflection = *message->GetReflection();
    if (value) {
      reflection.MutableMessage(message, field)->CopyFrom(*static_cast<const Message*>(value));
    } else {
      reflection.ClearField(message, field);
    }
  };
}

Property MakeProperty(const FieldDescriptor* field) {
  Property property{GetPropertyName(*field)};
  const auto number = [&](auto get, auto set) { AccessNumber(property, field, get, set); };
  switch (field->cpp_type()) {
    case FieldDescriptor::CPPTYPE_INT32:
      number(&Reflection::GetInt32, &Reflection::SetInt32);
      break;
    case FieldDescriptor::CPPTYPE_INT64:
      number(&Reflection::GetInt64, &Reflection::SetInt64);
      break;
    case FieldDescriptor::CPPTYPE_UINT32:
      number(&Reflection::GetUInt32, &Reflection::SetUInt32);
      break;
    case FieldDescriptor::CPPTYPE_UINT64:
      number(&Reflection::GetUInt64, &Reflection::SetUInt64);
      break;
    case FieldDescriptor::CPPTYPE_FLOAT:
      number(&Reflection::GetFloat, &Reflection::SetFloat);
      break;
    case FieldDescriptor::CPPTYPE_DOUBLE:
      number(&Reflection::GetDouble, &Reflection::SetDouble);
      break;
    case FieldDescriptor::CPPTYPE_BOOL:
      number(&Reflection::GetBool, &Reflection::SetBool);
      break;
    case FieldDescriptor::CPPTYPE_ENUM:
      AccessEnum(property, field);
      break;
    case FieldDescriptor::CPPTYPE_STRING:
      AccessText(property, field);
      break;
    case FieldDescriptor::CPPTYPE_MESSAGE:
      AccessMessage(property, field);
      break;
  }
  return property;
}

std::vector<Property> ListProperties(const TypeDescription* type, const Message* message) {
  // A message is used only for its descriptor, not its values, so the result holds for all objects
  // of the class and can be cached.
  std::vector<Property> properties;
  if (type) {
    for (const FieldDescription& field : type->fields) properties.push_back(MakeProperty(field));
    return properties;
  }
  const protobuf::Descriptor& descriptor = *message->GetDescriptor();
  for (int i = 0; i < descriptor.field_count(); ++i) {
    const FieldDescriptor* field = descriptor.field(i);
    // Skips lists, whose types differ from those of the models' lists, and bytes, which are not
    // text.
    if (field->is_repeated() || field->type() == FieldDescriptor::TYPE_BYTES) continue;
    properties.push_back(MakeProperty(field));
  }
  return properties;
}

struct Pair {
  Property from, to;
  void Copy(const void* source, void* target) const {
    // Two record fields of the same declared type are copied whole, holder included. Other pairs,
    // such as an optional string and a string, go through read and write.
    if (from.field && to.field && from.field->type == to.field->type) {
      // Copies a shared pointer without copying its object.
      to.field->type().copy(to.field->get(target), from.field->get(const_cast<void*>(source)));
      return;
    }
    Scratch scratch;
    to.write(target, from.read(source, scratch));
  }
};

std::vector<Pair> MatchProperties(std::vector<Property> from, const std::vector<Property>& to) {
  std::vector<Pair> pairs;
  for (const Property& target : to) {
    // An equal name with another type gives no pair: an int Id is not copied to a 64-bit Id, which
    // keeps its value.
    const auto source = std::ranges::find(from, target.name, &Property::name);
    if (target.write && source != from.end() && source->type == target.type) {
      pairs.push_back({*source, target});
    }
  }
  return pairs;
}

std::map<std::type_index, const TypeDescription*>& KnownTypes() {
  // Lives in a function so that it exists when static variables of other files call Register
  // during start-up.
  static std::map<std::type_index, const TypeDescription*> types;
  return types;
}

}  // namespace

bool Transfer::Register(const TypeDescription& type) {
  // Keeps only the address, so the description has to stay alive. A second registration changes
  // nothing and returns false.
  return KnownTypes().emplace(*type.type, &type).second;
}

const TypeDescription& Transfer::Find(const std::type_info& actual,
                                      const TypeDescription& declared) {
  if (actual == *declared.type) return declared;
  if (const auto* const found = engine::GetValue(KnownTypes(), actual)) return *found;
  // Falling back to the declared base would silently leave out the derived class's fields.
  throw std::logic_error("Not registered with Transfer: " + GetTypeName(actual));
}

void Transfer::Copy(const Side& from, const Side& to) {
  const auto classOf = [](const Side& side) -> const void* {
    return side.type ? static_cast<const void*>(side.type) : side.message->GetDescriptor();
  };
  static std::map<std::pair<const void*, const void*>, std::vector<Pair>> cache;
  const auto [place, isNew] = cache.try_emplace({classOf(from), classOf(to)});
  if (isNew) {
    place->second = MatchProperties(ListProperties(from.type, from.message),
                                    ListProperties(to.type, to.message));
  }
  const auto objectOf = [](const Side& side) { return side.type ? side.record : side.message; };
  for (const Pair& pair : place->second) {
    // Side holds both objects as const. The target came in as a mutable reference, so writing to
    // it is allowed.
    pair.Copy(objectOf(from), const_cast<void*>(objectOf(to)));
  }
}

}  // namespace racer::net
