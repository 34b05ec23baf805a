/*
 * Rewrites the pushes of a server into another form that the protocol allows, so that tests can
 * show whether the game depends on the habits of one server. Tell handles the pushes of one
 * occasion: it omits, remembers, repeats, rephrases and shuffles them, then hands each to Write,
 * which may hold it back for a while. What the game has been told, its last result and the delayed
 * pushes are kept per player and outlive a single call. Pushes of one lane must keep their order
 * throughout.
 */
#include "support/free_speech.h"

#include <google/protobuf/message.h>

#include <algorithm>

#include "net/push/ws_client_events.h"
#include "proto/event_catalogue.h"
#include "proto/launch.pb.h"
#include "proto/mail.pb.h"
#include "proto/message_json.h"
#include "proto/parse_message.h"
#include "server/battle/kept_race.h"
#include "server/game_session.h"
#include "server/world.h"

namespace racer::test {
namespace {

namespace protobuf = google::protobuf;
using net::WsClientEvents;
using server::Occasion;
using server_api_params::GeneralMsgData;

// The lists below define what the protocol leaves to a server. Everything else must not change.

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

// These lists are always complete, but may have any order. So may maps in every message.
constexpr std::string_view Unordered[] = {WsClientEvents::AthCareerSync,
                                          WsClientEvents::MailSync,
                                          WsClientEvents::TopicFriendSync,
                                          WsClientEvents::FriendList,
                                          WsClientEvents::TopicGroupSync,
                                          WsClientEvents::GroupJoinedList,
                                          WsClientEvents::GroupInfo,
                                          WsClientEvents::GroupAllMemberList,
                                          WsClientEvents::GroupAdminApplicationList};

// A push that a server need not send after the request or, if that is empty, at all.
struct Silence {
  std::string_view request, push;
};
constexpr Silence Silences[] = {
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

// A server may send these changes of an athlete as AthChange, too.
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
  // Assigned by hand, so that this push keeps its order with those whose names give "item".
  if (event == WsClientEvents::BaseSync) return "item";
  // Takes off the family and keeps the next word: "game.arena.sync" becomes "arena.sync" and then
  // "arena". A name without a dot is returned whole, because find then yields npos.
  for (const std::string_view family : {"game.", "event.", "topic.", "shop."}) {
    if (event.starts_with(family)) event.remove_prefix(family.size());
  }
  return event.substr(0, event.find('.'));
}

std::string GetLane(const GeneralMsgData& push) {
  // Pushes with a seqid share one lane, whatever their topic, so they stay in the order given.
  return std::string(push.seqid() ? "numbered" : GetTopic(push.event()));
}

// Whether everything that was sent earlier must arrive before this event.
bool IsEnd(std::string_view event) {
  // Nothing is known about the order of an event missing from the catalogue, so it also waits for
  // all others.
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

// Reports deleted mail as mail with the status "deleted", which the protocol also allows.
void MarkDeleted(protobuf::Message& message) {
  auto* const change = dynamic_cast<server_api_params::MailChange*>(&message);
  if (!change || change->optype() != server_api_params::Delete) return;
  constexpr int Deleted = 2;
  change->set_optype(server_api_params::Update);
  for (auto& mail : *change->mutable_mailitem()) mail.set_status(Deleted);
}

// Replaces the code for success inside an answer. Not for chat messages, where only 0 is one.
void SetSuccess(protobuf::Message& answer, int code) {
  // The code stands either in a nested commonresp or in the answer itself. MutableMessage creates
  // the nested message if it was not set.
  const auto* const common = answer.GetDescriptor()->FindFieldByLowercaseName("commonresp");
  const protobuf::Reflection& access = *answer.GetReflection();
  protobuf::Message& told = common ? *access.MutableMessage(&answer, common) : answer;
  const auto* const field = told.GetDescriptor()->FindFieldByLowercaseName("errcode");
  // Only 0 is replaced, so an error inside the answer survives.
  if (field && told.GetReflection()->GetInt32(told, field) == 0)
    told.GetReflection()->SetInt32(&told, field, code);
}

void NameSeat(protobuf::Message& result) {
  const protobuf::Reflection& access = *result.GetReflection();
  std::vector<const protobuf::FieldDescriptor*> fields;
  // ListFields returns only fields that are set, so an empty seat stays empty. Messages inside
  // lists are not visited.
  access.ListFields(result, &fields);
  for (const auto* const field : fields) {
    if (field->name() == "RoomSeat") {
      access.SetString(&result, field, "seat of " + access.GetString(result, field));
    } else if (field->message_type() && !field->is_repeated()) {
      NameSeat(*access.MutableMessage(&result, field));
    }
  }
}

}  // namespace

// The order of the steps matters. LeaveOut runs first, so that Remember does not record a push
// that the game never gets. LeaveOutKnown needs the record from before, because Remember erases
// the entries of each topic sent on a return. RepeatResult stores a result before Rephrase alters
// it, yet its repetition is rephrased and shuffled like the rest.
void FreeSpeech::Tell(server::GameSession& session, const Occasion& occasion, Pushes pushes) {
  server::Player& player = session.GetPlayer();
  Heard& heard = games[&player];
  if (occasion.kind == Occasion::Arrival) heard = {};
  if (occasion.kind == Occasion::Arrival || occasion.kind == Occasion::Return) {
    // Pushes delayed on the old connection must not reach the new one. The lists are emptied, not
    // removed, because a running timer in Write shares them and will then find nothing to send.
    for (const auto& [topic, late] : waiting[&player]) late->clear();
  }
  LeaveOut(occasion, pushes);
  if (occasion.kind == Occasion::Return) LeaveOutKnown(heard, pushes);
  Remember(occasion, heard, pushes);
  RepeatResult(occasion, player, pushes);
  Rephrase(pushes);
  MixTopics(pushes);
  for (const GeneralMsgData& push : pushes) Write(session, occasion, push);
}

// Trophy races are excluded, because their results must name the room.
void FreeSpeech::NameSeats(std::string_view event, std::string& bytes) const {
  if (!namesSeats || !Has(Results, event) || event == WsClientEvents::PvPFinish) return;
  const auto result = NewMessage(*FindMainEvent(event)->push);
  if (!ParseMessage(bytes, *result)) return;
  NameSeat(*result);
  bytes = result->SerializeAsString();
}

// Sometimes delays a topic. Its pushes keep their order, and an end event waits for all topics.
void FreeSpeech::Write(server::GameSession& session, const Occasion& occasion,
                       const GeneralMsgData& push) {
  server::Player& player = session.GetPlayer();
  const auto release = [&player](Pushes& late) {
    // The list is emptied before anything is written, so no push in it can go out twice. The
    // player may have no session by the time the timer fires.
    for (const GeneralMsgData& one : std::exchange(late, {})) {
      if (player.session) player.session->Write(one);
    }
  };
  auto& topics = waiting[&player];
  if (IsEnd(push.event())) {
    for (const auto& [topic, late] : topics) release(*late);
    return session.Write(push);
  }
  auto& late = topics[GetLane(push)];
  if (!late) late = std::make_shared<Pushes>();
  const bool isFirst = late->empty();
  const bool mayWait = occasion.kind == Occasion::News || occasion.kind == Occasion::Answer;
  // A push behind a waiting one of its lane has to wait as well, whatever the occasion; only the
  // first may go at once.
  if (isFirst && !(mayWait && IsLucky(20))) return session.Write(push);
  late->push_back(push);
  // Only the first push starts a timer, which releases all that have joined the list by then. The
  // lambda shares ownership of the list, and an end event may have emptied it earlier.
  if (isFirst) player.GetWorld().timers.After(1, [release, late] { release(*late); });
}

void FreeSpeech::LeaveOut(const Occasion& occasion, Pushes& pushes) {
  const std::string request = occasion.request ? occasion.request->event() : "";
  std::erase_if(pushes, [&](const GeneralMsgData& push) {
    const bool isFree = std::ranges::any_of(Silences, [&](const Silence& silence) {
      return silence.push == push.event() &&
             (silence.request.empty() || silence.request == request);
    });
    return isFree && push.errcode() == 0 && !IsLucky(4);
  });
}

// After a reconnect, a server may omit what the game knows, and the event that ends the data.
void FreeSpeech::LeaveOutKnown(Heard& heard, Pushes& pushes) {
  // Decided once for the whole return: either the game gets all the data and the event that ends
  // it, or only what it may not know, without that event.
  const bool isTerse = IsLucky(2);
  std::erase_if(pushes, [&](const GeneralMsgData& push) {
    if (push.event() == WsClientEvents::LaunchDataDone) return isTerse;
    const auto told = heard.told.find(push.event());
    // A state is left out only if the game has confirmed its event and the bytes equal those told
    // at arrival. Any difference means that it is sent.
    return isTerse && heard.confirmed.contains(push.event()) && told != heard.told.end() &&
           told->second == push.data();
  });
}

void FreeSpeech::Remember(const Occasion& occasion, Heard& heard, const Pushes& pushes) {
  if (occasion.request && occasion.request->event() == WsClientEvents::LaunchReadyEvent) {
    server_api_params::LaunchEventConfirmReq request;
    ParseMessage(occasion.request->data(), request);
    heard.confirmed.insert(request.eventname().begin(), request.eventname().end());
  }
  for (const GeneralMsgData& push : pushes) {
    // A later push of a topic makes the state told at arrival outdated: "game.arena.finish"
    // removes "game.arena.sync". During an arrival itself nothing is removed, since one topic may
    // bring several pushes.
    std::erase_if(heard.told, [&](const auto& state) {
      return GetTopic(state.first) == GetTopic(push.event()) && occasion.kind != Occasion::Arrival;
    });
    if (occasion.kind == Occasion::Arrival && IsState(push.event()))
      heard.told[push.event()] = push.data();
  }
}

// Sometimes repeats the last result, unless the player's current race uses the same room.
void FreeSpeech::RepeatResult(const Occasion& occasion, server::Player& player, Pushes& pushes) {
  GeneralMsgData& last = results[&player];
  const std::string& room = server::KeptRace::Read(player).plan.roomId;
  // Protobuf stores strings as plain bytes, so the room can be searched in the data without
  // parsing it.
  const bool isOver = room.empty() || last.data().find(room) == std::string::npos;
  const bool isNewLine = occasion.kind == Occasion::Arrival || occasion.kind == Occasion::Return;
  if (!last.event().empty() && isOver && IsLucky(isNewLine ? 4 : 50)) pushes.push_back(last);
  for (const GeneralMsgData& push : pushes) {
    if (!Has(Results, push.event())) continue;
    last = GeneralMsgData(push);
    // The stored copy loses its seqid, so a repetition is no numbered push and does not use a
    // number twice.
    last.set_seqid(0);
  }
}

void FreeSpeech::Rephrase(Pushes& pushes) {
  static constexpr int Successes[] = {0, 1, 200};
  Pushes told;
  for (GeneralMsgData& push : pushes) {
    // Renaming comes first, since the lookup of the message type and the test for Collected go by
    // the new name.
    if (Has(AthleteChanges, push.event()) && push.errcode() == 0 && IsLucky(2))
      push.set_event(std::string(WsClientEvents::AthChange.name));
    const EventInfo* const event = FindMainEvent(push.event());
    const auto message = event && event->push ? NewMessage(*event->push) : nullptr;
    if (push.errcode() == 0 && message && ParseMessage(push.data(), *message)) {
      push.set_errcode(random.Range(0, 2));
      if (push.event() != WsClientEvents::ChatSend)
        SetSuccess(*message, Successes[random.Range(0, std::size(Successes))]);
      if (IsLucky(2)) MarkDeleted(*message);
      const bool isCollected = Has(Collected, push.event()) && push.seqid() == 0;
      Mix(*message, isCollected || Has(Unordered, push.event()));
      // Mixing before the cut makes the part a random choice, and set_data must follow, because
      // CutOff takes its entries out of message.
      if (isCollected && IsLucky(2)) told.push_back(CutOff(push, *message));
      push.set_data(message->SerializeAsString());
      if (isCollected && !told.empty() && told.back().event() == push.event() && IsLucky(2)) {
        // Joining the bytes of two protobuf messages merges them: lists are appended, and of
        // single values the last one counts. This may also rejoin a part just cut off.
        told.back().mutable_data()->append(push.data());
        continue;
      }
      if (IsState(push.event()) && IsLucky(5)) told.push_back(push);
    }
    told.push_back(std::move(push));
  }
  pushes = std::move(told);
}

// Moves some of the message's entries to a push of their own.
GeneralMsgData FreeSpeech::CutOff(GeneralMsgData push, protobuf::Message& message) {
  const std::unique_ptr<protobuf::Message> part(message.New());
  part->CopyFrom(message);
  const protobuf::Reflection& access = *message.GetReflection();
  // For each list, the part keeps the first count entries and message the others. With a b c d e
  // and count 2, the part drops three and keeps a b; the swaps turn message into c d e b a, and
  // removing two leaves c d e. Single fields stay in both.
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
void FreeSpeech::Mix(protobuf::Message& message, bool isUnordered) {
  const protobuf::Reflection& access = *message.GetReflection();
  std::vector<const protobuf::FieldDescriptor*> fields;
  access.ListFields(message, &fields);
  for (const auto* const field : fields) {
    const int size = field->is_repeated() ? access.FieldSize(message, field) : 0;
    // A Fisher-Yates shuffle: the last open place gets a random entry from 0 to i - 1, then i
    // shrinks. Lists of fewer than two entries are left alone.
    for (int i = size; (isUnordered || IsMap(*field)) && i > 1; --i)
      access.SwapElements(&message, field, random.Range(0, i), i - 1);
    if (!field->message_type()) continue;
    // Inner lists may carry meaning in their order, so only maps are shuffled from here on down.
    for (int i = 0; i < size; ++i) Mix(*access.MutableRepeatedMessage(&message, field, i), false);
    if (!field->is_repeated()) Mix(*access.MutableMessage(&message, field), false);
  }
}

// Shuffles the topics. Each keeps its order, and end events stay last.
void FreeSpeech::MixTopics(Pushes& pushes) {
  std::map<std::string, float> places;
  const auto getPlace = [&](const GeneralMsgData& push) {
    if (IsEnd(push.event())) return 2.0f;
    // The sort asks for a place many times, so the first draw of a lane is kept. Equal places and
    // a stable sort preserve the order inside a lane; the 2 above has to exceed every draw.
    return places.try_emplace(GetLane(push), random.Value()).first->second;
  };
  std::ranges::stable_sort(pushes, {}, getPlace);
}

}  // namespace racer::test
