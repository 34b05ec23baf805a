/*
 * Runs the chats between friends and in groups. A request passes through Send, which validates it,
 * finds the readers, builds a new message, confirms it to the writer and delivers it; afterwards a
 * scripted reader may be scheduled to answer. Group features plug in through ChatRoom, which maps
 * a session type to a function that finds the readers. Scripted players use the same MakeMessage
 * and Deliver, with lines from chat.json. Delivery also opens the conversation in the state of
 * each person who reads it, and that state is pushed at login and changed by the routes at the
 * end.
 */
#include "server/social/chat.h"

#include <unicode/unistr.h>
#include <unicode/uscript.h>

#include <algorithm>
#include <boost/json.hpp>
#include <limits>
#include <map>
#include <set>

#include "engine/base/find_value.h"
#include "engine/base/ordered_map.h"
#include "engine/data/json.h"
#include "engine/data/localisation.h"
#include "engine/loop/time.h"
#include "server/player_data.h"
#include "server/player_state.h"
#include "server/route.h"
#include "server/social/friends.h"
#include "server/social/groups.h"
#include "server/social/online.h"
#include "server/table.h"
#include "server/world.h"
#include "social/base/constant.h"
#include "social/chat/chat_const.h"
#include "social/chat/chat_handler.h"

namespace racer::server {

namespace json = boost::json;
using namespace server_api_params;
using social::AtConstant;
using social::ChatConst;
using social::Constant;

namespace {

// Enough for the longest text that the game sends and the longest text that it quotes, both as
// JSON.
constexpr std::size_t LongestContent = 1 << 14;
constexpr std::size_t LongestId = 64;

// The static is inside the function because ChatRoom objects in other source files register during
// static initialisation, in an order that is not defined between files.
std::map<std::int32_t, ChatRoom::FindReaders>& GetRooms() {
  static std::map<std::int32_t, ChatRoom::FindReaders> rooms;
  return rooms;
}

// The list of types keeps players from sending notices that the server creates itself, such as
// FriendAddedNotification. The limits count bytes, not characters: content may have 16384 bytes.
bool IsWritable(const MsgData& message) {
  constexpr std::array Types = {Constant::Text, Constant::AtText, Constant::Quote, Constant::Card,
                                Constant::Revoke};
  return std::ranges::find(Types, message.contenttype()) != Types.end() &&
         !message.clientmsgid().empty() && message.clientmsgid().size() <= LongestId &&
         !message.content().empty() && message.content().size() <= LongestContent;
}

// Writes `refusal` only on failure, so the caller must pass it in as zero. In a single chat the
// writer is one of the readers, and an unknown account gets the same refusal as a former friend.
std::vector<Player*> FindReaders(Player& writer, const MsgData& message, Refusal& refusal) {
  if (message.sessiontype() == ChatConst::SingleChatType) {
    Player* other = writer.GetWorld().players.Find(message.recvid());
    if (other && AreFriends(writer, *other)) return {&writer, other};
    refusal = NoLongerFriend;
    return {};
  }
  const auto room = GetRooms().find(message.sessiontype());
  if (room != GetRooms().end()) return room->second(writer, message.groupid(), refusal);
  refusal = NotPossible;
  return {};
}

// What scripted players write in chats.
struct ChatRules {
  // The lines by language. Each language has the same lines in the same order.
  std::map<std::string, std::vector<std::string>> lines;
  // Must not exceed the number of lines in a language, or ChooseLine can draw an index that at()
  // rejects with an exception.
  int openings = 0;  // the number of lines, from the first, that can begin a chat
  BOOST_DESCRIBE_CLASS(ChatRules, (), (lines, openings), (), ())
};
const ChatRules& GetRules() { return GetServerRules<ChatRules, "chat.json">(); }

// Guesses the language from the script of the player's name. If the script is Latin, chooses one of
// several languages, always the same for this player.
std::string GuessLanguage(Player& speaker) {
  const auto name = icu::UnicodeString::fromUTF8(GetUserInfo(speaker).nickname());
  std::string language;
  // Steps by whole code points, because a character outside the basic plane takes two UTF-16 units
  // and has no script when split.
  for (int i = 0; i < name.length(); i = name.moveIndex32(i, 1)) {
    UErrorCode error = U_ZERO_ERROR;
    switch (uscript_getScript(name.char32At(i), &error)) {
      case USCRIPT_HIRAGANA:
      case USCRIPT_KATAKANA:
        return "ja";
      case USCRIPT_HANGUL:
        return "ko";
      case USCRIPT_CYRILLIC:
        return "ru";
      case USCRIPT_HAN:
        // Han characters do not settle the language, because Japanese names mix them with kana.
        // The loop goes on: two Han characters followed by Hiragana give "ja", and a name of Han
        // characters alone ends as "zh".
        language = "zh";
        break;
      default:
        break;
    }
  }
  // English has three of the seven entries, so it is chosen for three of the seven possible
  // remainders, and the other languages for one each.
  constexpr std::array Latin = {"en", "en", "en", "es", "pt", "fr", "de"};
  return language.empty() ? Latin[std::hash<std::string>()(speaker.GetUserId()) % Latin.size()]
                          : language;
}

std::string ChooseLine(Player& speaker, bool isAnswer) {
  // at() throws if chat.json lacks the language, so the file needs lines for each code that
  // GuessLanguage can return, including all the Latin ones.
  const std::vector<std::string>& lines = GetRules().lines.at(GuessLanguage(speaker));
  const int count = isAnswer ? static_cast<int>(lines.size()) : GetRules().openings;
  // Relies on Range leaving out its upper bound: with 10 lines, the index must be 0 to 9.
  return lines.at(speaker.GetWorld().random.Range(0, count));
}

// Sends a random line to a player or group.
void Say(Player& speaker, const std::string& receiver, std::int32_t sessionType, bool isAnswer) {
  const MsgData message =
      MakeMessage(speaker, receiver, sessionType, Constant::Text, ChooseLine(speaker, isAnswer));
  Refusal refusal{};
  // The refusal is ignored on purpose. If the friendship ended while an answer was waiting,
  // FindReaders returns nobody and Deliver does nothing.
  Deliver(message, FindReaders(speaker, message, refusal));
}

// Lets one of the scripted readers answer after a while.
void LetAnswer(Player& writer, const MsgData& message, const std::vector<Player*>& readers) {
  // Only messages from people get an answer, and a revocation calls for none.
  if (writer.IsScripted() || message.contenttype() == Constant::Revoke) return;
  std::vector<Player*> speakers;
  std::ranges::copy_if(readers, std::back_inserter(speakers), &Player::IsScripted);
  if (speakers.empty()) return;
  World& world = writer.GetWorld();
  // Picks a single speaker, so a group with many scripted members does not reply all at once.
  Player& speaker = *speakers[world.random.Range(0, static_cast<int>(speakers.size()))];
  const bool isSingle = message.sessiontype() == ChatConst::SingleChatType;
  // The type and the receiver are copied into the timer because the message is gone when it fires.
  // The speaker is held by reference and must still exist then. An answer in a single chat goes
  // back to the writer, and in a group to the group.
  world.timers.After(world.random.Range(2.0f, 9.0f),
                     [&speaker, type = message.sessiontype(),
                      receiver = isSingle ? writer.GetUserId() : message.groupid()] {
                       Say(speaker, receiver, type, true);
                     });
}

// Sometimes sends the player a message from a scripted friend who is online.
void SendSmallTalk(Player& player) {
  constexpr int Chance = 3;
  engine::Random& random = player.GetWorld().random;
  // Only a draw of 0 out of 0, 1 and 2 goes on. With one run every five minutes, that is a message
  // about every 15 minutes at most.
  if (random.Range(0, Chance) > 0) return;
  std::vector<Player*> friends;
  std::ranges::copy_if(GetFriends(player), std::back_inserter(friends),
                       [](Player* other) { return other->IsScripted() && IsOnline(*other); });
  if (friends.empty()) return;
  Say(*friends[random.Range(0, static_cast<int>(friends.size()))], player.GetUserId(),
      ChatConst::SingleChatType, false);
}
const StartStep smallTalk(+[](World& world) { world.players.Every(5 * Minute, &SendSmallTalk); });

// Serves for success, with a zero code, as well as for refusals. The client id lets the game match
// the answer to its message. After a refusal, the server id and the time are just those of the
// request.
void Answer(Player& player, const MsgData& message, Refusal why) {
  MsgDataResp answer;
  answer.set_errcode(why);
  answer.set_clientmsgid(message.clientmsgid());
  answer.set_servermsgid(message.servermsgid());
  answer.set_sendtime(message.sendtime());
  player.Push(Events::ChatSend, answer);
}

// Copies the mentions from the request. Only readers can be mentioned, each of them once.
void AddMentions(const MsgData& request, const std::vector<Player*>& readers, MsgData& message) {
  std::set<std::string> mentionable = {AtConstant::AtAllName};
  for (const Player* reader : readers) mentionable.insert(reader->GetUserId());
  for (const std::string& userId : request.atuseridlist()) {
    // erase returns 1 for the first mention of a reader and 0 for a repetition or a stranger. With
    // readers a and b, the list a, a, x becomes a.
    if (mentionable.erase(userId)) message.add_atuseridlist(userId);
  }
}

// Whether the card invites to the player's own team, and shows its real name.
bool IsOwnCard(Player& player, const std::string& content) {
  social::ChatCardElem card;
  std::string problem;
  // Content that cannot be parsed counts as a foreign card, and so does a card with an old team
  // name, which the game has to build anew after a renaming.
  if (!engine::ReadJson(content, engine::TypeOf<social::ChatCardElem>(), &card, problem))
    return false;
  const auto shown = social::ChatCardHandler::ReadBattleTeam(card);
  const auto team = Group::FindOf(player, social::GroupType::Team);
  return shown && team && shown->groupid() == team->info.groupid() &&
         shown->groupname() == team->info.groupname();
}

void Send(Player& player, const MsgData& request) {
  const bool isCard = request.contenttype() == Constant::Card;
  // IsWritable comes first, so content that is too long is refused before it is parsed as a card.
  if (!IsWritable(request) || (isCard && !IsOwnCard(player, request.content())))
    return Answer(player, request, NotPossible);
  Refusal refusal{};
  const std::vector<Player*> readers = FindReaders(player, request, refusal);
  if (refusal) return Answer(player, request, refusal);
  const bool isSingle = request.sessiontype() == ChatConst::SingleChatType;
  // Sender and time are never taken from the request.
  MsgData message = MakeMessage(player, isSingle ? request.recvid() : request.groupid(),
                                request.sessiontype(), request.contenttype(), request.content());
  // Replaces the id from MakeMessage with the one the game chose, so that the game recognises its
  // own message.
  message.set_clientmsgid(request.clientmsgid());
  message.set_senderplatformid(request.senderplatformid());
  AddMentions(request, readers, message);
  // The confirmation goes out before the delivery, because the writer is also a reader and should
  // learn the server id and time first. It is built from the new message, since the request does
  // not have these values.
  Answer(player, message, Refusal());
  Deliver(message, readers);
  LetAnswer(player, message, readers);
}
const Route send(Events::ChatSend, &Send);

// Translates the lines of scripted players. Returns an empty text for all others.
std::string Translate(const std::string& text, const std::string& googleCode) {
  const auto& languages = engine::GetLanguages();
  const auto wanted = std::ranges::find(languages, googleCode, &engine::Language::googleCode);
  if (wanted == languages.end()) return "";
  // Looks for the text in each language and returns the line with the same index in the wanted
  // one: the third English line becomes the third French line. This is why the languages must keep
  // their lines in the same order. If two languages share a text, the first language code in map
  // order decides.
  for (const auto& [language, lines] : GetRules().lines) {
    const auto found = std::ranges::find(lines, text);
    if (found != lines.end()) {
      return GetRules().lines.at(std::string(wanted->code)).at(found - lines.begin());
    }
  }
  return "";
}
const Route translate(
    Events::ChatTranslate, +[](Player& player, const TranslateMsg& request) {
      // Messages with mentions or quotes are JSON objects that contain the text.
      json::error_code error;
      // The error code keeps plain text from throwing. Text such as "hello" fails to parse and
      // "123" is no object, so both are translated as they stand.
      const json::value element = json::parse(request.text(), error);
      const json::value* text =
          !error && element.is_object() ? element.get_object().if_contains("Text") : nullptr;
      TranslateMsg answer = request;
      answer.set_text(
          Translate(text && text->is_string() ? std::string(text->get_string()) : request.text(),
                    request.targetlang()));
      if (answer.text().empty()) return player.Refuse(Events::ChatTranslate, NotPossible);
      player.Push(Events::ChatTranslate, answer);
    });

// The settings of a conversation, stored for the player's other devices.
struct KeptConversation {
  std::int32_t type = 0;
  std::string source;  // id of the other player or of the group
  std::int32_t isPinned = 0, recvMsgOpt = 0;
  BOOST_DESCRIBE_CLASS(KeptConversation, (), (type, source, isPinned, recvMsgOpt), (), ())
};
using Conversations = engine::OrderedMap<std::string, KeptConversation>;
Conversations& GetConversations(Player& player) {
  return GetState<Conversations>(player, "conversations");
}

// ForgetConversation builds the id of a group itself, so a change of this format has to be made
// there too.
std::string GetConversationId(const std::string& source, std::int32_t sessionType) {
  return (sessionType == ChatConst::SingleChatType ? ChatConst::Single : ChatConst::Group) + source;
}

void OpenConversation(Player& player, const std::string& source, std::int32_t sessionType) {
  // Creates the entry for the first message and finds the existing one later, so new messages
  // leave the pin and the receive option as the player set them.
  KeptConversation& kept = GetConversations(player)[GetConversationId(source, sessionType)];
  kept.type = sessionType;
  kept.source = source;
}

void PushConversations(Player& player) {
  SyncConversationResp sync;
  for (const auto& [id, kept] : GetConversations(player)) {
    Conversation& conversation = *sync.add_conversationlist();
    conversation.set_conversationid(id);
    conversation.set_owneruserid(player.GetUserId());
    conversation.set_conversationtype(kept.type);
    if (kept.type == ChatConst::SingleChatType) {
      conversation.set_userid(kept.source);
    } else {
      conversation.set_groupid(kept.source);
    }
    conversation.set_recvmsgopt(kept.recvMsgOpt);
    conversation.set_ispinned(kept.isPinned != 0);
  }
  player.Push(Events::TopicConvSync, sync);
}
const LoginStep sync(12, &PushConversations);

// Whether this request was handled before. A game repeats a request with the same id if the answer
// was lost. The repeated request must not be applied, because the player may have changed the
// setting on another device since.
bool IsRepeated(Player& player, const std::string& operation) {
  constexpr std::size_t MaxKept = 100;
  // Requests without a usable id are not remembered, so they are applied each time they arrive.
  if (operation.empty() || operation.size() > LongestId) return false;
  auto& done = GetState<NumbersById>(player, "conversationChanges");
  // emplace leaves an existing entry alone and reports false, which marks the repetition.
  if (!done.emplace(operation, Timers::Now()).second) return true;
  if (done.size() > MaxKept) {
    // Drops the id with the earliest time, so that the 101st id makes room for itself and the
    // player's state stays small.
    done.erase(std::ranges::min_element(done, {}, [](const auto& one) { return one.second; }));
  }
  return false;
}

// Unread messages and mentions are not stored, because each device counts them separately.
const Route modify(
    Events::ConversationFieldUpdate,
    +[](Player& player, const ModifyConversationFieldReq& request) {
      // The repetition is confirmed like the first request, so that the game stops sending it. The
      // full list follows, because the settings may have changed since.
      if (IsRepeated(player, request.operationid())) {
        player.Push(Events::ConversationFieldUpdate, ModifyConversationFieldResp());
        return PushConversations(player);
      }
      const Conversation& wanted = request.conversation();
      Conversations& all = GetConversations(player);
      // An unknown conversation or another field changes nothing, but the request is still
      // confirmed.
      auto* const kept = engine::FindValue(all, wanted.conversationid());
      if (kept && request.fieldtype() == ChatConst::FieldIsPinned) {
        kept->isPinned = wanted.ispinned();
      } else if (kept && request.fieldtype() == ChatConst::FieldRecvMsgOpt) {
        kept->recvMsgOpt = wanted.recvmsgopt();
      }
      player.Push(Events::ConversationFieldUpdate, ModifyConversationFieldResp());
    });
const Route remove(
    Events::ConversationDelete, +[](Player& player, const DelConversationReq& request) {
      // The settings go with the entry. The next delivered message opens the conversation again
      // with default settings.
      GetConversations(player).erase(request.conversationid());
      player.Push(Events::ConversationDelete, DelConversationResp());
    });

}  // namespace

// A second room for the same session type replaces the first.
ChatRoom::ChatRoom(std::int32_t sessionType, FindReaders findReaders) {
  GetRooms()[sessionType] = findReaders;
}

MsgData MakeMessage(Player& writer, const std::string& receiver, std::int32_t sessionType,
                    std::int32_t contentType, const std::string& content) {
  // The random part tells apart messages of the same millisecond. For writer u7 at time 5000 with
  // 42 drawn, the ids are "5000_42" and "server_u7_5000_42".
  const int chance = writer.GetWorld().random.Range(0, std::numeric_limits<int>::max());
  const std::int64_t now = engine::Time::UtcMilliseconds();
  MsgData message;
  message.set_sendid(writer.GetUserId());
  // Set for groups too, because Deliver takes the group's id from here.
  message.set_recvid(receiver);
  if (sessionType != ChatConst::SingleChatType) message.set_groupid(receiver);
  message.set_servermsgid(fmt::format("{}_{}", now, chance));
  message.set_clientmsgid(fmt::format("server_{}_{}", writer.GetUserId(), message.servermsgid()));
  message.set_sessiontype(sessionType);
  message.set_msgfrom(ChatConst::UserMsgType);
  message.set_contenttype(contentType);
  message.set_content(content);
  message.set_sendtime(now);
  message.set_createtime(now);
  return message;
}

void Deliver(const MsgData& message, const std::vector<Player*>& readers) {
  const bool isSingle = message.sessiontype() == ChatConst::SingleChatType;
  // Serialised once before the loop, as all readers get the same bytes.
  const std::string bytes = message.SerializeAsString();
  const std::string sender = fmt::format("{} {}", message.recvid(), message.sendid());
  for (Player* reader : readers) {
    if (reader->IsScripted()) continue;
    const bool isWriter = reader->GetUserId() == message.sendid();
    // A single chat is named after the other person: if A writes to B, A's conversation has the
    // source B and B's has the source A. In a group, recvid is the group for everyone.
    OpenConversation(*reader, isSingle && !isWriter ? message.sendid() : message.recvid(),
                     message.sessiontype());
    reader->PushNumberedBytes(Topic_Chat, Events::ImMsgReceive, bytes, sender);
  }
}

void ForgetConversation(Player& player, const std::string& groupId) {
  GetConversations(player).erase(ChatConst::Group + groupId);
}

}  // namespace racer::server
