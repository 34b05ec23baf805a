/*
 * Formats a log entry as one line of rich text, with a colored origin tag and the content in the
 * color of its type.
 */
#include "core/log/game_log.h"

#include "engine/base/log.h"

namespace racer::core {
namespace {

std::string_view TypeColor(LogType type) {
  switch (type) {
    case LogType::Error:
      return "#FF0000";
    case LogType::Warning:
      return "#FFEB04";
    case LogType::Log:
      break;
  }
  return "#FFFFFF";
}

struct OriginStyle {
  std::string_view color, name;
};
// Indexed by the value of LogOrigin, so the entries must keep the order of that enum, and a new
// origin needs an entry here.
constexpr OriginStyle originStyles[] = {
    {"#FF70D1", "Game"}, {"#72EC56", "Socket"}, {"#14F3DB", "Battle"}};

}  // namespace

void GameLogManager::Log(const GameLogData& data) const {
  if (!LogEnable) return;
  const OriginStyle& origin = originStyles[static_cast<int>(data.Origin)];
  engine::LogInfo(fmt::format("<color={}>[{}]</color> <color={}>{}</color>", origin.color,
                              origin.name, TypeColor(data.Type), data.Content));
}

}  // namespace racer::core
