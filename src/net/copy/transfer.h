#pragma once

#include <type_traits>
#include <typeinfo>

#include "engine/data/type_description.h"

namespace google::protobuf {
class Message;
}

namespace racer::net {

// Copies between messages of the servers and the game's own models: each field for which the other
// side has one of the same name and exactly the same type. The rest stays as it is. A message's
// field counts under its name with a capital: nickName as NickName.
//
//   const LocalUser user = Transfer::Adapt<LocalUser>(userInfo);
//
// Fields that hold a std::shared_ptr share its object afterwards. Use it in .cpp files.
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

  // An object that is passed as its base counts as what it is, once its class is known here:
  //   static const bool isKnown = Transfer::Know<RelayFinishResult>();
  template <class T>
  static bool Know() {
    return Know(engine::TypeOf<T>());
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
  static bool Know(const engine::TypeDescription& type);
  static const engine::TypeDescription& Find(const std::type_info& actual,
                                             const engine::TypeDescription& declared);
  static void Copy(const Side& from, const Side& to);
};

}  // namespace racer::net
