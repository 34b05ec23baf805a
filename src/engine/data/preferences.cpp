/*
 * Keeps the preferences in memory and saves them as one JSON file in the data folder. The first
 * access loads the file; after that, reads and changes touch only the map, and changes set
 * hasChanged. At the end of a frame, the system hands a snapshot to a worker if that flag is set,
 * while Save writes on the calling thread.
 */
#include "engine/data/preferences.h"

#include <map>
#include <mutex>
#include <variant>

#include "engine/base/find_value.h"
#include "engine/data/files.h"
#include "engine/data/json.h"
#include "engine/host/device.h"
#include "engine/task/worker.h"

namespace racer::engine {
namespace {

// The content of the file.
struct StoredValues {
  // One map for each type, so that a value returns from the file with the type it was set with.
  std::map<std::string, int> numbers;
  std::map<std::string, float> reals;
  std::map<std::string, std::string> texts;
};
BOOST_DESCRIBE_STRUCT(StoredValues, (), (numbers, reals, texts))

class Store {
 public:
  using Value = std::variant<int, float, std::string>;

  std::map<std::string, Value, std::less<>>& GetValues() {
    if (!isLoaded) Load();
    return values;
  }

  // A value of another type counts as missing: after SetInt, GetFloat returns the default.
  template <class T>
  T Get(std::string_view key, T otherwise) {
    const auto found = GetValues().find(key);
    const T* value = found == values.end() ? nullptr : std::get_if<T>(&found->second);
    return value ? *value : otherwise;
  }

  void Set(std::string_view key, Value value) {
    auto [place, isNew] = GetValues().try_emplace(std::string(key), value);
    // Setting an equal value causes no write. The same number as another type is not equal and
    // replaces the old value.
    if (!isNew && place->second == value) return;
    place->second = std::move(value);
    hasChanged = true;
  }

  // Clears the flag as the snapshot is taken, so a change made during the write sets it again and
  // leads to another write.
  std::string Write() {
    hasChanged = false;
    StoredValues stored;
    for (const auto& [key, value] : GetValues()) {
      if (const int* number = std::get_if<int>(&value)) stored.numbers[key] = *number;
      if (const float* real = std::get_if<float>(&value)) stored.reals[key] = *real;
      if (const auto* text = std::get_if<std::string>(&value)) stored.texts[key] = *text;
    }
    return WriteJson(stored);
  }

  static std::filesystem::path GetPath() { return Device::GetDataFolder() / "preferences.json"; }

  bool hasChanged = false;

 private:
  void Load() {
    isLoaded = true;
    const std::filesystem::path path = GetPath();
    StoredValues stored;
    if (const auto text = ReadFile(path)) ReadJsonOrLog(*text, stored, path.filename().string());
    for (const auto& [key, value] : stored.numbers) values[key] = value;
    for (const auto& [key, value] : stored.reals) values[key] = value;
    for (const auto& [key, value] : stored.texts) values[key] = value;
  }

  bool isLoaded = false;
  std::map<std::string, Value, std::less<>> values;
};

Store& GetStore() {
  static Store store;
  return store;
}

// Writes the whole file. If several writes overlap, the latest one wins.
struct Writing {
  // Takes the path, text and number together, so that the worker never touches the store. The
  // counter has no lock, so snapshots must not be made on several threads at once.
  explicit Writing(Store& store) : path(Store::GetPath()), text(store.Write()), number(++last) {}

  void operator()() const {
    static std::mutex mutex;
    static std::uint64_t written = 0;
    const std::lock_guard lock(mutex);
    // If snapshot 5 is written before 4, then 4 is skipped, as 4 > 5 is false. A failed write
    // leaves the number alone, so an older snapshot may still be written.
    if (number > written && WritePrivateFile(path, text)) written = number;
  }

  std::filesystem::path path;
  std::string text;
  std::uint64_t number;
  static inline std::uint64_t last = 0;
};

class PreferencesSystem : public System {
 public:
  void OnPhase(Phase) override {
    if (GetStore().hasChanged) StartTask(OnWorker(Writing(GetStore())));
  }
  // Forgets the values, because the next engine may use another data folder.
  void OnStop() override {
    // Saves before the store is replaced, because the new one starts empty and reads the file on
    // its next access.
    if (GetStore().hasChanged) Preferences::Save();
    GetStore() = Store();
  }
};
RACER_SYSTEM(PreferencesSystem, Phase::EndOfFrame);

}  // namespace

int Preferences::GetInt(std::string_view key, int otherwise) {
  return GetStore().Get(key, otherwise);
}
float Preferences::GetFloat(std::string_view key, float otherwise) {
  return GetStore().Get(key, otherwise);
}
std::string Preferences::GetString(std::string_view key, std::string_view otherwise) {
  return GetStore().Get(key, std::string(otherwise));
}
void Preferences::SetInt(std::string_view key, int value) { GetStore().Set(key, value); }
void Preferences::SetFloat(std::string_view key, float value) { GetStore().Set(key, value); }
void Preferences::SetString(std::string_view key, std::string_view value) {
  GetStore().Set(key, std::string(value));
}

bool Preferences::HasKey(std::string_view key) { return GetStore().GetValues().contains(key); }

void Preferences::DeleteKey(std::string_view key) {
  auto& values = GetStore().GetValues();
  const auto found = values.find(key);
  if (found == values.end()) return;
  values.erase(found);
  GetStore().hasChanged = true;
}

// Keeps the value's type. Does nothing if the old key is missing or the new one exists, which
// covers equal keys too.
void Preferences::MoveKey(std::string_view from, std::string_view to) {
  const auto& values = GetStore().GetValues();
  const auto* const found = FindValue(values, from);
  if (!found || HasKey(to)) return;
  // Must come before the deletion, because the pointer leads into the old entry.
  GetStore().Set(to, *found);
  DeleteKey(from);
}

void Preferences::DeleteAll() {
  // GetValues loads the file first if needed, so that a later access cannot bring the old values
  // back.
  GetStore().GetValues().clear();
  GetStore().hasChanged = true;
}

// Writes even without changes, after waiting for a write that is under way.
void Preferences::Save() {
  const Writing writing(GetStore());
  writing();
}

}  // namespace racer::engine
