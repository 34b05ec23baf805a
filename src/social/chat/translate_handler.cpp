/*
 * Asks the server to translate chat messages and keeps the results for the current language.
 * Translate sends a request and notes it in TranslatingList, where it waits for an answer, a
 * refusal, a lost request, a timeout or a change of language. End removes the entry in each case,
 * so a failure that comes later for the same request is ignored. The listener hears of results and
 * failures.
 */
#include "social/chat/translate_handler.h"

#include <array>

#include "core/events/event_bus.h"
#include "engine/base/find_value.h"
#include "engine/data/localisation.h"
#include "engine/task/waits.h"
#include "net/push/awaited_answer.h"
#include "net/ws/ws_client.h"
#include "social/base/constant.h"
#include "social/base/event_name_const.h"
#include "social/base/social_helper.h"

namespace racer::social {

using net::SentRequests;

namespace {

constexpr std::array TextContentList = {Constant::Text, Constant::AtText, Constant::Quote};

}  // namespace

TranslateHandler::TranslateHandler() {
  routes.On(EventNameConst::ChatTranslate,
            engine::Bind<&TranslateHandler::OnHandleChatTranslate>(this));
  core::Bus().Subscribe(engine::Bind<&TranslateHandler::OnChangeLang>(this));
}

void TranslateHandler::Translate(const MsgStruct& message) {
  pb::TranslateMsg request;
  request.set_clientmsgid(message.ClientMsgID);
  request.set_text(message.Content);
  request.set_targetlang(std::string(GetTargetLanguage()));
  if (net::WsClient::Instance().SendEvent(EventNameConst::ChatTranslate, request)) {
    // Kept apart from TranslatingList, so that a late answer can still be checked after its entry
    // has gone.
    languages[message.ClientMsgID] = GetTargetLanguage();
    Asked& asked = TranslatingList[message.ClientMsgID];
    // Asking again for the same message reuses its entry, and the old timer would fail the new
    // request too early.
    engine::StopTask(asked.timeout);
    asked.timeout = engine::StartTask(GiveUp(this, message.ClientMsgID));
    asked.sent = SentRequests::Instance().Follow(engine::Bind<&TranslateHandler::OnSent>(this));
  }
}

// Compares addresses, so it finds only a request object that Translate has stored. An unknown one
// gives an empty ID.
std::string TranslateHandler::FindAsked(const net::SentRequest* request) const {
  const auto asked = std::ranges::find_if(
      TranslatingList, [&](const auto& one) { return one.second.sent.get() == request; });
  return asked == TranslatingList.end() ? std::string() : asked->first;
}

void TranslateHandler::OnSent(const net::SentRequest& request) {
  if (request.state == net::SentRequest::Lost) Fail(FindAsked(&request));
}

// Takes the ID by value, because the task goes on after the call that starts it.
engine::Task<> TranslateHandler::GiveUp(engine::Ref<TranslateHandler> handler,
                                        std::string clientMsgId) {
  co_await engine::RealSeconds(net::AwaitedAnswer::AnswerTime);
  // The handler may be gone after the wait.
  if (handler) handler->Fail(clientMsgId);
}

std::string_view TranslateHandler::GetTargetLanguage() {
  return engine::Localisation::Instance().GetLanguage().googleCode;
}

SocialTranslateData* TranslateHandler::TranslateByCache(const std::string& clientMsgId) {
  return engine::FindValue(TranslatedDict, clientMsgId);
}

bool TranslateHandler::IsTextContent(std::int32_t contentType) {
  return std::ranges::find(TextContentList, contentType) != TextContentList.end();
}

bool TranslateHandler::End(const std::string& clientMsgId) {
  // Extracting shows whether the message was still waiting, and keeps the entry alive until its
  // timer is stopped.
  const auto found = TranslatingList.extract(clientMsgId);
  if (found) engine::StopTask(found.mapped().timeout);
  return !found.empty();
}

void TranslateHandler::Fail(const std::string& clientMsgId) {
  if (End(clientMsgId)) Listener.OnChatTranslateFail(clientMsgId);
}

// Copies each ID, because End destroys the entry that holds it before Fail passes the ID to the
// listener.
void TranslateHandler::FailAll() {
  while (!TranslatingList.empty()) Fail(std::string(TranslatingList.begin()->first));
}

void TranslateHandler::OnChangeLang(const core::EventChangeLang&) {
  TranslatedDict.clear();
  FailAll();
}

// A refusal may lack the message ID, so the answered request identifies the message. Late answers
// count, too, even after a restart, unless the player has changed the language since.
void TranslateHandler::OnHandleChatTranslate(const pb::TranslateMsg& answer, std::int32_t errCode) {
  SocialHelper::Log("TranslateHandler OnHandleChatTranslate translateMsg", answer, " = ");
  auto& requests = SentRequests::Instance();
  const auto* const named = engine::FindValue(TranslatingList, answer.clientmsgid());
  // Has to come before GetAnswered, which reads what is set here, and before End, which removes
  // the entry that named points to.
  if (!answer.clientmsgid().empty()) requests.SetAnswered(named ? named->sent : nullptr);
  if (net::IsRefusal(errCode)) return Fail(FindAsked(requests.GetAnswered().get()));
  if (answer.clientmsgid().empty()) return;
  End(answer.clientmsgid());
  const auto* const language = engine::FindValue(languages, answer.clientmsgid());
  // Drops an answer that was asked for in "en" if the target is now "de". Without a noted
  // language, the answer is accepted.
  if (language && *language != GetTargetLanguage()) return;
  const SocialTranslateData& result = TranslatedDict[answer.clientmsgid()] = {true, answer};
  Listener.OnChatTranslateFinish(result);
}

}  // namespace racer::social
