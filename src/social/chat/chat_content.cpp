/*
 * Fills a chat row with a message. ChatContent::Setup offers the message to each part of the row
 * and turns on those that support its type. For text, ChatContentChat chooses the left or right
 * bubble and ChatContentChatItem fills it; notices are just a line of text. Translations are kept
 * by the translator under the message's ID, and their results come in through ChatContent, which
 * passes them to the left bubble.
 */
#include "social/chat/chat_content.h"

#include "core/kits/time_kit.h"
#include "net/account/login_helper.h"
#include "social/base/constant.h"
#include "social/base/social_controller.h"
#include "social/chat/chat_const.h"
#include "social/chat/chat_handler.h"
#include "social/chat/chat_view_ext.h"
#include "social/chat/translate_handler.h"

namespace racer::social {

using net::LoginHelper;

RACER_COMPONENT(IChatContentSub);
RACER_COMPONENT(ChatContentChatItem);
RACER_COMPONENT(ChatContentChat);
RACER_COMPONENT(ChatContentNotice);
RACER_COMPONENT(ChatContent);

void ChatContentChatItem::Setup(const ChatContentData& data, const MessageOperation& operation) {
  // A row can be set up again while its bubble is still growing. Without this, the old animation
  // would go on scaling the bubble of the new message.
  growth.Kill();
  // The stopped animation may have left the bubble at any size from its first scale of 0.5 on.
  messageBg->SetLocalScale(1);
  contentData = data;
  onOperationAction = operation;
  const MsgStruct& message = data.MsgStruct;
  playerView->Setup(data.PlayerData);
  if (resendBtn) resendBtn->SetActive(message.Status == ChatConst::MsgStatusSendFailed);
  // SendTime is in milliseconds and is turned into seconds first. With a server time of 1000 and a
  // SendTime of 940000, the message is 1000 - 940 = 60 seconds old.
  timeText->SetText(
      ChatHandler::GetIntervalByStamp(core::TimeKit::GetServerTime() - message.SendTime / 1000));
  msgContentText->SetText(ChatViewExt::GetContentText(message));
  const MsgStruct* quoted = message.GetQuoted();
  quoteBg->SetActive(quoted != nullptr);
  if (quoted) quoteText->SetText(ChatViewExt::JoinLines(ChatViewExt::GetContentText(*quoted)));
}

void ChatContentChatItem::Appear() {
  constexpr float FirstScale = 0.5f, Time = 0.2f, ShakeSize = 0.3f, ShakeTime = 0.5f;
  messageBg->SetLocalScale(FirstScale);
  // OutBack grows a little beyond the full size before it settles at 1. The tween is kept so that
  // Setup can stop it.
  growth = engine::Tween::Scale(*messageBg, 1, Time).SetEase(engine::Ease::OutBack);
  const bool hasFailed = contentData.MsgStruct.Status == ChatConst::MsgStatusSendFailed;
  if (resendBtn && hasFailed) {
    engine::Tween::PunchScale(*resendBtn, engine::Vector3(ShakeSize), ShakeTime);
  }
}

void ChatContentChatItem::OnMessageClick() {
  // Calling an empty std::function would throw.
  if (onOperationAction) onOperationAction(*messageBg, contentData);
}

void ChatContentChatItem::OnResendClick() {
  core::Context::Services<SocialController>().ChatHandler.Resend(contentData.MsgStruct);
}

bool ChatContentChat::Support(std::int32_t contentType) const {
  return contentType == Constant::Text || contentType == Constant::AtText ||
         contentType == Constant::Quote;
}

void ChatContentChat::SetContent(const ChatContentData& data, const MessageOperation& operation) {
  // Kept for the translation methods, which run later, when the player taps or a result arrives.
  message = data.MsgStruct;
  const bool isOwn = LoginHelper::IsSelf(message.SendID);
  // Both sides are switched each time, since the row may have shown a message from the other side
  // before.
  leftChatItem->GetObject().SetActive(!isOwn);
  rightChatItem->GetObject().SetActive(isOwn);
  (isOwn ? rightChatItem : leftChatItem)->Setup(data, operation);
  if (!isOwn) SetTranslateView();
}

void ChatContentChat::SetTranslateView() {
  auto& translator = core::Context::Services<SocialController>().Translate;
  // Brings back the state of this message's translation, whether pending, finished or absent, so
  // that nothing is left over from the row's previous message.
  leftChatItem->GetTranslateAnim()->SetTranslateView(
      message.ClientMsgID, translator.Translating(message.ClientMsgID),
      translator.TranslateByCache(message.ClientMsgID));
}

bool ChatContentChat::Translatable() const {
  return !LoginHelper::IsSelf(message.SendID) &&
         TranslateHandler::IsTextContent(message.ContentType);
}

void ChatContentChat::OnTranslateClick() {
  auto& translator = core::Context::Services<SocialController>().Translate;
  // A tap during a running translation is ignored, which keeps it from being requested twice.
  if (!Translatable() || translator.Translating(message.ClientMsgID)) return;
  ChatTranslateAnim& view = *leftChatItem->GetTranslateAnim();
  if (SocialTranslateData* result = translator.TranslateByCache(message.ClientMsgID)) {
    // The choice is stored with the translation, not in the row, so SetTranslateView can find it
    // later. If Displayable is true, this tap hides the text and the next one shows it again,
    // without a new request.
    result->Displayable = !result->Displayable;
    if (result->Displayable) return view.ExecuteTranslateCompleteAnim(result->TranslateMsg.text());
    return view.ExecuteHideTranslateAnim();
  }
  translator.Translate(message);
  // Translate may return with nothing pending, and then the waiting animation must not start.
  if (translator.Translating(message.ClientMsgID)) view.ExecuteTranslatingAnim();
}

// Takes no message ID, so the caller must pick the row that shows the translated message.
void ChatContentChat::TranslateSuccess(const std::string& text) {
  leftChatItem->GetTranslateAnim()->ExecuteTranslateCompleteAnim(text);
}
void ChatContentChat::TranslateFailure() {
  leftChatItem->GetTranslateAnim()->ExecuteHideTranslateAnim();
}

bool ChatContentNotice::Support(std::int32_t contentType) const {
  // Both ends of the range of group notifications are included.
  return contentType == Constant::Revoke || contentType == Constant::FriendAddedNotification ||
         (contentType >= Constant::GroupNotificationBegin &&
          contentType <= Constant::GroupNotificationEnd);
}

void ChatContentNotice::SetContent(const ChatContentData& data, const MessageOperation&) {
  noticeText->SetText(ChatViewExt::GetContentText(data.MsgStruct));
}

void ChatContent::Setup(ChatContentData data, const MessageOperation& operation) {
  // Parts that don't support the message are switched off explicitly, because they may have shown
  // the row's previous one.
  for (const auto& sub : subObjList) {
    const bool isSupported = sub->Support(data.MsgStruct.ContentType);
    sub->SetActive(isSupported);
    if (isSupported) sub->SetContent(data, operation);
  }
}

void ChatContent::TranslateSuccess(const std::string& text) {
  if (auto* chat = GetComponentInChildren<ChatContentChat>()) chat->TranslateSuccess(text);
}

void ChatContent::TranslateFailure() {
  if (auto* chat = GetComponentInChildren<ChatContentChat>()) chat->TranslateFailure();
}

void ChatContent::Appear() {
  if (auto* item = GetComponentInChildren<ChatContentChatItem>()) item->Appear();
}

}  // namespace racer::social
