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
  atEnable = ChatConst::IsGroupChatType(msgStruct->SessionType);
  mentions.clear();
  quoteGroup->SetActive(false);
}

void ChatInput::OnValueChanged(const std::string& text) {
  if (!msgStruct) return;
  msgStruct->Content = text.substr(0, text.find_last_not_of(" \t\n") + 1);
  if (atEnable) AtUpdate(text);
}

void ChatInput::AtUpdate(const std::string& text) {
  const bool isLonger = text.size() > std::exchange(lastLength, text.size());
  if (isLonger) {
    if (text.back() == AtSymbol) onSelectedAtOption();
    return;
  }
  if (mentions.empty() || text.size() <= mentions.back().start) return;
  // Only its closing space is gone: the rest goes, too.
  const Mention last = mentions.back();
  if (text.compare(last.start, std::string::npos, last.text) != 0) return;
  mentions.pop_back();
  auto& mentioned = msgStruct->AtElem->AtUserList;
  mentioned.erase(std::find(mentioned.begin(), mentioned.end(), last.userId));
  resizeVerticalInputField->SetText(text.substr(0, last.start));
}

void ChatInput::OnAtOptionSelected(const net::LocalUser& user) {
  AppendUser(user.UserID,
             user.UserID == AtConstant::AtAllName ? AtConstant::AtAllName : user.GetDisplayName());
}

void ChatInput::AppendUser(const std::string& userId, const std::string& name) {
  std::string text = resizeVerticalInputField->GetText();
  if (text.ends_with(AtSymbol)) text.pop_back();  // typed to choose somebody
  mentions.push_back({text.size(), userId, AtSymbol + name});
  if (!msgStruct->AtElem) msgStruct->AtElem.emplace();
  msgStruct->AtElem->AtUserList.push_back(userId);
  resizeVerticalInputField->SetText(text + AtSymbol + name + " ");
  resizeVerticalInputField->Select();
}

void ChatInput::OnQuoteMessage(const MsgStruct& quoted) {
  quoteField->SetText(UserDB::GetUserInfo(quoted.SendID).GetDisplayName() + ": " +
                      ChatViewExt::GetContentText(quoted));
  quoteGroup->SetActive(true);
  resizeVerticalInputField->Select();
}

void ChatInput::OnCancelQuote() {
  if (onCancelQuote) onCancelQuote();
  quoteGroup->SetActive(false);
}

void ChatInput::OnSendMessage() {
  mentions.clear();
  msgStruct->AtElem.reset();
  msgStruct->QuoteElem.reset();
  resizeVerticalInputField->SetText("");
  resizeVerticalInputField->Select();
  quoteGroup->SetActive(false);
}

}  // namespace racer::social
