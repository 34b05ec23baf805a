#pragma once

#include <any>
#include <boost/mp11.hpp>
#include <map>
#include <memory>
#include <set>
#include <span>
#include <stdexcept>
#include <string>
#include <variant>

#include "engine/base/find_value.h"
#include "engine/data/type_description.h"

// Dependency injection. Objects are found by type and name, and created on first request:
//
//   Binder::Bind<Table<BroadcastModel>>().ToSingle();
//   const auto table = Binder::GetInstance<Table<BroadcastModel>>();
//
// A class lists the constructors that have parameters, and the fields to inject:
//
//   using Constructors = boost::mp11::mp_list<void(int, std::string)>;
//   static auto Inject() { return std::tuple(InjectField(&Screen::table, "name")); }
//
// Main thread only.
namespace racer::net {

class InjectException : public std::runtime_error {
 public:
  using std::runtime_error::runtime_error;
};

// The name of a binding: a string, or the name of an enum value.
struct BindName : std::string {
  BindName(const char* name = "") : std::string(name) {}
  BindName(std::string name) : std::string(std::move(name)) {}
  template <class E>
  requires std::is_enum_v<E> BindName(E value) : std::string(engine::TypeOf<E>().print(&value)) {}
};

namespace detail {

using Arguments = std::span<const std::any>;

template <class V, class... Parameters>
std::shared_ptr<V> TryMake(Arguments arguments, void (*)(Parameters...)) {
  return [&]<std::size_t... I>(std::index_sequence<I...>)->std::shared_ptr<V> {
    const bool isMatch = arguments.size() == sizeof...(Parameters) &&
                         ((arguments[I].type() == typeid(Parameters)) && ...);
    if (!isMatch) return nullptr;
    return std::make_shared<V>(std::any_cast<const Parameters&>(arguments[I])...);
  }
  (std::index_sequence_for<Parameters...>());
}

// Calls the constructor whose parameters have exactly the types of the arguments.
template <class K, class V>
std::shared_ptr<K> Make([[maybe_unused]] Arguments arguments) {
  std::shared_ptr<V> made;
  if constexpr (std::is_default_constructible_v<V>) {
    if (arguments.empty()) return std::make_shared<V>();
  }
  if constexpr (requires { typename V::Constructors; }) {
    using Signatures = boost::mp11::mp_transform<std::add_pointer_t, typename V::Constructors>;
    boost::mp11::mp_for_each<Signatures>([&](auto signature) {
      if (!made) made = TryMake<V>(arguments, signature);
    });
  }
  if (made) return made;
  throw InjectException("没有找到与参数匹配的构造函数 Type：" +
                        engine::detail::TypeName(typeid(V)));
}

// Counts nested requests, so that objects that depend on each other cause an error instead of
// endless recursion.
class RequestDepth {
 public:
  static constexpr int LOCK_MAX_COUNT = 100;
  RequestDepth() {
    if (lockCount >= LOCK_MAX_COUNT) {
      throw InjectException("注入递归异常，递归出现循环。超出递归最大次数：" +
                            std::to_string(LOCK_MAX_COUNT));
    }
    ++lockCount;
  }
  RequestDepth(const RequestDepth&) = delete;
  ~RequestDepth() { --lockCount; }

 private:
  static inline int lockCount = 0;
};

}  // namespace detail

// The bindings of a type: for each name an object, or the class to create it from.
template <class K>
class Binding {
 public:
  static constexpr const char* NONE_NAME = "NONE_NAME";  // for bindings without a name

  // Each request creates a new V.
  template <class V>
  Binding& To() {
    entries[NONE_NAME] = &detail::Make<K, V>;
    return *this;
  }
  Binding& To(std::shared_ptr<K> instance) {
    entries[NONE_NAME] = std::move(instance);
    return *this;
  }
  // Gives this name to the unnamed binding. If there is none, binds K itself under this name.
  // Throws if the name exists.
  Binding& ToName(const BindName& name) {
    const bool isNamed = name != NONE_NAME;
    if (isNamed && entries.contains(name)) throw std::invalid_argument("duplicate name " + name);
    auto unnamed = entries.extract(NONE_NAME);
    entries[name] = unnamed ? std::move(unnamed.mapped()) : Entry(&detail::Make<K, K>);
    return *this;
  }
  // Names the binding like ToName. All requests share the object that the first request creates.
  Binding& ToSingle(const BindName& name = NONE_NAME) {
    if (isAllSingle) return *this;
    ToName(name);
    singles.insert(name);
    return *this;
  }
  Binding& ToSingleForAll() {
    ToName(NONE_NAME);
    isAllSingle = true;
    return *this;
  }
  void UnBind(const BindName& name) {
    entries.erase(OrNone(name));
    singles.erase(OrNone(name));
  }

  void UnBindAll() {
    entries.clear();
    singles.clear();
  }

  // Null if there is no binding of that name.
  std::shared_ptr<K> GetInstance(const std::string& name, detail::Arguments arguments) {
    const std::string key = OrNone(name);
    const auto* const found = engine::FindValue(entries, key);
    if (!found) return nullptr;
    if (const auto* instance = std::get_if<std::shared_ptr<K>>(found)) return *instance;
    std::shared_ptr<K> made = std::get<Maker>(*found)(arguments);
    if (isAllSingle || singles.contains(key)) entries[key] = made;
    return made;
  }

 private:
  using Maker = std::shared_ptr<K> (*)(detail::Arguments);
  using Entry = std::variant<Maker, std::shared_ptr<K>>;

  static std::string OrNone(const std::string& name) { return name.empty() ? NONE_NAME : name; }

  std::map<std::string, Entry> entries;
  std::set<std::string> singles;
  bool isAllSingle = false;
};

template <class T, class K>
struct InjectField {
  InjectField(std::shared_ptr<K> T::*field, BindName name = {})
      : field(field), name(std::move(name)) {}
  std::shared_ptr<K> T::*field;
  BindName name;
};

class Binder {
 public:
  template <class K>
  static Binding<K>& Bind() {
    if (!binding<K>) binding<K> = std::make_unique<Binding<K>>();
    return *binding<K>;
  }
  // Null if the type is not bound.
  template <class K>
  static Binding<K>* GetBind() {
    return binding<K>.get();
  }
  // Removes all bindings of the type if the name is empty.
  template <class K>
  static void UnBind(const BindName& name = {}) {
    if (!binding<K>) return;
    if (name.empty()) {
      binding<K>.reset();
    } else {
      binding<K>->UnBind(name);
    }
  }
  // Null when the type or the name is not bound.
  template <class K, class... Args>
  static std::shared_ptr<K> GetInstance(const BindName& name = {}, const Args&... args) {
    const detail::RequestDepth depth;
    const std::array<std::any, sizeof...(Args)> arguments = {std::any(args)...};
    return binding<K> ? binding<K>->GetInstance(name, arguments) : nullptr;
  }
  // Sets each field that the object's class lists in Inject().
  template <class T>
  static void InjectObj(T& object) {
    const auto inject = [&]<class K>(const InjectField<T, K>& mark) {
      object.*mark.field = GetInstance<K>(mark.name);
    };
    std::apply([&](const auto&... marks) { (inject(marks), ...); }, T::Inject());
  }

 private:
  template <class K>
  static inline std::unique_ptr<Binding<K>> binding;
};

}  // namespace racer::net
