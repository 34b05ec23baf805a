/*
 * Parses as usual first, and only if that fails mends a copy of the bytes and parses once more.
 * Valid messages therefore cost no copy.
 */
#include "proto/parse_message.h"

#include <google/protobuf/io/coded_stream.h>
#include <google/protobuf/message.h>
#include <google/protobuf/wire_format_lite.h>

#include <string>

namespace racer {
namespace {

namespace pb = google::protobuf;
using Wire = pb::internal::WireFormatLite;

// Replaces invalid bytes in texts, one by one, so that all lengths stay valid. Stops at other
// errors, and ignores messages that are nested too deeply: the parser handles both.
void ReplaceInvalidUtf8(char* bytes, int size, const pb::Descriptor& type, int levels) {
  pb::io::CodedInputStream input(reinterpret_cast<const uint8_t*>(bytes), size);
  // A tag of 0 means the end of the input or an unreadable tag, and ends the loop either way.
  while (const uint32_t tag = input.ReadTag()) {
    if (Wire::GetTagWireType(tag) != Wire::WIRETYPE_LENGTH_DELIMITED) {
      if (!Wire::SkipField(&input, tag)) return;
      continue;
    }
    int length = 0;
    if (!input.ReadVarintSizeAsInt(&length)) return;
    // Taken before the skip, while the position is still at the first byte of the content.
    char* content = bytes + input.CurrentPosition();
    if (!input.Skip(length)) return;
    const auto* field = type.FindFieldByNumber(Wire::GetTagFieldNumber(tag));
    if (field && field->type() == pb::FieldDescriptor::TYPE_STRING) {
      // Writes in place, one '?' per invalid byte. Fields of type bytes and unknown fields are
      // left alone, as they may hold anything.
      pb::internal::UTF8CoerceToStructurallyValid(pb::StringPiece(content, length), content, '?');
    } else if (field && field->type() == pb::FieldDescriptor::TYPE_MESSAGE && levels > 0) {
      ReplaceInvalidUtf8(content, length, *field->message_type(), levels - 1);
    }
  }
}

}  // namespace

bool ParseMessage(std::string_view bytes, pb::Message& message) {
  const int size = static_cast<int>(bytes.size());
  if (message.ParseFromArray(bytes.data(), size)) return true;
  std::string mended(bytes);
  ReplaceInvalidUtf8(mended.data(), size, *message.GetDescriptor(),
                     pb::io::CodedInputStream::GetDefaultRecursionLimit());
  if (message.ParseFromString(mended)) return true;
  // A failed parse can leave some fields filled.
  message.Clear();
  return false;
}

}  // namespace racer
