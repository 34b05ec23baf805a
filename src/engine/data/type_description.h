#pragma once

#include <boost/describe.hpp>
#include <boost/mp11.hpp>
#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <typeinfo>
#include <vector>

#include "engine/base/object.h"
#include "engine/data/text_form.h"

// Describes types at run time, for templates, JSON, tables, the database, model copy and cloning. A
// class lists its members with BOOST_DESCRIBE_CLASS, an enum its values with BOOST_DESCRIBE_ENUM.
// TypeOf<T>() then returns all that a reader or writer needs. Use it only in .cpp files, because it
// takes long to compile.
namespace racer::engine {

enum class Kind {
  Bool,
  Integer,
  Real,
  Text,
  Enum,
  Value,  // other types with a text form: colors, vectors, …
  List,
  Set,
  Map,
  Record,     // a class with BOOST_DESCRIBE_CLASS
  Reference,  // Ref<T>
  Event,      // TemplateEvent<…>
  Shared,     // std::shared_ptr<T>, std::unique_ptr<T> or std::optional<T>; may be empty
  Opaque      // can only be copied
};

struct TemplateCall;
struct TypeDescription;
using TypeGetter = const TypeDescription& (*)();

struct FieldDescription {
  std::string_view name;
  TypeGetter type;
  void* (*get)(void* record);
};

// A method that BOOST_DESCRIBE_CLASS lists. Templates bind such methods to clicks and other events
// by name.
struct MethodDescription {
  std::string_view name;
  std::vector<TypeGetter> parameters;
  // Each argument points to a value of its parameter's type.
  void (*call)(void* record, void* const* arguments);
};

struct Enumerator {
  std::string_view name;
  std::int64_t value;
};

// Describes a type at run time. The kind determines which members are set. Each comment names the
// kinds that set the member. `value` arguments point to an object of the type.
struct TypeDescription {
  Kind kind = Kind::Opaque;
  std::string name;
  const std::type_info* type = nullptr;
  std::size_t size = 0;

  void* (*create)() = nullptr;
  void (*destroy)(void* value) = nullptr;
  void (*copy)(void* to, const void* from) = nullptr;

  // All kinds with a text form. `parse` leaves the value alone when it returns false.
  bool (*parse)(void* value, std::string_view text) = nullptr;
  std::string (*print)(const void* value) = nullptr;
  // Bool, Integer, Enum.
  std::int64_t (*getInteger)(const void* value) = nullptr;
  void (*setInteger)(void* value, std::int64_t integer) = nullptr;
  // Integer, Real.
  double (*getReal)(const void* value) = nullptr;
  void (*setReal)(void* value, double real) = nullptr;
  std::vector<Enumerator> enumerators;

  // List, Set, Map, Shared.
  TypeGetter element = nullptr;
  TypeGetter key = nullptr;  // Map only
  std::size_t (*count)(const void* container) = nullptr;
  void (*clear)(void* container) = nullptr;
  void* (*append)(void* list) = nullptr;  // List: adds an element at the end and returns it
  // Map: returns the value of the key, which is added if missing. Set: adds the key.
  void* (*insert)(void* container, const void* key) = nullptr;
  // Calls the visitor for each element, in order. The key is null except for maps.
  void (*visit)(const void* container,
                const std::function<void(const void* key, const void* element)>& visitor) = nullptr;
  void* (*fill)(void* holder) = nullptr;        // Shared: makes a new held value
  void* (*held)(const void* holder) = nullptr;  // Shared: the held value or null

  // Record: the inherited members, then the members of the class itself.
  std::vector<FieldDescription> fields;
  std::vector<MethodDescription> methods;
  const FieldDescription* FindField(std::string_view name) const;
  const MethodDescription* FindMethod(std::string_view name) const;

  // Reference. `refer` returns false when the target has another type.
  bool (*refer)(void* reference, Tracked* target) = nullptr;
  Tracked* (*referred)(const void* reference) = nullptr;
  const std::type_info* target = nullptr;

