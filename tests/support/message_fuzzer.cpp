/*
 * Builds random protocol messages from their descriptors, so it needs no list of fields. Make
 * picks an event that exists in the given direction and creates its message, Fill walks the
 * fields, and Set writes one value or calls Fill again for a nested message. Adding or reordering
 * random draws changes what a seed produces.
 */
#include "support/message_fuzzer.h"

#include <limits>

#include "proto/message_json.h"

namespace racer::test {

namespace pb = google::protobuf;

MessageFuzzer::MessageFuzzer(std::uint64_t seed, std::vector<std::string> texts)
    : random(seed), texts(std::move(texts)) {}

MessageFuzzer::Request MessageFuzzer::Make(Direction direction) {
  std::vector<const EventInfo*> events;
  for (const EventInfo& event : MainEvents()) {
    if (event.*direction) events.push_back(&event);
  }
  const EventInfo& event = *Choose(events);
  const std::string_view type = *(event.*direction);
  // An event can exist in a direction without naming a type; it then gets a MsgData message.
  Request request{std::string(event.name), NewMessage(type.empty() ? "MsgData" : type)};
  Fill(*request.message, 0);
  return request;
}

void MessageFuzzer::Fill(pb::Message& message, int depth) {
  const pb::Descriptor& type = *message.GetDescriptor();
  for (int i = 0; i < type.field_count(); ++i) {
    const pb::FieldDescriptor& field = *type.field(i);
    // Leaves some fields unset at random. Beyond depth 4 it skips them all, which ends the
    // recursion in types that contain themselves: a message at depth 5 is created but stays empty.
    if (random.Range(0, 5) == 0 || depth > 4) continue;
    // Lists usually get at most 3 entries, but occasionally far more. That higher limit falls to a
    // quarter per level, because nested lists multiply: 500, 125, 31, 7 and 1 for depths 0 to 4.
    const int most = random.Range(0, 20) == 0 ? 500 >> (2 * depth) : 3;
    const int count = field.is_repeated() ? random.Range(0, most + 1) : 1;
    for (int n = 0; n < count; ++n) Set(message, field, depth);
  }
}

std::int64_t MessageFuzzer::GetNumber() {
  constexpr std::int64_t Numbers[] = {0,   1,   2,    3,    -1,    7,      100,
                                      101, 201, 901,  1301, 10122, 103,    202,
                                      334, 734, 1634, 3320, 1201,  200005, 1'000'000'000};
  // Set casts these to the field's type, so an int32 field gets -1 from the largest 64-bit number
  // and 0 from the smallest.
  constexpr std::int64_t Ends[] = {
      std::numeric_limits<std::int32_t>::max(), std::numeric_limits<std::int32_t>::min(),
      std::numeric_limits<std::int64_t>::max(), std::numeric_limits<std::int64_t>::min()};
  return random.Range(0, 6) == 0 ? Choose(Ends) : Choose(Numbers);
}
void MessageFuzzer::Set(pb::Message& message, const pb::FieldDescriptor& field, int depth) {
  const pb::Reflection& access = *message.GetReflection();
  const bool isList = field.is_repeated();
  const auto put = [&](auto set, auto add, auto value) {
    (access.*(isList ? add : set))(&message, &field, value);
  };
  using Access = pb::Reflection;
  switch (field.cpp_type()) {
    case pb::FieldDescriptor::CPPTYPE_MESSAGE:
      return Fill(
          isList ? *access.AddMessage(&message, &field) : *access.MutableMessage(&message, &field),
          depth + 1);
    case pb::FieldDescriptor::CPPTYPE_STRING:
      return put(&Access::SetString, &Access::AddString, Choose(texts));
    case pb::FieldDescriptor::CPPTYPE_INT32:
      return put(&Access::SetInt32, &Access::AddInt32, static_cast<std::int32_t>(GetNumber()));
    case pb::FieldDescriptor::CPPTYPE_UINT32:
      return put(&Access::SetUInt32, &Access::AddUInt32, static_cast<std::uint32_t>(GetNumber()));
    case pb::FieldDescriptor::CPPTYPE_INT64:
      return put(&Access::SetInt64, &Access::AddInt64, GetNumber());
    case pb::FieldDescriptor::CPPTYPE_UINT64:
      return put(&Access::SetUInt64, &Access::AddUInt64, static_cast<std::uint64_t>(GetNumber()));
    case pb::FieldDescriptor::CPPTYPE_BOOL:
      // In C++, -1 % 2 is -1, so a comparison with 1 would turn -1 into false.
      return put(&Access::SetBool, &Access::AddBool, GetNumber() % 2 != 0);
    case pb::FieldDescriptor::CPPTYPE_ENUM:
      return put(&Access::SetEnumValue, &Access::AddEnumValue, static_cast<int>(GetNumber()));
    case pb::FieldDescriptor::CPPTYPE_FLOAT:
      return put(&Access::SetFloat, &Access::AddFloat, static_cast<float>(GetNumber()));
    case pb::FieldDescriptor::CPPTYPE_DOUBLE:
      return put(&Access::SetDouble, &Access::AddDouble, static_cast<double>(GetNumber()));
  }
}

}  // namespace racer::test
