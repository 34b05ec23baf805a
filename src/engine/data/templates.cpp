#include "engine/data/templates.h"

#include <fmt/core.h>

#include "engine/base/log.h"
#include "engine/data/asset_files.h"
#include "engine/data/assets.h"
#include "engine/data/files.h"
#include "engine/data/template_reader.h"
#include "engine/loop/system.h"

namespace racer::engine {
namespace {

constexpr std::string_view Folder = "templates/", Extension = ".xml";

std::vector<std::string (*)(const Component&)>& Checks() {
  static std::vector<std::string (*)(const Component&)> checks;
  return checks;
}

// The files and the objects made of them. Ends with the engine, as the sprites and sounds do that
// the objects hold.
class TemplateLibrary {
 public:
  static TemplateLibrary& Instance() {
    static TemplateLibrary library;
    return library;
  }

  SceneObject* Find(std::string_view path) {
    // Known from now on, so that templates that name each other come to an end.
    const auto [place, isNew] = objects.try_emplace(std::string(path));
    if (!isNew) return place->second.Get();
    std::vector<std::string> problems;
    place->second = Read(path, problems, false);
    for (const std::string& problem : problems) LogError(problem);
    return place->second.Get();
  }

  SceneObject* Read(std::string_view path, std::vector<std::string>& problems, bool withChecks) {
    const TemplateFile* file = Open(path, problems);
    return file ? Read(*file, problems, withChecks) : nullptr;
  }

  SceneObject* Read(const TemplateFile& file, std::vector<std::string>& problems, bool withChecks) {
    TemplateReader reader([&](std::string_view part) { return Open(part, problems); }, problems);
    SceneObject* object = reader.Read(file);
    if (withChecks) {
      for (const auto& check : Checks()) reader.Check(check);
    }
    return object;
  }

  void Clear() {
    for (const auto& [path, object] : objects) Destroy(object);
    objects.clear();
    files.clear();
  }

 private:
  const TemplateFile* Open(std::string_view path, std::vector<std::string>& problems) {
    if (const auto found = files.find(path); found != files.end()) return found->second.get();
    const std::string name = fmt::format("{}{}{}", Folder, path, Extension);
    const auto place = FindAssetFile(name);
    const auto text = place ? ReadFile(*place) : std::nullopt;
    auto file = text ? ParseTemplate(*text, name, problems) : nullptr;
    return files.emplace(path, std::move(file)).first->second.get();
  }

  std::map<std::string, std::unique_ptr<TemplateFile>, std::less<>> files;
  std::map<std::string, Ref<SceneObject>, std::less<>> objects;
};

class TemplateSystem : public System {
 public:
  void OnPhase(Phase) override {}
  void OnStop() override { TemplateLibrary::Instance().Clear(); }
};
RACER_SYSTEM(TemplateSystem);

RACER_ASSET(SceneObject,
            [](std::string_view path) { return TemplateLibrary::Instance().Find(path); });

}  // namespace

const SceneObject* FindTemplate(std::string_view path) {
  return TemplateLibrary::Instance().Find(path);
}

SceneObject* ReadTemplate(std::string_view xml, const std::string& name,
                          std::vector<std::string>& problems) {
  const auto file = ParseTemplate(std::string(xml), name, problems);
  return file ? TemplateLibrary::Instance().Read(*file, problems, true) : nullptr;
}

std::vector<std::string> CheckTemplates() {
  std::vector<std::string> problems;
  for (const std::string& name : ListAssetFiles(Folder, Extension)) {
    std::string_view path = name;
    path.remove_prefix(Folder.size());
    path.remove_suffix(Extension.size());
    Destroy(TemplateLibrary::Instance().Read(path, problems, true));
  }
  return problems;
}

bool AddTemplateCheck(std::string (*check)(const Component& component)) {
  Checks().push_back(check);
  return true;
}

}  // namespace racer::engine
