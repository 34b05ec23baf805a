#pragma once

#include <type_traits>
#include <typeinfo>

#include "engine/data/type_description.h"

namespace google::protobuf {
class Message;
}

namespace racer::net {

// Copies data between server messages and the game's own models: every field that both sides have
// with the same name and exactly the same type. Other fields keep their values. The name of a
// message's field is capitalized first, so nickName matches NickName.
//
//   const LocalUser user = Transfer::Adapt<LocalUser>(userInfo);
//
// A std::shared_ptr is copied as a pointer, so both sides then share its object. Include this
// header only in .cpp files.
class Transfer {
 public:
  template <class To, class From>
  static To Adapt(const From& from) {
    To to;
    Adapt(from, to);
    return to;
  }
  template <class From, class To>
  static To& Adapt(const From& from, To& to) {
    Copy(SideOf(from), SideOf(to));
    return to;
  }

  // Registers a derived class, so that all fields of its objects are copied even if they are passed
  // as their base class:
  //   static const bool isKnown = Transfer::Register<RelayFinishResult>();
  template <class T>
  static bool Register() {
    return Register(engine::TypeOf<T>());
  }

 private:
  // One of the two objects: a message, or a record with its description.
  struct Side {
    const google::protobuf::Message* message;
    const void* record;
    const engine::TypeDescription* type;
  };
  template <class T>
  static Side SideOf(const T& object) {
    if constexpr (std::is_base_of_v<google::protobuf::Message, T>) {
      return {&object, nullptr, nullptr};
    } else if constexpr (std::is_polymorphic_v<T>) {
      return {nullptr, dynamic_cast<const void*>(&object),
              &Find(typeid(object), engine::TypeOf<T>())};
    } else {
      return {nullptr, &object, &engine::TypeOf<T>()};
    }
  }
  static bool Register(const engine::TypeDescription& type);
  static const engine::TypeDescription& Find(const std::type_info& actual,
                                             const engine::TypeDescription& declared);
  static void Copy(const Side& from, const Side& to);
};

}  // namespace racer::net
