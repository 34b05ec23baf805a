#include "support/protocol_variation.h"

#include <google/protobuf/message.h>

#include <algorithm>

#include "engine/loop/time.h"
#include "net/push/ws_client_events.h"
#include "proto/event_catalogue.h"
#include "proto/launch.pb.h"
#include "proto/mail.pb.h"
#include "proto/message_json.h"
#include "proto/parse_message.h"
#include "server/battle/stored_race.h"
#include "server/game_session.h"
#include "server/world.h"

namespace racer::test {
namespace {

namespace protobuf = google::protobuf;
using net::WsClientEvents;
using server::PushReason;
using server_api_params::GeneralMsgData;

// The lists below name the pushes that a server may split, reorder, omit or replace without
// violating the protocol.

// The entries of these pushes are independent, so a server may split a push or merge several.
constexpr std::string_view Collected[] = {WsClientEvents::ItemBalance,
                                          WsClientEvents::BaseSync,
                                          WsClientEvents::AthSync,
                                          WsClientEvents::AthChange,
                                          WsClientEvents::DelAthResp,
                                          WsClientEvents::AthCareerChange,
                                          WsClientEvents::TaskChange,
                                          WsClientEvents::MailChange,
                                          WsClientEvents::BestRecordSync,
                                          WsClientEvents::HubGameSync,
                                          WsClientEvents::TimingRaceSync,
                                          WsClientEvents::RelayRaceSync,
                                          WsClientEvents::UserStatusBootSync,
                                          WsClientEvents::TopicConvSync};

// These pushes contain complete lists, whose entries may have any order. Maps may have any order in
// every message.
constexpr std::string_view Unordered[] = {WsClientEvents::AthCareerSync,
                                          WsClientEvents::MailSync,
                                          WsClientEvents::TopicFriendSync,
                                          WsClientEvents::FriendList,
                                          WsClientEvents::TopicGroupSync,
                                          WsClientEvents::GroupJoinedList,
                                          WsClientEvents::GroupInfo,
                                          WsClientEvents::GroupAllMemberList,
                                          WsClientEvents::GroupAdminApplicationList};

// A push that a server may omit after `request`. If `request` is empty, the server may always omit
// the push.
struct OptionalPush {
  std::string_view request, push;
};
constexpr OptionalPush OptionalPushes[] = {
    {"", WsClientEvents::LaunchProgress},
    {"", WsClientEvents::PvPMatchPlayer},
    {WsClientEvents::GuideSave, WsClientEvents::GuideSync},
    {WsClientEvents::HubGameFinish, WsClientEvents::HubGameSync},
    {WsClientEvents::ArenaSaveLayout, WsClientEvents::ArenaSync},
    {WsClientEvents::FriendAdd, WsClientEvents::FriendAdd},
    {WsClientEvents::ChatSend, WsClientEvents::ChatSend},
    {WsClientEvents::ConversationFieldUpdate, WsClientEvents::ConversationFieldUpdate},
    {WsClientEvents::ConversationDelete, WsClientEvents::ConversationDelete},
    {WsClientEvents::GroupInviteUser, WsClientEvents::GroupInviteUser},
    {WsClientEvents::GroupAddUser, WsClientEvents::GroupAddUser},
    {WsClientEvents::GroupApplicationResponse, WsClientEvents::GroupApplicationResponse},
    {WsClientEvents::GroupAllApplicationResponse, WsClientEvents::GroupAllApplicationResponse}};

// A server may send AthChange instead of these events, which all change an athlete.
constexpr std::string_view AthleteChanges[] = {
    WsClientEvents::AthUpAttrResp, WsClientEvents::AthUpStarResp, WsClientEvents::AthRenameResp};

constexpr std::string_view Results[] = {
    WsClientEvents::PvPFinish, WsClientEvents::ArenaFinishResp, WsClientEvents::NoviceFinish,
    WsClientEvents::TimingRaceFinish, WsClientEvents::RelayRaceFinish};

template <class List>
bool Has(const List& list, std::string_view event) {
  return std::ranges::find(list, event) != std::end(list);
}

bool IsState(std::string_view event) { return event.ends_with(".sync"); }

// Returns the topic of an event. Pushes of one topic, such as "game.arena.sync" and
// "game.arena.finish", must keep their order.
std::string_view GetTopic(std::string_view event) {
  if (event == WsClientEvents::BaseSync) return "item";
  for (const std::string_view family : {"game.", "event.", "topic.", "shop."}) {
    if (event.starts_with(family)) event.remove_prefix(family.size());
  }
  return event.substr(0, event.find('.'));
}

std::string GetOrderingKey(const GeneralMsgData& push) {
  return std::string(push.seqid() ? "numbered" : GetTopic(push.event()));
}

// Whether all earlier pushes must arrive before this event.
bool IsBarrier(std::string_view event) {
  return event == WsClientEvents::LaunchDataDone || !FindMainEvent(event);
}

bool IsMap(const protobuf::FieldDescriptor& list) {
  return list.message_type() && list.message_type()->name().ends_with("Entry") &&
         list.message_type()->FindFieldByName("key");
}

std::vector<const protobuf::FieldDescriptor*> GetLists(const protobuf::Message& message) {
  std::vector<const protobuf::FieldDescriptor*> lists;
  for (int i = 0; i < message.GetDescriptor()->field_count(); ++i) {
    const auto* const field = message.GetDescriptor()->field(i);
    if (field->is_repeated()) lists.push_back(field);
  }
  return lists;
}

// Replaces the deletion of mail with an update that sets the status of the mail to "deleted". The
// protocol allows both.
void MarkDeleted(protobuf::Message& message) {
  auto* const change = dynamic_cast<server_api_params::MailChange*>(&message);
  if (!change || change->optype() != server_api_params::Delete) return;
  constexpr int Deleted = 2;
  change->set_optype(server_api_params::Update);
  for (auto& mail : *change->mutable_mailitem()) mail.set_status(Deleted);
}

// Replaces the success code 0 in an answer with `code`. Not for chat messages, where only 0 means
// success.
void SetSuccess(protobuf::Message& answer, int code) {
  const auto* const common = answer.GetDescriptor()->FindFieldByLowercaseName("commonresp");
  const protobuf::Reflection& access = *answer.GetReflection();
  protobuf::Message& result = common ? *access.MutableMessage(&answer, common) : answer;
  const auto* const field = result.GetDescriptor()->FindFieldByLowercaseName("errcode");
  if (field && result.GetReflection()->GetInt32(result, field) == 0)
    result.GetReflection()->SetInt32(&result, field, code);
}

void RenameRoom(protobuf::Message& result) {
  const protobuf::Reflection& access = *result.GetReflection();
  std::vector<const protobuf::FieldDescriptor*> fields;
  access.ListFields(result, &fields);
  for (const auto* const field : fields) {
    if (field->name() == "RoomSeat") {
      access.SetString(&result, field, "seat of " + access.GetString(result, field));
    } else if (field->message_type() && !field->is_repeated()) {
      RenameRoom(*access.MutableMessage(&result, field));
    }
  }
}

}  // namespace

void ProtocolVariation::Push(server::GameSession& session, const PushReason& reason,
                             Pushes pushes) {
  server::Player& player = session.GetPlayer();
  KnownState& known = games[&player];
  if (reason.kind == PushReason::Arrival) known = {};
  if (reason.kind == PushReason::Arrival || reason.kind == PushReason::Return) {
    for (const auto& [topic, late] : delayed[&player]) late->pushes.clear();
  }
  if (IsOutdated(player)) {
    for (GeneralMsgData& push : pushes) {
      if (push.errcode() != 0) push.set_errmsg(std::string(OutdatedState));
    }
  }
  OmitOptional(reason, pushes);
  if (reason.kind == PushReason::Return) OmitKnown(known, pushes);
  Remember(reason, known, pushes);
  RepeatResult(reason, player, pushes);
  VaryPush(pushes);
  ShuffleTopics(pushes);
  for (const GeneralMsgData& push : pushes) Write(session, reason, push);
}

// Whether the game lacked some pushes when it sent the request that has just arrived.
bool ProtocolVariation::IsOutdated(const server::Player& player) {
  constexpr double TravelTime = 0.2;
  return std::ranges::any_of(delayed[&player], [](const auto& topic) {
    const DelayedTopic& late = *topic.second;
    return !late.pushes.empty() || engine::Time::SinceStart() < late.sentAt + TravelTime;
  });
}

// Trophy races are excluded, because their results must name the room.
void ProtocolVariation::RenameRooms(std::string_view event, std::string& bytes) const {
  if (!renamesRooms || !Has(Results, event) || event == WsClientEvents::PvPFinish) return;
  const auto result = NewMessage(*FindMainEvent(event)->push);
  if (!ParseMessage(bytes, *result)) return;
  RenameRoom(*result);
  bytes = result->SerializeAsString();
}

// Sends the push, or sometimes delays its topic by a second. Pushes of one topic keep their order,
// and a barrier event is sent after all delayed pushes.
void ProtocolVariation::Write(server::GameSession& session, const PushReason& reason,
                              const GeneralMsgData& push) {
  server::Player& player = session.GetPlayer();
  const auto release = [&player](DelayedTopic& late) {
    if (late.pushes.empty()) return;
    late.sentAt = engine::Time::SinceStart();
    for (const GeneralMsgData& one : std::exchange(late.pushes, {})) {
      if (player.session) player.session->Write(one);
    }
  };
  auto& topics = delayed[&player];
  if (IsBarrier(push.event())) {
    for (const auto& [topic, late] : topics) release(*late);
    return session.Write(push);
  }
  auto& late = topics[GetOrderingKey(push)];
  if (!late) late = std::make_shared<DelayedTopic>();
  const bool isFirst = late->pushes.empty();
  const bool mayWait = reason.kind == PushReason::Update || reason.kind == PushReason::Answer;
  if (isFirst && !(mayWait && OneIn(20))) return session.Write(push);
  late->pushes.push_back(push);
  if (isFirst) player.GetWorld().timers.After(1, [release, late] { release(*late); });
}

void ProtocolVariation::OmitOptional(const PushReason& reason, Pushes& pushes) {
  const std::string request = reason.request ? reason.request->event() : "";
  std::erase_if(pushes, [&](const GeneralMsgData& push) {
    const bool isOptional = std::ranges::any_of(OptionalPushes, [&](const OptionalPush& optional) {
      return optional.push == push.event() &&
             (optional.request.empty() || optional.request == request);
    });
    return isOptional && push.errcode() == 0 && !OneIn(4);
  });
}

// Sometimes omits the state that the game already has, and LaunchDataDone, which follows the state.
// A server may do so after a reconnect.
void ProtocolVariation::OmitKnown(KnownState& known, Pushes& pushes) {
  const bool omitsKnown = OneIn(2);
  std::erase_if(pushes, [&](const GeneralMsgData& push) {
    if (push.event() == WsClientEvents::LaunchDataDone) return omitsKnown;
    const auto stored = known.data.find(push.event());
    return omitsKnown && known.confirmed.contains(push.event()) && stored != known.data.end() &&
           stored->second == push.data();
  });
}

void ProtocolVariation::Remember(const PushReason& reason, KnownState& known,
                                 const Pushes& pushes) {
  if (reason.request && reason.request->event() == WsClientEvents::LaunchReadyEvent) {
    server_api_params::LaunchEventConfirmReq request;
    ParseMessage(reason.request->data(), request);
    known.confirmed.insert(request.eventname().begin(), request.eventname().end());
  }
  for (const GeneralMsgData& push : pushes) {
    std::erase_if(known.data, [&](const auto& state) {
      return GetTopic(state.first) == GetTopic(push.event()) && reason.kind != PushReason::Arrival;
    });
    if (reason.kind == PushReason::Arrival && IsState(push.event()))
      known.data[push.event()] = push.data();
  }
}

// Sometimes repeats the last result, unless the player's current race uses the same room.
void ProtocolVariation::RepeatResult(const PushReason& reason, server::Player& player,
                                     Pushes& pushes) {
  GeneralMsgData& last = results[&player];
  const std::string& room = server::StoredRace::Read(player).plan.roomId;
  const bool isOver = room.empty() || last.data().find(room) == std::string::npos;
  const bool isNewConnection =
      reason.kind == PushReason::Arrival || reason.kind == PushReason::Return;
  if (!last.event().empty() && isOver && OneIn(isNewConnection ? 4 : 50)) pushes.push_back(last);
  for (const GeneralMsgData& push : pushes) {
    if (!Has(Results, push.event())) continue;
    last = GeneralMsgData(push);
    last.set_seqid(0);
  }
}

void ProtocolVariation::VaryPush(Pushes& pushes) {
  static constexpr int Successes[] = {0, 1, 200};
  Pushes sent;
  for (GeneralMsgData& push : pushes) {
    if (Has(AthleteChanges, push.event()) && push.errcode() == 0 && OneIn(2))
      push.set_event(std::string(WsClientEvents::AthChange.name));
    const EventInfo* const event = FindMainEvent(push.event());
    const auto message = event && event->push ? NewMessage(*event->push) : nullptr;
    if (push.errcode() == 0 && message && ParseMessage(push.data(), *message)) {
      push.set_errcode(random.Range(0, 2));
      if (push.event() != WsClientEvents::ChatSend)
        SetSuccess(*message, Successes[random.Range(0, std::size(Successes))]);
      if (OneIn(2)) MarkDeleted(*message);
      const bool isCollected = Has(Collected, push.event()) && push.seqid() == 0;
      Shuffle(*message, isCollected || Has(Unordered, push.event()));
      if (isCollected && OneIn(2)) sent.push_back(SplitOff(push, *message));
      push.set_data(message->SerializeAsString());
      if (isCollected && !sent.empty() && sent.back().event() == push.event() && OneIn(2)) {
        sent.back().mutable_data()->append(push.data());
        continue;
      }
      if (IsState(push.event()) && OneIn(5)) sent.push_back(push);
    }
    sent.push_back(std::move(push));
  }
  pushes = std::move(sent);
}

// Moves some entries of the message's lists to a new push, and returns that push.
GeneralMsgData ProtocolVariation::SplitOff(GeneralMsgData push, protobuf::Message& message) {
  const std::unique_ptr<protobuf::Message> part(message.New());
  part->CopyFrom(message);
  const protobuf::Reflection& access = *message.GetReflection();
  for (const auto* const list : GetLists(message)) {
    const int size = access.FieldSize(message, list), count = random.Range(0, size);
    for (int i = 0; i < size - count; ++i) access.RemoveLast(part.get(), list);
    for (int i = count; i < size; ++i) access.SwapElements(&message, list, i - count, i);
    for (int i = 0; i < count; ++i) access.RemoveLast(&message, list);
  }
  push.set_data(part->SerializeAsString());
  return push;
}

// Shuffles the entries of maps and, if isUnordered, of the message's own lists.
void ProtocolVariation::Shuffle(protobuf::Message& message, bool isUnordered) {
  const protobuf::Reflection& access = *message.GetReflection();
  std::vector<const protobuf::FieldDescriptor*> fields;
  access.ListFields(message, &fields);
  for (const auto* const field : fields) {
    const int size = field->is_repeated() ? access.FieldSize(message, field) : 0;
    for (int i = size; (isUnordered || IsMap(*field)) && i > 1; --i)
      access.SwapElements(&message, field, random.Range(0, i), i - 1);
    if (!field->message_type()) continue;
    for (int i = 0; i < size; ++i)
      Shuffle(*access.MutableRepeatedMessage(&message, field, i), false);
    if (!field->is_repeated()) Shuffle(*access.MutableMessage(&message, field), false);
  }
}

// Shuffles the pushes by topic. Pushes of one topic keep their order, and barrier events stay last.
void ProtocolVariation::ShuffleTopics(Pushes& pushes) {
  std::map<std::string, float> places;
  const auto getPlace = [&](const GeneralMsgData& push) {
    if (IsBarrier(push.event())) return 2.0f;
    return places.try_emplace(GetOrderingKey(push), random.Value()).first->second;
  };
  std::ranges::stable_sort(pushes, {}, getPlace);
}

}  // namespace racer::test
