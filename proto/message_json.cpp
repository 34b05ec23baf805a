/*
 * Converts messages to JSON and back by way of their binary form, using protobuf's own converter.
 * Both directions look up types through EntriesAsMaps, so they agree on which lists appear as
 * objects. NewMessage creates a message from its type's name alone.
 */
#include "proto/message_json.h"

#include <google/protobuf/message.h>
#include <google/protobuf/type.pb.h>
#include <google/protobuf/util/json_util.h>
#include <google/protobuf/util/type_resolver.h>
#include <google/protobuf/util/type_resolver_util.h>
#include <google/protobuf/wrappers.pb.h>

#include <memory>
#include <stdexcept>

namespace racer {
namespace {

namespace pb = google::protobuf;

constexpr char urlPrefix[] = "type.googleapis.com";

// Marks the messages that represent map entries, so that the JSON converter treats them like the
// entries of a map field.
class EntriesAsMaps : public pb::util::TypeResolver {
 public:
  pb::util::Status ResolveMessageType(const std::string& url, pb::Type* type) override {
    auto status = types->ResolveMessageType(url, type);
    // The converter recognises a map entry by this option, which holds a packed BoolValue. With
    // it, an entry with key 1 and value 5 is written as "1": 5.
    if (status.ok() && IsEntry(*type)) {
      pb::BoolValue yes;
      yes.set_value(true);
      auto* option = type->add_options();
      option->set_name("map_entry");
      option->mutable_value()->PackFrom(yes);
    }
    return status;
  }

  pb::util::Status ResolveEnumType(const std::string& url, pb::Enum* type) override {
    return types->ResolveEnumType(url, type);
  }

 private:
  // Judges by shape alone: any message whose name ends in "Entry" and whose two fields are key and
  // value, in this order, counts as an entry.
  static bool IsEntry(const pb::Type& type) {
    return type.name().ends_with("Entry") && type.fields_size() == 2 &&
           type.fields(0).name() == "key" && type.fields(1).name() == "value";
  }

  std::unique_ptr<pb::util::TypeResolver> types{
      pb::util::NewTypeResolverForDescriptorPool(urlPrefix, pb::DescriptorPool::generated_pool())};
};

std::string Url(const pb::Message& message) {
  // The prefix must be the one that the resolver was created with, or the lookup fails.
  return std::string(urlPrefix) + "/" + message.GetDescriptor()->full_name();
}

}  // namespace

std::unique_ptr<pb::Message> NewMessage(std::string_view type) {
  std::string name(type);
  // "ArenaSync" becomes "server_api_params.ArenaSync", while "request.General" has a dot and stays
  // as it is.
  if (type.find('.') == type.npos) name.insert(0, "server_api_params.");
  const auto* descriptor = pb::DescriptorPool::generated_pool()->FindMessageTypeByName(name);
  if (!descriptor) return nullptr;
  const auto* prototype = pb::MessageFactory::generated_factory()->GetPrototype(descriptor);
  // The factory keeps the prototype, and the caller owns the new message.
  return std::unique_ptr<pb::Message>(prototype->New());
}

std::string ToJson(const pb::Message& message) {
  EntriesAsMaps types;
  std::string json;
  const auto status =
      pb::util::BinaryToJsonString(&types, Url(message), message.SerializeAsString(), &json);
  if (!status.ok()) throw std::invalid_argument(status.ToString());
  return json;
}

namespace {

void Read(std::string_view json, pb::Message& message, const pb::util::JsonParseOptions& options) {
  EntriesAsMaps types;
  std::string bytes;
  // Converts into a separate buffer first, so that an error in the JSON leaves the message
  // untouched.
  const auto status = pb::util::JsonToBinaryString(
      &types, Url(message), pb::StringPiece(json.data(), json.size()), &bytes, options);
  if (!status.ok()) throw std::invalid_argument(status.ToString());
  if (!message.ParseFromString(bytes)) throw std::invalid_argument("unreadable " + Url(message));
}

}  // namespace

void FromJson(std::string_view json, pb::Message& message) { Read(json, message, {}); }

void FromStoredJson(std::string_view json, pb::Message& message) {
  pb::util::JsonParseOptions options;
  options.ignore_unknown_fields = true;
  Read(json, message, options);
}

}  // namespace racer
