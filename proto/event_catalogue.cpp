/*
 * Holds the tables of both sockets' events and finds the main socket's events by name. The main
 * table is generated by including a list under three macros, and the battle table is written out
 * here. Both are compile-time constants, so the spans and pointers handed out stay valid for the
 * whole run.
 */
#include "proto/event_catalogue.h"

#include <algorithm>
#include <unordered_map>

namespace racer {
namespace {

constexpr std::nullopt_t none = std::nullopt;

// Converts a type in proto/main_events.inc to the name of its message. Do not correct odd spellings
// there: the servers use them.
constexpr std::optional<std::string_view> GetMessage(std::string_view type) {
  if (type == "No") return none;
  // Cuts off the first four characters without checking them, so "pb::ArenaSync" becomes
  // "ArenaSync".
  return type == "Empty" ? "" : type.substr(std::string_view("pb::").size());
}

constexpr EventInfo mainEvents[] = {
#define EVENT(Name, text, Request, Push) {text, GetMessage(#Request), GetMessage(#Push)},
#define ORDER EVENT
#define ANSWER(Name, text, request, Push) {text, none, GetMessage(#Push), request},
#include "proto/main_events.inc"
#undef EVENT
#undef ORDER
#undef ANSWER
};
// Stops the build if a push claims to answer an event that is not in the table or has no request.
static_assert(std::ranges::all_of(mainEvents, [](const EventInfo& push) {
  return push.answers.empty() || std::ranges::any_of(mainEvents, [&](const EventInfo& event) {
           return event.name == push.answers && event.request;
         });
}));

constexpr EventInfo battleEvents[] = {
    {"input.operate", "request.General", none},
    {"manual.speed.up", "request.General", none},
    {"manual.move.v2", "request.General", none},
    {"item.release.v2", "request.General", none},
    {"finish.jump", "request.General", none},
    {"check.rtt", "request.General", none},
    {"quit.mid.game", "request.General", none},
    {"init.room.info", none, "response.InitRoomInfo"},
    {"frame.state", none, "response.FrameState"},
    {"field.event", none, "response.FieldEvent"},
    {"broadcast.data", none, "response.BroadcastState"},
    {"inside.buy", none, "response.InsideBuyChange"},
    {"game.end", none, ""},
};

}  // namespace

std::span<const EventInfo> MainEvents() { return mainEvents; }

const EventInfo* FindMainEvent(std::string_view name) {
  // Built once, at the first call. Its keys and pointers refer to mainEvents, and if a name occurs
  // twice, the first entry wins.
  static const auto byName = [] {
    std::unordered_map<std::string_view, const EventInfo*> events;
    for (const EventInfo& event : mainEvents) events.emplace(event.name, &event);
    return events;
  }();
  const auto found = byName.find(name);
  return found == byName.end() ? nullptr : found->second;
}

std::span<const EventInfo> BattleEvents() { return battleEvents; }

}  // namespace racer
