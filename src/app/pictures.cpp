#include "app/pictures.h"

#include <fmt/ranges.h>

#include "app/contact_sheet.h"
#include "app/exhibit.h"
#include "app/race_preview.h"
#include "app/screen_faults.h"
#include "app/showroom.h"
#include "app/suggest_names.h"
#include "core/dialog/samples.h"
#include "engine/base/log.h"
#include "engine/data/asset_files.h"
#include "engine/data/localisation.h"
#include "engine/data/templates.h"
#include "engine/host/resizable_host.h"
#include "engine/loop/engine.h"
#include "engine/model/model_asset.h"
#include "engine/model/portraits.h"
#include "engine/render/picture.h"
#include "engine/scenery/theme.h"
#include "engine/ui/world_view.h"
#include "ui/home/home_panel.h"

namespace racer::app {

using namespace engine;

namespace {

// Runs long frames, because drawing without a graphics card is slow.
void RunFor(Engine& engine, double seconds) {
  constexpr double Frame = 0.1;
  // Runs two more frames, because a new object becomes visible in the frame after its creation.
  for (double passed = -2 * Frame; passed < seconds; passed += Frame) engine.RunFrame(Frame);
  if (DrawMissingPortraits()) engine.RunFrame(0);
}

std::string RemoveFolder(std::string name) {
  constexpr std::string_view Folder = "Dialogs/";
  return name.starts_with(Folder) ? name.substr(Folder.size()) : name;
}

const DialogView& ChooseView(const std::vector<DialogView>& views, const std::string& state) {
  if (state.empty()) return views.front();
  std::vector<std::string> states;
  for (const DialogView& view : views) {
    if (view.state == state) return view;
    if (!view.state.empty()) states.push_back(view.state);
  }
  throw std::runtime_error(
      fmt::format("{} has no sample \"{}\"; {}", views.front().dialog, state,
                  states.empty() ? "it has none, see core/dialog/samples.h"
                                 : fmt::format("there are: {}", fmt::join(states, ", "))));
}

// Throws if the template has errors, even errors that cannot be seen, such as a text that no
// language has.
void ThrowOnTemplateErrors(const std::string& path) {
  std::vector<std::string> mistakes = CheckTemplates();
  const std::string file = fmt::format("templates/{}.xml:", path);
  std::erase_if(mistakes, [&](const std::string& mistake) { return !mistake.starts_with(file); });
  if (!mistakes.empty()) throw std::runtime_error(fmt::format("{}", fmt::join(mistakes, "\n")));
}

void ShowDialog(const std::vector<DialogView>& views, const Options& options) {
  const DialogView& view = ChooseView(views, options.state);
  Showroom room(MakePictureHost(options.size), options.language);
  ThrowOnTemplateErrors("Dialogs/" + view.dialog);
  const SceneObject& dialog =
      room.Show(view, options.seconds.value_or(core::GetOpeningTime(view.dialog)));
  for (const Vector2& size : options.laterSizes) {
    SetScreenSize(size);
    room.RunFor(1);
  }
  room.Draw();
  SavePng(ReadScreen(), options.out);
  for (const std::string& fault : FindScreenFaults(dialog)) LogWarning(fault);
}

// Returns the names of everything that can be drawn.
std::vector<std::string> ListNames() {
  std::vector<std::string> names;
  const auto add = [&](std::string_view folder, std::string_view extension, auto&& toName) {
    for (const std::string& file : ListAssetFiles(folder, extension)) {
      const std::string name = file.substr(folder.size());
      names.push_back(toName(name.substr(0, name.size() - extension.size())));
    }
  };
  add("templates/", ".xml", &RemoveFolder);
  const auto asItIs = [](std::string name) { return name; };
  add("art/athletes/species/", ".json", asItIs);
  add("tracks/", ".json", asItIs);
  add("art/props/scenery/", "/theme.json", asItIs);
  for (const ModelEntry& model : GetModels()) names.push_back(model.name);
  return names;
}

// Whether the dialog shows athletes or is a tab of the home. On a sheet, all others are drawn in
// low quality, because drawing the room behind the dialog is most of the work.
bool HasFigures(const SceneObject& dialog) {
  return dialog.GetComponentInChildren<WorldView>() || dialog.GetComponent<ui::HomePanel>();
}

}  // namespace

std::unique_ptr<Host> MakePictureHost(Vector2 size) {
  // Plays no sound, because screenshots do not need it.
  setenv("ALSOFT_DRIVERS", "null", 0);
  return MakeOffscreenHost(size);
}

void DrawPicture(const Options& options) {
  const std::vector<DialogView> views = FindDialogViews(RemoveFolder(options.picture));
  if (!views.empty()) return ShowDialog(views, options);
  const double seconds = options.seconds.value_or(0);
  Engine engine(MakePictureHost(options.size));
  if (!options.language.empty()) Localisation::Instance().SetLanguage(options.language);
  ThrowOnTemplateErrors(options.picture);
  if (const Theme* theme = FindTheme(options.picture)) {
    ShowRace(engine, *theme, seconds);
  } else if (Exhibit(options.picture, options.state)) {
    RunFor(engine, seconds);
  } else {
    const std::vector<std::string> names = ListNames();
    const bool isKnown = std::ranges::count(names, options.picture) > 0;
    throw std::runtime_error(isKnown ? options.picture + " cannot be shown"
                                     : fmt::format("nothing is named \"{}\"{}", options.picture,
                                                   SuggestNames(options.picture, names)));
  }
  SavePng(ReadScreen(), options.out);
}

void DrawSheet(const Options& options) {
  if (core::GetDialogSamples().empty()) {
    throw std::runtime_error("This program was built without the dialogs' samples");
  }
  std::vector<SheetPicture> pictures;
  {
    // Draws at half size, because the sheet shows dialogs at a quarter of their size.
    Showroom room(MakePictureHost(glm::floor(options.size * 0.5f)), options.language);
    for (const std::string& dialog : ListDialogs()) {
      for (const DialogView& view : FindDialogViews(dialog)) {
        const SceneObject* shown = nullptr;
        Guard(view.GetTitle(), [&] {
          shown = &room.Show(view, options.seconds.value_or(core::GetOpeningTime(view.dialog)));
        });
        if (!shown) continue;
        room.Draw(HasFigures(*shown) ? 2 : 0);
        pictures.push_back({view.GetTitle(), ReadScreen()});
      }
    }
  }
  SaveContactSheet(pictures, options.sheet);
}

}  // namespace racer::app
