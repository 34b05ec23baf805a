#pragma once

#include <map>

#include "core/events/event_change_lang.h"
#include "engine/task/task.h"
#include "net/push/routes.h"
#include "net/push/sent_requests.h"
#include "social/chat/msg_struct.h"

namespace racer::social {

// A translated message.
struct SocialTranslateData {
  bool Displayable = true;  // currently shown below the message
  pb::TranslateMsg TranslateMsg;
};

struct TranslateListener {
  engine::Event<const SocialTranslateData&> OnChatTranslateFinish;
  engine::Event<const std::string& /*clientMsgId*/> OnChatTranslateFail;  // can be requested again
};

// Lets the server translate messages. Keeps the results until the player logs out or changes the
// language. If the server does not answer, the translation can be requested again.
class TranslateHandler : public engine::Tracked {
 public:
  TranslateListener Listener;

  TranslateHandler();

  // Check TranslateByCache and Translating first, because this always sends a request.
  void Translate(const MsgStruct& message);
  static std::string_view GetTargetLanguage();  // the player's language
  // Returns null if there is no result yet. Screens set Displayable in it.
  SocialTranslateData* TranslateByCache(const std::string& clientMsgId);
  bool Translating(const std::string& clientMsgId) const {
    return TranslatingList.contains(clientMsgId);
  }
  static bool IsTextContent(std::int32_t contentType);

 private:
  void OnHandleChatTranslate(const pb::TranslateMsg& answer, std::int32_t errCode);
  void OnSent(const net::SentRequest& request);
  void OnChangeLang(const core::EventChangeLang&);
  struct Asked {
    engine::TaskId timeout = 0;
    net::SentRequests::Ticket sent;
  };
  std::string FindAsked(const net::SentRequest* request) const;  // returns the message ID, or ""
  static engine::Task<> GiveUp(engine::Ref<TranslateHandler> handler, std::string clientMsgId);
  bool End(const std::string& clientMsgId);  // returns whether the request was pending
  void Fail(const std::string& clientMsgId);
  void FailAll();

  std::map<std::string, SocialTranslateData> TranslatedDict;  // by message ID
  std::map<std::string, Asked> TranslatingList;               // pending requests, by message ID
  std::map<std::string, std::string_view> languages;  // language last requested, by message ID
  net::Routes routes;
};

}  // namespace racer::social
