#pragma once

#include <functional>

#include "engine/text/text_input.h"
#include "net/db/local_user.h"
#include "social/chat/msg_struct.h"

namespace racer::social {

// The input for messages. Shows the quoted message above the text. In groups, typing "@" lets the
// player mention members. Deleting the space after a mention deletes the whole mention.
class ChatInput : public engine::Component {
 public:
  static constexpr char AtSymbol = '@';

  // The input is written to `message`.
  void Setup(std::shared_ptr<MsgStruct> message, std::function<void()> selectedAtOption,
             std::function<void()> cancelQuote);
  void OnValueChanged(const std::string& text);
  void OnQuoteMessage(const MsgStruct& quoted);
  void OnCancelQuote();
  // Clears the input for the next message.
  void OnSendMessage();

  // `user` is a member, or all members if the ID is AtConstant::AtAllName.
  void OnAtOptionSelected(const net::LocalUser& user);
  void OnMention(const net::LocalUser& user) { AppendUser(user.UserID, user.GetDisplayName()); }

 private:
  // A mention in the text, such as "@Bob", or the part of it that the player has not deleted.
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
  std::vector<Mention> mentions;  // in the order of their creation

  BOOST_DESCRIBE_CLASS(ChatInput, (Component), (OnValueChanged, OnCancelQuote), (),
                       (resizeVerticalInputField, quoteGroup, quoteField))
};

}  // namespace racer::social
