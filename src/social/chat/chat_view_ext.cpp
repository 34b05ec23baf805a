/*
 * Finds the text that stands for a message, depending on its content type. Mentions, quotes and
 * cards are read from their elements, notifications from a table of localisation keys, and
 * anything else shows its content as it is.
 */
#include "social/chat/chat_view_ext.h"

#include <algorithm>

#include "engine/data/localisation.h"
#include "social/base/constant.h"
#include "social/user/user_db.h"

namespace racer::social {

namespace {

// The text for a notification. With `names`, {0} is the sender's name.
struct Notice {
  std::int32_t contentType;
  const char* key;
  bool names;
};
// A notification without a row here would show its raw content.
constexpr Notice notices[] = {
    {Constant::Revoke, "chat_noti_revoke", true},
    {Constant::FriendAddedNotification, "label_chat_notice_addfriend", false},
    {Constant::GroupCreatedNotification, "label_chat_notice_create", false},
    {Constant::GroupInfoSetNotification, "chat_noti_group_updated", false},
    {Constant::MemberQuitNotification, "label_chat_notice_leaveclub", true},
    {Constant::MemberKickedNotification, "label_chat_notice_leaveclub", true},
    {Constant::GroupOwnerTransferredNotification, "label_chat_notice_manager", true},
    {Constant::MemberAddedNotification, "chat_noti_invited", true},
    {Constant::MemberEnterNotification, "label_chat_notice_joinclub", true},
};

}  // namespace

std::string ChatViewExt::GetContentText(const MsgStruct& message) {
  // Without its element, such a message falls through to the end and shows its content.
  if (message.ContentType == Constant::AtText && message.AtElem) return message.AtElem->Text;
  if (message.ContentType == Constant::Quote && message.QuoteElem) return message.QuoteElem->Text;
  if (message.ContentType == Constant::Card) {
    return GetCardContent(message.ChatCardElem.value_or(ChatCardElem()));
  }
  const auto* const notice = std::ranges::find(notices, message.ContentType, &Notice::contentType);
  if (notice == std::end(notices)) return message.Content;
  if (!notice->names) return engine::Localise(notice->key);
  // The name is looked up on each call, so the text follows the current name and language.
  return engine::Localise(notice->key, UserDB::GetUserInfo(message.SendID).GetDisplayName());
}

// Replaces each line break by one space, so an empty line leaves two spaces and the length stays
// the same.
std::string ChatViewExt::JoinLines(std::string text) {
  std::ranges::replace(text, '\n', ' ');
  return text;
}

std::string ChatViewExt::GetCardContent(const ChatCardElem& card) {
  switch (card.ChatCardType) {
    case ChatCardType::BattleTeam:
      return engine::Localise("chat_noti_team");
    case ChatCardType::None:
      return "[Card-None]";
  }
  // Reached by numbers that have no case above, such as a type 7 from a newer server, which gives
  // "[Card-7]".
  return fmt::format("[Card-{}]", static_cast<int>(card.ChatCardType));
}

}  // namespace racer::social
