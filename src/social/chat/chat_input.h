#pragma once

#include <functional>

#include "engine/text/text_input.h"
#include "net/db/local_user.h"
#include "social/chat/msg_struct.h"

namespace racer::social {

// Where messages are written, with the message that is being answered above the field. In groups a
// typed "@" mentions members; a mention goes as a whole when the space behind it is deleted.
class ChatInput : public engine::Component {
 public:
  static constexpr char AtSymbol = '@';

  // What is written goes into the message.
  void Setup(std::shared_ptr<MsgStruct> message, std::function<void()> selectedAtOption,
             std::function<void()> cancelQuote);
  void OnValueChanged(const std::string& text);
  void OnQuoteMessage(const MsgStruct& quoted);
  void OnCancelQuote();
  // Begins the next message.
  void OnSendMessage();

  // A member, or all: that one's id is AtConstant::AtAllName.
  void OnAtOptionSelected(const net::LocalUser& user);
  void OnMention(const net::LocalUser& user) { AppendUser(user.UserID, user.GetDisplayName()); }

 private:
  // "@Bob" in the text, or what the player has left of it.
  struct Mention {
    std::size_t start, end;
    std::string userId, text;
  };
  void AtUpdate(const std::string& text);
  void FollowMentions(const std::string& before, const std::string& now);
  void ForgetMention(const std::string& userId);
  void AppendUser(const std::string& userId, const std::string& name);

  engine::Ref<engine::TextInput> resizeVerticalInputField;
  engine::Ref<engine::SceneObject> quoteGroup;
  engine::Ref<engine::Text> quoteField;

  std::shared_ptr<MsgStruct> msgStruct;
  std::function<void()> onSelectedAtOption, onCancelQuote;
  bool atEnable = false;
  std::string lastText;
  std::vector<Mention> mentions;  // in the order in which they were made

  BOOST_DESCRIBE_CLASS(ChatInput, (Component), (OnValueChanged, OnCancelQuote), (),
                       (resizeVerticalInputField, quoteGroup, quoteField))
};

}  // namespace racer::social
