/*
 * Finds and parses template files, keeps them, and builds scene objects from them as the loader of
 * SceneObject assets. Load builds a template at once, while ReadAhead queues it for a task that
 * spreads the work over frames and then adds the result to the loaded assets. Both get files from
 * Open, which the reader also calls for parts, so they share one set of parsed files.
 * CheckTemplates and ReadTemplate also run the registered checks, and return problems instead of
 * logging them.
 */
#include "engine/data/templates.h"

#include <fmt/core.h>

#include <deque>
#include <set>

#include "engine/base/find_value.h"
#include "engine/base/log.h"
#include "engine/data/asset_files.h"
#include "engine/data/assets.h"
#include "engine/data/authored.h"
#include "engine/data/files.h"
#include "engine/data/template_reader.h"
#include "engine/loop/system.h"
#include "engine/loop/time.h"
#include "engine/task/waits.h"

namespace racer::engine {
namespace {

constexpr std::string_view Folder = "templates/", Extension = ".xml";

// The list is created on first use, because RACER_TEMPLATE_CHECK adds to it from static
// initializers in other files, which run in no fixed order.
std::vector<std::string (*)(const Component&)>& Checks() {
  static std::vector<std::string (*)(const Component&)> checks;
  return checks;
}

// Reads templates. Keeps the parsed files, because other templates use them as parts.
class TemplateLibrary {
 public:
  static TemplateLibrary& Instance() {
    static TemplateLibrary library;
    return library;
  }

  SceneObject* Load(std::string_view path) {
    // Stops if the template is already being loaded. Otherwise, templates that refer to each other
    // would be loaded forever.
    if (std::ranges::find(loading, path) != loading.end()) return nullptr;
    const Mark mark(loading, path);
    std::vector<std::string> problems;
    SceneObject* object = Read(path, problems, false);
    for (const std::string& problem : problems) LogError(problem);
    return object;
  }

  SceneObject* Read(std::string_view path, std::vector<std::string>& problems, bool withChecks) {
    const TemplateFile* file = Open(path, problems);
    return file ? Read(*file, problems, withChecks) : nullptr;
  }

  SceneObject* Read(const TemplateFile& file, std::vector<std::string>& problems, bool withChecks) {
    // The reader calls back for parts, so their problems end up in the same list as those of the
    // template.
    TemplateReader reader([&](std::string_view part) { return Open(part, problems); }, problems);
    SceneObject* object = reader.Read(file);
    if (withChecks) {
      for (const auto& check : Checks()) reader.Check(check);
    }
    return object;
  }

  void ReadAhead(std::string_view path) {
    wanted.emplace_back(path);
    // One task works through the queue, so a path added while it runs needs no new task.
    if (!IsTaskRunning(readingWanted)) readingWanted = StartTask(ReadWanted());
  }

  void Miss(std::string_view path, const std::type_info& type) {
    // Only the path counts, so a later miss of the same path with another class is not logged.
    if (!missed.emplace(path).second) return;
    const std::string part =
        type == typeid(SceneObject) ? "" : fmt::format(" with a {}", detail::TypeName(type));
    LogError(fmt::format("There is no template \"{}\"{}", path, part));
  }

  void Clear() {
    wanted.clear();
    files.clear();
    missed.clear();
  }

 private:
  // Keeps a path in the list while it is being loaded. Loads nest, so the last entry is its own,
  // and it is removed even if reading throws.
  struct Mark {
    Mark(std::vector<std::string>& list, std::string_view path) : list(list) {
      list.emplace_back(path);
    }
    ~Mark() { list.pop_back(); }
    std::vector<std::string>& list;
  };
  struct Opened {
    int version = -1;  // of the files under assets/ when it was looked up
    std::filesystem::path path;
    std::unique_ptr<TemplateFile> file;
  };

  // Reads one template after the other, at most one per frame.
  Task<> ReadWanted() {
    while (!wanted.empty()) {
      // The path is moved into the coroutine, which keeps its own copy, so the queue entry can be
      // removed before the reading ends.
      Task<> reading = ReadInPieces(std::move(wanted.front()));
      wanted.pop_front();
      co_await reading;
      co_await NextFrame();
    }
  }

