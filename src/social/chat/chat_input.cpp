/*
 * Keeps the message being written in step with the text field and tracks where its mentions are.
 * Each change of the text arrives in OnValueChanged, which updates the content and, in groups,
 * moves or drops the mentions. `mentions` and the message's AtUserList must stay in step:
 * AppendUser adds one entry to both, and ForgetMention removes one from the list for each mention
 * dropped. Setup must come first, as the other methods work on its message.
 */
#include "social/chat/chat_input.h"

#include <algorithm>

#include "social/chat/chat_const.h"
#include "social/chat/chat_view_ext.h"
#include "social/user/user_db.h"

namespace racer::social {

RACER_COMPONENT(ChatInput);

void ChatInput::Setup(std::shared_ptr<MsgStruct> message, std::function<void()> selectedAtOption,
                      std::function<void()> cancelQuote) {
  msgStruct = std::move(message);
  onSelectedAtOption = std::move(selectedAtOption);
  onCancelQuote = std::move(cancelQuote);
  // The session type must already be set in the message, as it is read only here.
  atEnable = ChatConst::IsGroupChatType(msgStruct->SessionType);
  mentions.clear();
  lastText = resizeVerticalInputField->GetText();
  quoteGroup->SetActive(false);
}

void ChatInput::OnValueChanged(const std::string& text) {
  if (!msgStruct) return;
  // Drops trailing blanks. If there is nothing else, find_last_not_of returns npos, and npos + 1
  // is 0, so the content is empty.
  msgStruct->Content = text.substr(0, text.find_last_not_of(" \t\n") + 1);
  if (atEnable) AtUpdate(text);
}

void ChatInput::AtUpdate(const std::string& text) {
  const std::string before = std::exchange(lastText, text);
  FollowMentions(before, text);
  if (text.size() > before.size()) {
    if (text.back() == AtSymbol) onSelectedAtOption();
    return;
  }
  if (mentions.empty() || text.size() <= mentions.back().start) return;
  // The space after the last mention was deleted, so the mention is deleted, too.
  const Mention last = mentions.back();
  // True if the text now ends right after the mention. "hi @Bob " without its space is "hi @Bob",
  // which from position 3 equals "@Bob", so "hi " remains.
  if (text.compare(last.start, std::string::npos, last.text) != 0) return;
  mentions.pop_back();
  ForgetMention(last.userId);
  resizeVerticalInputField->SetText(text.substr(0, last.start));
}

// Each change replaces one part of the text. Moves the mentions accordingly, and drops those that
// were deleted.
void ChatInput::FollowMentions(const std::string& before, const std::string& now) {
  const std::size_t shorter = std::min(before.size(), now.size());
  std::size_t head = 0, tail = 0;
  while (head < shorter && before[head] == now[head]) ++head;
  // The limit keeps the common end from overlapping the common start. From "aa" to "aaa", head is
  // 2, so tail must stay 0.
  while (tail < shorter - head && before[before.size() - tail - 1] == now[now.size() - tail - 1]) {
    ++tail;
  }
  const std::size_t oldEnd = before.size() - tail, newEnd = now.size() - tail;
  std::erase_if(mentions, [&](Mention& mention) {
    if (mention.start >= oldEnd) {
      mention.start += newEnd - oldEnd;
    } else if (mention.start >= head) {
      mention.start = newEnd;
    }
    // The second condition keeps text typed directly behind a mention out of it.
    if (mention.end >= oldEnd && mention.end > head) {
      mention.end += newEnd - oldEnd;
    } else {
      mention.end = std::min(mention.end, head);
    }
    // Deleting "@Bob " from "a @Bob b" gives head 2, oldEnd 7 and newEnd 2. The mention shrinks
    // from 2-6 to 2-2 and is dropped.
    const bool isWiped = mention.start >= mention.end;
    if (isWiped) ForgetMention(mention.userId);
    return isWiped;
  });
}

// Removes one entry only, so a user who is mentioned twice stays in the list. The ID must be in
// it.
void ChatInput::ForgetMention(const std::string& userId) {
  auto& mentioned = msgStruct->AtElem->AtUserList;
  mentioned.erase(std::ranges::find(mentioned, userId));
}

void ChatInput::OnAtOptionSelected(const net::LocalUser& user) {
  AppendUser(user.UserID,
             user.UserID == AtConstant::AtAllName ? AtConstant::AtAllName : user.GetDisplayName());
}

void ChatInput::AppendUser(const std::string& userId, const std::string& name) {
  std::string text = resizeVerticalInputField->GetText();
  if (text.ends_with(AtSymbol)) text.pop_back();  // typed to open the list of members
  const std::string mention = AtSymbol + name;
  resizeVerticalInputField->SetText(text + mention + " ");
  // Added after SetText, so a change event from there cannot shift the new mention. The range
  // excludes the space.
  mentions.push_back({text.size(), text.size() + mention.size(), userId, mention});
  if (!msgStruct->AtElem) msgStruct->AtElem.emplace();
  msgStruct->AtElem->AtUserList.push_back(userId);
  resizeVerticalInputField->Select();
}

void ChatInput::OnQuoteMessage(const MsgStruct& quoted) {
  quoteField->SetText(UserDB::GetUserInfo(quoted.SendID).GetDisplayName() + ": " +
                      ChatViewExt::JoinLines(ChatViewExt::GetContentText(quoted)));
  quoteGroup->SetActive(true);
  resizeVerticalInputField->Select();
}

void ChatInput::OnCancelQuote() {
  if (onCancelQuote) onCancelQuote();
  quoteGroup->SetActive(false);
}

void ChatInput::OnSendMessage() {
  // Cleared before AtElem and the text, because FollowMentions would otherwise look for the wiped
  // mentions in an AtElem that is gone.
  mentions.clear();
  msgStruct->AtElem.reset();
  msgStruct->QuoteElem.reset();
  resizeVerticalInputField->SetText("");
  resizeVerticalInputField->Select();
  quoteGroup->SetActive(false);
}

}  // namespace racer::social
