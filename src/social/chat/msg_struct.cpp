/*
 * Converts the content of chat messages between JSON and typed elements, and prepares messages for
 * being quoted. ContentType decides which element belongs to Content, and other types keep Content
 * as it is.
 */
#include "social/chat/msg_struct.h"

#include "engine/data/json.h"
#include "social/base/constant.h"

namespace racer::social {

namespace {

constexpr std::size_t LongestElement = 1 << 16;

// Resets the element first, so a failed read leaves none rather than an old one. Content of 65,536
// bytes is still read, but one more byte is too long.
template <class Element>
void Read(const std::string& content, std::optional<Element>& element) {
  element.reset();
  Element read;
  if (content.size() <= LongestElement && engine::ReadJson(content, read, "a chat message")) {
    element = std::move(read);
  }
}

template <class Element>
std::string Write(const std::optional<Element>& element) {
  return element ? engine::WriteJson(*element, engine::JsonEnums::Names) : std::string();
}

}  // namespace

void MsgStruct::ReadElement() {
  if (ContentType == Constant::AtText) Read(Content, AtElem);
  if (ContentType == Constant::Quote) Read(Content, QuoteElem);
  if (ContentType == Constant::Card) Read(Content, ChatCardElem);
}

void MsgStruct::WriteElement() {
  if (ContentType == Constant::AtText) Content = Write(AtElem);
  if (ContentType == Constant::Quote) Content = Write(QuoteElem);
  if (ContentType == Constant::Card) Content = Write(ChatCardElem);
}

const MsgStruct* MsgStruct::GetQuoted() const {
  if (ContentType == Constant::AtText) return AtElem ? AtElem->QuoteMessage.get() : nullptr;
  return QuoteElem ? QuoteElem->QuoteMessage.get() : nullptr;
}

std::shared_ptr<MsgStruct> MsgStruct::CopyForQuoting() const {
  const auto quoted = std::make_shared<MsgStruct>(*this);
  if (!GetQuoted()) return quoted;
  if (quoted->AtElem) quoted->AtElem->QuoteMessage.reset();
  if (quoted->QuoteElem) quoted->QuoteElem->QuoteMessage.reset();
  // Content still holds the old JSON with the quote, so it has to be written again.
  quoted->WriteElement();
  return quoted;
}

}  // namespace racer::social
