#pragma once

#include <google/protobuf/message.h>

#include <memory>
#include <string>
#include <vector>

#include "engine/math/random.h"
#include "proto/event_catalogue.h"

namespace racer::test {

// Generates random requests and pushes of the main socket with harmful values: extreme numbers, ids
// of other players, long lists and long texts.
class MessageFuzzer {
 public:
  // Each text field gets one of `texts`, which should include player ids.
  MessageFuzzer(std::uint64_t seed, std::vector<std::string> texts);

  struct Request {
    std::string event;
    std::unique_ptr<google::protobuf::Message> message;
  };
  Request MakeRequest() { return Make(&EventInfo::request); }
  Request MakePush() { return Make(&EventInfo::push); }
  template <class List>
  const auto& Choose(const List& list) {
    return list[random.Range(0, static_cast<int>(std::size(list)))];
  }

 private:
  using Direction = std::optional<std::string_view> EventInfo::*;
  Request Make(Direction direction);
  void Fill(google::protobuf::Message& message, int depth);
  void Set(google::protobuf::Message& message, const google::protobuf::FieldDescriptor& field,
           int depth);
  std::int64_t GetNumber();

  engine::Random random;
  const std::vector<std::string> texts;
};

}  // namespace racer::test
