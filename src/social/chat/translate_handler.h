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
  bool Displayable = true;  // shown below the message at this moment
  pb::TranslateMsg TranslateMsg;
};

struct TranslateListener {
  engine::Event<const SocialTranslateData&> OnChatTranslateFinish;
  engine::Event<const std::string& /*clientMsgId*/> OnChatTranslateFail;  // it can be asked again
};

// Has messages translated by the server and keeps the results until the logout, or until the player
// chooses another language. One that nobody answers can be asked for again.
class TranslateHandler : public engine::Tracked {
 public:
  TranslateListener Listener;

  TranslateHandler();

  // Screens ask first whether it is under way or done.
  void Translate(const MsgStruct& message);
  static std::string_view GetTargetLanguage();  // the player's
  // Null when there is no result yet. Screens show and hide it.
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
  std::string FindAsked(const net::SentRequest* request) const;  // empty when there is none
  static engine::Task<> GiveUp(engine::Ref<TranslateHandler> handler, std::string clientMsgId);
  bool End(const std::string& clientMsgId);  // whether it was waited for
  void Fail(const std::string& clientMsgId);
  void FailAll();

  std::map<std::string, SocialTranslateData> TranslatedDict;  // by the message's id
  std::map<std::string, Asked> TranslatingList;               // each ends after a while
  std::map<std::string, std::string_view> languages;          // in which each was asked for last
  net::Routes routes;
};

}  // namespace racer::social
