/*
 * Holds the messages of a chat and keeps the list view in step with them. Each change is made to
 * Data first and then reported to the view, which calls ShowRow with an index into Data. Messages
 * are found by their ClientMsgID, so a later copy of a message replaces the earlier one in its
 * place. Requests for older messages go out through PreLoadHistoryMsg, and events about
 * translations and expanded texts come in through the handlers bound in OnCreated.
 */
#include "social/chat/chat_list.h"

#include <algorithm>
#include <iterator>

#include "core/events/event_bus.h"
#include "social/base/social_controller.h"
#include "social/chat/translate_handler.h"
#include "social/user/user_db.h"

namespace racer::social {

using engine::Bind;

RACER_COMPONENT(ChatList);

void ChatList::OnCreated() {
  list->bind = Bind<&ChatList::ShowRow>(this);
  core::Bus().Subscribe(Bind<&ChatList::OnExpand>(this));
  auto& translations = core::Context::Services<SocialController>().Translate.Listener;
  translations.OnChatTranslateFinish += Bind<&ChatList::EventPersonalChatTransEnd>(this);
  translations.OnChatTranslateFail += Bind<&ChatList::OnTranslateFail>(this);
}

void ChatList::ShowRow(engine::SceneObject& row, int index) {
  const MsgStruct& message = Data.at(index);
  row.Require<ChatContent>().Setup({message, UserDB::GetUserInfo(message.SendID)},
                                   onMessageOperation);
}

// Searches from the newest message back. Without a match, the distance to rend() is 0, so the
// result is -1.
int ChatList::FindItem(const std::string& clientMsgId) const {
  const auto found = std::find_if(Data.rbegin(), Data.rend(), [&](const MsgStruct& message) {
    return message.ClientMsgID == clientMsgId;
  });
  return static_cast<int>(Data.rend() - found) - 1;
}

void ChatList::SetItems(std::vector<MsgStruct> items) {
  Data = std::move(items);
  // The new items start a new history, so the old starting point for loading no longer applies.
  TriggerPreLoadMsg.clear();
  const int count = static_cast<int>(Data.size());
  // An empty list has no last row to show, so it is handled separately.
  count > 0 ? list->SetCountAt(count, count - 1, 1, 1) : list->SetCount(0);
}

void ChatList::AddItemsAt(int index, std::vector<MsgStruct> items) {
  const int count = static_cast<int>(items.size());
  Data.insert(Data.begin() + index, std::move_iterator(items.begin()),
              std::move_iterator(items.end()));
  list->Insert(index, count, true);
}

// A new message goes to the end, whatever its time. Use RestoreItem for one that belongs further
// up.
void ChatList::AddOrReplaceItem(MsgStruct item) {
  const int index = FindItem(item.ClientMsgID);
  if (index < 0) {
    Data.push_back(std::move(item));
    list->Append(1);
    engine::SceneObject* row = list->FindRow(list->GetCount() - 1);
    // The row is null if the new message is outside the visible part. Then there is nothing to
    // animate.
    if (row) row->Require<ChatContent>().Appear();
  } else {
    Data[index] = std::move(item);
    list->Refresh(index);
  }
}

// Inserts behind the last message that is not newer. With the times 10, 20 and 30, an item of time
// 20 gets index 2, behind its equal. If all others are newer, the index is 0.
void ChatList::RestoreItem(MsgStruct item) {
  if (Holds(item.ClientMsgID)) return;
  const auto place = std::find_if(Data.rbegin(), Data.rend(), [&](const MsgStruct& other) {
    return other.SendTime <= item.SendTime;
  });
  const auto index = static_cast<int>(Data.rend() - place);
  Data.insert(Data.begin() + index, std::move(item));
  list->Insert(index, 1);
}

void ChatList::RemoveItem(const std::string& clientMsgId) {
  const int index = FindItem(clientMsgId);
  if (index < 0) return;
  Data.erase(Data.begin() + index);
  list->Remove(index, 1);
}

void ChatList::ScrollToEnd(float seconds) {
  if (Data.empty()) return;
  const int last = static_cast<int>(Data.size()) - 1;
  if (seconds > 0) {
    list->ScrollTo(last, seconds, 1, 1);
  } else {
    list->JumpTo(last, 1, 1);
  }
}

void ChatList::LoadHistoryMsg(const MsgStruct& message) {
  // Must be set before the callback, which can read it through GetTriggerPreLoadMsg. `message` may
  // also be an element of Data, so do not use it after the callback, which may insert messages.
  TriggerPreLoadMsg = message.ClientMsgID;
  if (PreLoadHistoryMsg) PreLoadHistoryMsg();
}

void ChatList::OnPullReleased(int sign) {
  const int first = list->GetFirstVisible();
  // A pull at the other end loads nothing, but both ends raise OnItemsUpdated.
  if (sign > 0 && first >= 0) LoadHistoryMsg(Data.at(first));
  OnItemsUpdated();
}

// Only updates a visible row. Other rows show the translation when they become visible.
void ChatList::EventPersonalChatTransEnd(const SocialTranslateData& result) {
  engine::SceneObject* row = list->FindRow(FindItem(result.TranslateMsg.clientmsgid()));
  if (row) row->Require<ChatContent>().TranslateSuccess(result.TranslateMsg.text());
}

void ChatList::OnTranslateFail(const std::string& clientMsgId) {
  engine::SceneObject* row = list->FindRow(FindItem(clientMsgId));
  if (row) row->Require<ChatContent>().TranslateFailure();
}

void ChatList::OnExpand(const EventExecuteChatExpandAnim& event) {
  const int index = FindItem(event.ClientMsgId);
  // The event comes over the shared bus, so it may concern a message that is not in this list.
  if (index >= 0) list->Refresh(index);
}

}  // namespace racer::social