  // Event: its arguments, and the calls that a template binds to it.
  std::vector<TypeGetter> arguments;
  std::vector<TemplateCall>* (*calls)(void* event) = nullptr;
};

template <class T>
const TypeDescription& TypeOf();

namespace detail {

template <class T>
concept DescribedRecord = boost::describe::has_describe_members<T>::value;
template <class T>
concept DescribedEnum = boost::describe::has_describe_enumerators<T>::value;
template <class T>
concept MapLike = requires(T map, typename T::key_type key) {
  typename T::mapped_type;
  map[key];
};
template <class T>
concept ListLike = requires(T list) {
  { list.emplace_back() } -> std::same_as<typename T::value_type&>;
  list.clear();
};
template <class T>
concept SetLike = requires(T set, typename T::value_type value) {
  typename T::key_type;
  set.insert(value);
}
&&!MapLike<T>;

template <class T>
struct ReferenceTarget {};
template <class T>
struct ReferenceTarget<Ref<T>> {
  using Type = T;
};
template <class T>
concept ReferenceLike = requires {
  typename ReferenceTarget<T>::Type;
};

template <class T>
concept EventLike = requires(T event) {
  T::GetArguments();
  event.calls;
};

template <class T>
struct HeldValue {};
template <class T>
struct HeldValue<std::shared_ptr<T>> {
  using Type = T;
  static void* Fill(std::shared_ptr<T>& holder) { return (holder = std::make_shared<T>()).get(); }
};
template <class T>
struct HeldValue<std::unique_ptr<T>> {
  using Type = T;
  static void* Fill(std::unique_ptr<T>& holder) { return (holder = std::make_unique<T>()).get(); }
};
template <class T>
struct HeldValue<std::optional<T>> {
  using Type = T;
  static void* Fill(std::optional<T>& holder) { return &holder.emplace(); }
};
template <class T>
concept HolderLike = requires {
  typename HeldValue<T>::Type;
};

std::string TypeName(const std::type_info& type);  // without namespaces

template <class T>
void DescribeSimple(TypeDescription& d) {
  d.parse = [](void* value, std::string_view text) {
    return ParseText(text, *static_cast<T*>(value));
  };
  d.print = [](const void* value) { return PrintText(*static_cast<const T*>(value)); };
}

template <class T>
void DescribeNumber(TypeDescription& d) {
  DescribeSimple<T>(d);
  d.getReal = [](const void* v) { return static_cast<double>(*static_cast<const T*>(v)); };
  d.setReal = [](void* v, double real) { *static_cast<T*>(v) = static_cast<T>(real); };
  if constexpr (std::is_integral_v<T>) {
    d.getInteger = [](const void* v) {
      return static_cast<std::int64_t>(*static_cast<const T*>(v));
    };
    d.setInteger = [](void* v, std::int64_t i) { *static_cast<T*>(v) = static_cast<T>(i); };
  }
}

[[nodiscard]] bool ParseEnumerator(const TypeDescription& type, std::string_view text,
                                   std::int64_t& value);
std::string PrintEnumerator(const TypeDescription& type, std::int64_t value);

template <class T>
void DescribeEnum(TypeDescription& d) {
  if constexpr (DescribedEnum<T>) {
    boost::mp11::mp_for_each<boost::describe::describe_enumerators<T>>([&](auto e) {
      d.enumerators.push_back({e.name, static_cast<std::int64_t>(e.value)});
    });
  }
  d.getInteger = [](const void* v) { return static_cast<std::int64_t>(*static_cast<const T*>(v)); };
  d.setInteger = [](void* v, std::int64_t i) { *static_cast<T*>(v) = static_cast<T>(i); };
  d.parse = [](void* v, std::string_view text) {
    std::int64_t value;
    if (!ParseEnumerator(TypeOf<T>(), text, value)) return false;
    *static_cast<T*>(v) = static_cast<T>(value);
    return true;
  };
  d.print = [](const void* v) {
    return PrintEnumerator(TypeOf<T>(), static_cast<std::int64_t>(*static_cast<const T*>(v)));
  };
}

template <class T>
void DescribeContainer(TypeDescription& d) {
  d.count = [](const void* c) { return static_cast<const T*>(c)->size(); };
  d.clear = [](void* c) { static_cast<T*>(c)->clear(); };
  if constexpr (MapLike<T>) {
    d.element = &TypeOf<typename T::mapped_type>;
    d.key = &TypeOf<typename T::key_type>;
    d.insert = [](void* c, const void* key) -> void* {
      return &(*static_cast<T*>(c))[*static_cast<const typename T::key_type*>(key)];
    };
    d.visit = [](const void* c, const auto& visitor) {
      for (const auto& [key, element] : *static_cast<const T*>(c)) visitor(&key, &element);
    };
  } else {
    d.element = &TypeOf<typename T::value_type>;
    d.visit = [](const void* c, const auto& visitor) {
      for (const auto& element : *static_cast<const T*>(c)) visitor(nullptr, &element);
    };
  }
  if constexpr (ListLike<T>) {
    d.append = [](void* c) -> void* { return &static_cast<T*>(c)->emplace_back(); };
  } else if constexpr (SetLike<T>) {
    d.insert = [](void* c, const void* element) -> void* {
      static_cast<T*>(c)->insert(*static_cast<const typename T::value_type*>(element));
      return nullptr;
    };
  }
}

template <class T>
void DescribeHolder(TypeDescription& d) {
  using Held = typename HeldValue<T>::Type;
  d.element = &TypeOf<Held>;
  d.clear = [](void* holder) { static_cast<T*>(holder)->reset(); };
  d.fill = [](void* holder) -> void* { return HeldValue<T>::Fill(*static_cast<T*>(holder)); };
  d.held = [](const void* holder) -> void* {
    const T& h = *static_cast<const T*>(holder);
    return h ? const_cast<std::remove_const_t<Held>*>(&*h) : nullptr;
  };
}

template <class T>
void DescribeReference(TypeDescription& d) {
  using Target = typename ReferenceTarget<T>::Type;
  d.refer = [](void* reference, Tracked* target) {
    Target* typed = dynamic_cast<Target*>(target);
    if (target && !typed) return false;
    *static_cast<T*>(reference) = T(typed);
    return true;
  };
  d.referred = [](const void* reference) -> Tracked* {
    Target* target = static_cast<const T*>(reference)->Get();
    return target ? dynamic_cast<Tracked*>(target) : nullptr;
  };
  d.target = &typeid(Target);
}

template <class T>
void DescribeEvent(TypeDescription& d) {
  d.arguments = T::GetArguments();
  d.calls = [](void* event) { return &static_cast<T*>(event)->calls; };
}

template <class T, auto Method, class C, class R, class... Args>
MethodDescription DescribeMethod(std::string_view name, R (C::*)(Args...)) {
  return {name,
          {&TypeOf<std::remove_cvref_t<Args>>...},
          [](void* record, [[maybe_unused]] void* const* arguments) {
            [&]<std::size_t... I>(std::index_sequence<I...>) {
              (static_cast<T*>(record)->*Method)(
                  *static_cast<std::remove_cvref_t<Args>*>(arguments[I])...);
            }
            (std::index_sequence_for<Args...>());
          }};
}
template <class T, auto Method, class C, class R, class... Args>
MethodDescription DescribeMethod(std::string_view name, R (C::*)(Args...) const) {
  return DescribeMethod<T, Method>(name, static_cast<R (C::*)(Args...)>(nullptr));
}

template <class T>
void DescribeRecord(TypeDescription& d) {
  namespace bd = boost::describe;
  boost::mp11::mp_for_each<bd::describe_members<T, bd::mod_any_access | bd::mod_inherited>>(
      [&](auto member) {
        using Pointer = decltype(member.pointer);
        using Field =
            std::remove_reference_t<decltype(std::declval<T&>().*std::declval<Pointer>())>;
        d.fields.push_back({member.name, &TypeOf<Field>, [](void* record) -> void* {
                              return &(static_cast<T*>(record)->*decltype(member)::pointer);
                            }});
      });
  boost::mp11::mp_for_each<
      bd::describe_members<T, bd::mod_any_access | bd::mod_inherited | bd::mod_function>>(
      [&](auto method) {
        d.methods.push_back(
            DescribeMethod<T, decltype(method)::pointer>(method.name, decltype(method)::pointer));
      });
}

template <class T>
TypeDescription MakeDescription() {
  TypeDescription d;
  d.name = TypeName(typeid(T));
  d.type = &typeid(T);
  d.size = sizeof(T);
  if constexpr (std::is_default_constructible_v<T> && !std::is_abstract_v<T>) {
    d.create = []() -> void* { return new T(); };
    d.destroy = [](void* value) { delete static_cast<T*>(value); };
  }
  if constexpr (std::is_copy_assignable_v<T>) {
    d.copy = [](void* to, const void* from) {
      *static_cast<T*>(to) = *static_cast<const T*>(from);
    };
  }
  if constexpr (std::is_same_v<T, bool>) {
    d.kind = Kind::Bool;
    DescribeNumber<T>(d);
  } else if constexpr (std::is_integral_v<T>) {
    d.kind = Kind::Integer;
    DescribeNumber<T>(d);
  } else if constexpr (std::is_floating_point_v<T>) {
    d.kind = Kind::Real;
    DescribeNumber<T>(d);
  } else if constexpr (std::is_same_v<T, std::string>) {
    d.kind = Kind::Text;
    DescribeSimple<T>(d);
  } else if constexpr (std::is_enum_v<T>) {
    d.kind = Kind::Enum;
    DescribeEnum<T>(d);
  } else if constexpr (HasTextForm<T>) {
    d.kind = Kind::Value;
    DescribeSimple<T>(d);
  } else if constexpr (ReferenceLike<T>) {
    d.kind = Kind::Reference;
    DescribeReference<T>(d);
  } else if constexpr (EventLike<T>) {
    d.kind = Kind::Event;
    DescribeEvent<T>(d);
  } else if constexpr (HolderLike<T>) {
    d.kind = Kind::Shared;
    DescribeHolder<T>(d);
  } else if constexpr (MapLike<T>) {
    d.kind = Kind::Map;
    DescribeContainer<T>(d);
  } else if constexpr (ListLike<T>) {
    d.kind = Kind::List;
    DescribeContainer<T>(d);
  } else if constexpr (SetLike<T>) {
    d.kind = Kind::Set;
    DescribeContainer<T>(d);
  } else if constexpr (DescribedRecord<T>) {
    d.kind = Kind::Record;
    DescribeRecord<T>(d);
  }
  return d;
}

}  // namespace detail

// Built on first use; the reference stays valid for the whole process.
template <class T>
const TypeDescription& TypeOf() {
  static const TypeDescription description = detail::MakeDescription<T>();
  return description;
}

}  // namespace racer::engine