  // Reads a template over several frames. Gives up if files are replaced in the meantime.
  Task<> ReadInPieces(std::string path) {
    constexpr double LongestInFrame = 0.002;
    // The template may have been loaded while its path waited in the queue.
    if (HasLoaded<SceneObject>(path)) co_return;
    // Taken before the file is opened, so that a replacement during any later pause is noticed.
    const int version = GetAssetFilesVersion();
    std::vector<std::string> problems;
    const TemplateFile* const file = Open(path, problems);
    if (!file) co_return;
    TemplateReader reader([&](std::string_view part) { return Open(part, problems); }, problems);
    // Destroys the unfinished object if the task ends early. Only release, at the end, hands it
    // over to the loaded assets.
    std::unique_ptr<SceneObject, void (*)(SceneObject*)> object(
        reader.Begin(*file), [](SceneObject* unwanted) { Destroy(unwanted); });
    double start = Time::Worked();
    while (reader.Step()) {
      // The time is checked between steps, so one long step can exceed the limit.
      if (Time::Worked() - start < LongestInFrame) continue;
      co_await NextFrame();
      // Open may since have replaced a parsed file that the reader still uses, so the work is
      // dropped.
      if (GetAssetFilesVersion() != version) co_return;
      start = Time::Worked();
    }
    for (const std::string& problem : problems) LogError(problem);
    AddLoadedAsset(path, *object.release());
  }

  const TemplateFile* Open(std::string_view path, std::vector<std::string>& problems) {
    // Reuses parsed files, because screens use the same parts many times.
    const int version = GetAssetFilesVersion();
    const auto* const known = FindValue(files, path);
    // The file may be null here. A file that failed to parse is remembered too, and its problems
    // are not collected again for the same version.
    if (known && known->version == version) return known->file.get();
    const std::string name = fmt::format("{}{}{}", Folder, path, Extension);
    const auto place = FindAssetFile(name);
    if (!place) return nullptr;
    // Map entries do not move when others are added, so files returned earlier stay valid while
    // parts are opened.
    Opened& opened = files[std::string(path)];
    opened.version = version;
    // A new version alone does not cause another parse, only a new place of the file. A new entry
    // has an empty path and is therefore read.
    if (opened.path != *place) {
      auto text = ReadFile(*place);
      opened.path = *place;
      opened.file = text ? ParseTemplate(std::move(*text), name, problems) : nullptr;
    }
    return opened.file.get();
  }

  std::map<std::string, Opened, std::less<>> files;
  // Outermost template first.
  std::vector<std::string> loading;
  std::deque<std::string> wanted;  // to be read ahead
  TaskId readingWanted = 0;
  std::set<std::string, std::less<>> missed;
};

// Has no work in any phase. It exists so that the library is emptied when the systems stop, rather
// than at the end of the program.
class TemplateSystem : public System {
 public:
  void OnPhase(Phase) override {}
  void OnStop() override { TemplateLibrary::Instance().Clear(); }
};
RACER_SYSTEM(TemplateSystem);

// Makes FindAsset<SceneObject> load through the library, which is how FindTemplate gets there.
RACER_ASSET(SceneObject,
            [](std::string_view path) { return TemplateLibrary::Instance().Load(path); });

}  // namespace

void ReadTemplateAhead(std::string_view path) {
  if (!HasLoaded<SceneObject>(path)) TemplateLibrary::Instance().ReadAhead(path);
}

const SceneObject* FindTemplate(std::string_view path) { return FindAsset<SceneObject>(path); }

const SceneObject& RequireTemplate(std::string_view path) {
  if (const SceneObject* found = FindTemplate(path)) return *found;
  throw MissingObject(fmt::format("there is no template \"{}\"", path));
}

const SceneObject* FindOptionalTemplate(std::string_view path) {
  const SceneObject* const found = FindTemplate(path);
  if (!found) LogMissingTemplate(path, typeid(SceneObject));
  return found;
}

void LogMissingTemplate(std::string_view path, const std::type_info& type) {
  TemplateLibrary::Instance().Miss(path, type);
}

SceneObject* ReadTemplate(std::string_view xml, const std::string& name,
                          std::vector<std::string>& problems) {
  // This file lives only during the call and is not kept by the library, but the parts it uses
  // are.
  const auto file = ParseTemplate(std::string(xml), name, problems);
  return file ? TemplateLibrary::Instance().Read(*file, problems, true) : nullptr;
}

std::vector<std::string> CheckTemplates() {
  std::vector<std::string> problems;
  for (const std::string& name : ListAssetFiles(Folder, Extension)) {
    // "templates/Dialogs/TipsDialog.xml" becomes "Dialogs/TipsDialog", the form that Open expects.
    std::string_view path = name;
    path.remove_prefix(Folder.size());
    path.remove_suffix(Extension.size());
    Destroy(TemplateLibrary::Instance().Read(path, problems, true));
  }
  return problems;
}

bool AddTemplateCheck(std::string (*check)(const Component& component)) {
  Checks().push_back(check);
  // The result only lets the macro call this from the initializer of a static variable.
  return true;
}

}  // namespace racer::engine
