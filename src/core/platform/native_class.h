#pragma once

#include <any>
#include <functional>
#include <map>
#include <stdexcept>
#include <string>
#include <typeindex>

namespace racer::core {

// A class of the platform's native code. Its methods are static and looked up by name and argument
// types. The game knows the native code by these names only.
class NativeClass {
 public:
  template <class Method>
  NativeClass& Add(const std::string& name, Method method) {
    Put(name, std::function(std::move(method)));
    return *this;
  }

  // Throws if there is no such method.
  template <class R = void, class... Args>
  R Call(const std::string& name, const Args&... args) const {
    using Function = Signature<R, Args...>;
    const auto found = methods.find({name, typeid(Function)});
    if (found == methods.end()) throw std::runtime_error("The native side has no " + name);
    return std::any_cast<const Function&>(found->second)(args...);
  }

  bool Has(const std::string& name) const;
  void Remove(const std::string& name);

  // All native classes of this platform, by full name.
  static std::map<std::string, NativeClass>& All();
  // Throws if there is no class of that name.
  static const NativeClass& Load(const std::string& fullName);

 private:
  template <class R, class... Args>
  using Signature = std::function<R(const std::decay_t<Args>&...)>;
  template <class R, class... Args>
  void Put(const std::string& name, std::function<R(Args...)> method) {
    methods[{name, typeid(Signature<R, Args...>)}] = Signature<R, Args...>(std::move(method));
  }

  std::map<std::pair<std::string, std::type_index>, std::any> methods;
};

}  // namespace racer::core
