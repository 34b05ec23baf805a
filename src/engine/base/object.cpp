/*
 * Ends the life of objects in two steps: Destroy makes every Ref null at once and queues the
 * memory, which FreeDestroyedObjects deletes later. It also numbers objects and handles the use of
 * empty Refs.
 */
#include "engine/base/object.h"

#include <vector>

#include "engine/base/class_name.h"
#include "engine/base/failure.h"

namespace racer::engine {
namespace {

std::vector<std::unique_ptr<Object>>& Graveyard() {
  static std::vector<std::unique_ptr<Object>> graveyard;
  return graveyard;
}

std::vector<void (*)()>& FreeingActions() {
  static std::vector<void (*)()> actions;
  return actions;
}

auto& FindStandIn() {
  static void* (*find)(std::string_view) = nullptr;
  return find;
}

int NextInstanceId() {
  static int last = 0;
  return last = last == std::numeric_limits<int>::max() ? 1 : last + 1;
}

}  // namespace

void SetStandInFinder(void* (*find)(std::string_view className)) { FindStandIn() = find; }

void* HandleMissing(const char* function, bool wasThere) {
  const std::string_view name = ReadClassName(function);
  const auto find = FindStandIn();
  void* const standIn = wasThere || !find ? nullptr : find(name);
  const auto report = [&] {
    throw MissingObject(
        fmt::format("used a {} that is missing or destroyed; templates fill only members that "
                    "BOOST_DESCRIBE_CLASS lists",
                    name));
  };
  standIn ? void(Guard("screen", report)) : report();
  return standIn;
}

Object::Object() : instanceId(NextInstanceId()) {}

void Object::Retire() {
  EndLife();
  // The queue takes ownership, so the object must come from `new` and have no other owner.
  Graveyard().emplace_back(this);
}

void Destroy(Object* object) {
  // The check keeps an object from being queued, and so deleted, twice.
  if (object && object->IsAlive()) object->Retire();
}

void FreeDestroyedObjects() {
  // Repeats until nothing is left, because destructors may destroy further objects.
  while (!Graveyard().empty()) {
    for (auto* action : FreeingActions()) action();
    std::vector<std::unique_ptr<Object>> dead;
    // Objects destroyed by these destructors enter the emptied queue and wait for the next round,
    // which runs the actions again first.
    dead.swap(Graveyard());
  }
}

bool RunBeforeFreeing(void (*action)()) {
  FreeingActions().push_back(action);
  return true;
}

}  // namespace racer::engine
