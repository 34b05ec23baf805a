#include <pugixml.hpp>

#include "app/logged_errors.h"
#include "app/monkey.h"
#include "app/showroom.h"
#include "core/dialog/tips_dialog.h"
#include "engine/base/failure.h"
#include "engine/data/asset_files.h"
#include "engine/data/assets.h"
#include "home/lobby/home_tab_controller.h"
#include "support/other_threads.h"

namespace racer::app {
namespace {

struct Template {
  explicit Template(std::string path) : name("templates/" + path + ".xml") {
    xml.load_string(engine::ReadAssetFile(name).value_or("").c_str());
  }
  // Returns the objects and the uses of other templates inside the outermost object.
  std::vector<pugi::xml_node> ListParts() const {
    std::vector<pugi::xml_node> parts;
    for (const auto& found : xml.select_nodes("/*//Object | /*//Use"))
      parts.push_back(found.node());
    return parts;
  }

  std::string name;
  pugi::xml_document xml;
};

// Adds the template and all templates that it uses.
void ListTemplates(const std::string& path, std::set<std::string>& paths) {
  if (!engine::FindAssetFile("templates/" + path + ".xml") || !paths.insert(path).second) return;
  const Template whole(path);
  for (const pugi::xml_node part : whole.ListParts()) {
    if (const auto used = part.attribute("template")) ListTemplates(used.value(), paths);
  }
}

bool IsTab(const std::string& dialog) {
  return home::HomeTabController::FindModule(dialog) != net::ModuleType::None;
}

// Removes single parts of templates, as if the author had forgotten them.
class MissingPartsTest : public testing::Test {
 protected:
  // Shows the dialog without one part of a template.
  void Open(const DialogView& view, const std::string& path, std::size_t part) {
    Template changed(path);
    const pugi::xml_node removed = changed.ListParts().at(part);
    removed.parent().remove_child(removed);
    const auto file = std::filesystem::temp_directory_path() / fmt::format("{}.xml", ++files);
    changed.xml.save_file(file.c_str());
    const auto original = engine::FindAssetFile(changed.name);
    engine::SetAssetFile(changed.name, file);
    engine::ReloadAssets();
    core::Dialog<>::CloseAllDialogs();
    engine::Guard("screen", [&] { view.open ? view.open() : void(core::OpenNamed(view.dialog)); });
    // Some dialogs open only after the server's answer.
    for (int frame = 0; frame < 10 || (frame < 500 && !IsMessageShown(view.dialog)); ++frame) {
      room.RunFrame(0.03);
      if (frame > 10) test::WaitForOtherThreads(std::chrono::milliseconds(1));
    }
    engine::SetAssetFile(changed.name, *original);
    engine::ReloadAssets();
  }

  static bool IsMessageShown(const std::string& dialog) {
    return core::FindOpenNamed(dialog) || core::IsOpen<core::TipsDialog>();
  }

  const LoggedErrors errors;
  Showroom room{engine::MakeNullHost()};
  int files = 0;
};

// Removes every 37th part, one at a time. RACER_PARTS=1 removes every part, which takes some
// minutes.
TEST_F(MissingPartsTest, ScreenThatCannotOpenIsReported) {
  const int step = static_cast<int>(ReadSetting("RACER_PARTS", 37));
  int number = 0;
  for (const std::string& dialog : ListDialogs()) {
    // The guide's dialog needs a guide to show.
    if (IsTab(dialog) || dialog == "CommonGuideDialog") continue;
    std::set<std::string> paths;
    ListTemplates("Dialogs/" + dialog, paths);
    for (const std::string& path : paths) {
      const auto count = Template(path).ListParts().size();
      for (std::size_t part = 0; part < count; ++part) {
        if (++number % step != 0) continue;
        Open(FindDialogViews(dialog).front(), path, part);
        EXPECT_TRUE(IsMessageShown(dialog)) << dialog << " without part " << part << " of " << path;
      }
    }
  }
}

TEST_F(MissingPartsTest, RaceScreensOpenWithoutDecorations) {
  const std::pair<const char*, const char*> decorated[] = {
      {"PvpSelectDialog", "kit/whistle"},
      {"PvpSelectDialog", "athletes/attr_row"},
      {"ArenaSelectAttackDialog", "athletes/lineup_label"}};
  for (const auto& [dialog, path] : decorated) {
    for (std::size_t part = 0; part < Template(path).ListParts().size(); ++part) {
      Open(FindDialogViews(dialog).front(), path, part);
      EXPECT_TRUE(core::FindOpenNamed(dialog)) << "without part " << part << " of " << path;
    }
  }
}

}  // namespace
}  // namespace racer::app
