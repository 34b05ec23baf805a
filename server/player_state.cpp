/*
 * Converts a feature's stored JSON to its described C++ type and writes the differences back.
 * UseState finds or opens the state through Player::Use and returns its untyped value. Keep
 * compares the value's JSON text with that of the last read or write, and merges the changed
 * members into the stored object.
 */
#include "server/player_state.h"

#include <boost/json.hpp>

#include "engine/base/log.h"
#include "engine/data/json.h"
#include "engine/data/json_value.h"

namespace racer::server {

namespace json = boost::json;

namespace {

class DescribedState : public LoadedState {
 public:
  DescribedState(Player& player, std::string feature, const engine::TypeDescription& type)
      : type(type), value(type.create()), player(player), feature(std::move(feature)) {
    std::string problem;
    if (!engine::ReadJson(player.ReadStoredState(this->feature), type, value, problem))
      engine::LogError(
          fmt::format("\"{}\" of player {}: {}", this->feature, player.GetUserId(), problem));
    // Taken from the value, not from the stored JSON, so that differences between the two, such as
    // members unknown to the type, do not count as changes.
    kept = Write(value);
  }
  ~DescribedState() override { type.destroy(value); }

  void Keep() override {
    std::string now = Write(value);
    if (now == kept) return;
    void* const beginning = type.create();
    KeepChanges(json::parse(kept).as_object(), json::parse(now).as_object(),
                json::parse(Write(beginning)).as_object());
    type.destroy(beginning);
    kept = std::move(now);
  }

  const engine::TypeDescription& type;
  void* const value;

 private:
  std::string Write(const void* state) const {
    return engine::WriteJson(type, state, engine::JsonEnums::Numbers);
  }

  // Leaves unchanged members alone, so stored members that the type does not know survive. If a
  // count with the initial value 0 goes from 3 to 4, the 4 is stored; if it goes back to 0, the
  // member is erased.
  void KeepChanges(const json::object& before, const json::object& now,
                   const json::object& beginning) {
    json::object& state = player.GetStoredState(feature);
    const auto has = [](const json::object& object, const auto& member) {
      const json::value* const value = object.if_contains(member.key());
      return value && *value == member.value();
    };
    for (const auto& member : before) {
      if (!now.contains(member.key())) state.erase(member.key());
    }
    for (const auto& member : now) {
      if (has(before, member)) continue;
      if (has(beginning, member)) {
        state.erase(member.key());
      } else {
        state[member.key()] = member.value();
      }
    }
  }

  Player& player;
  const std::string feature;
  std::string kept;  // the value as it was read or written last
};

}  // namespace

void* UseState(Player& player, std::string_view feature, const engine::TypeDescription& type,
               bool mayChange) {
  const auto open = [&] {
    return std::make_unique<DescribedState>(player, std::string(feature), type);
  };
  auto& state = static_cast<DescribedState&>(player.Use(feature, open, mayChange));
  // The caller casts the untyped value to its own type, so a feature name must stay with one type.
  if (&state.type != &type)
    throw std::logic_error(
        fmt::format("\"{}\" is a {}, no {}", feature, state.type.name, type.name));
  return state.value;
}

}  // namespace racer::server
