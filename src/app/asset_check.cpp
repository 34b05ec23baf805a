/*
 * Loads the game's assets and returns the errors logged on the way, without duplicates. Some
 * checks compare files with each other and log what does not match; others only load something and
 * drop the result, because loading is the test. FindAssetErrors runs them in a fixed order, each
 * under its own Guard, while one LoggedErrors object collects the messages. References in
 * templates are examined last within their check, since they need templates that load properly.
 */
#include "app/asset_check.h"

#include <set>

#include "app/logged_errors.h"
#include "athletes/badges/badge_config.h"
#include "core/dialog/dialog.h"
#include "core/platform/web_pages.h"
#include "engine/audio/recipes.h"
#include "engine/base/console_mute.h"
#include "engine/base/failure.h"
#include "engine/data/asset_files.h"
#include "engine/data/assets.h"
#include "engine/data/read_asset.h"
#include "engine/data/templates.h"
#include "engine/model/athlete_file.h"
#include "engine/model/athlete_species.h"
#include "engine/model/model_asset.h"
#include "engine/render/material.h"
#include "engine/scenery/theme.h"
#include "home/hub/hub_manager.h"
#include "net/config/built_in.h"
#include "net/config/config_type.h"
#include "net/config/configurator.h"
#include "net/db/pass_phrase.h"
#include "progression/battle_pass/battle_pass_cfg.h"
#include "progression/battle_pass/bp_style_asset.h"
#include "progression/career_road/career_road_cfg.h"
#include "race/track/bezier_path.h"
#include "server/server_data.h"

namespace racer::app {

using namespace engine;

namespace {

template <class T>
T Read(std::string_view file) {
  // Starts from default values, so that members which the file does not set are not left
  // uninitialized.
  T value{};
  ReadAsset(file, value);
  return value;
}

// Returns the names of the files in a folder, without the folder and the extension.
std::vector<std::string> ListNames(std::string_view folder, std::string_view ending = ".json") {
  std::vector<std::string> names = ListAssetFiles(folder, ending);
  for (std::string& name : names) {
    // With the folder "art/props/", "art/props/tree.json" becomes "tree". The folder must end with
    // a slash, or the names would begin with one. Names in subfolders keep their path, such as
    // "desert/theme".
    name = name.substr(folder.size(), name.size() - folder.size() - ending.size());
  }
  return names;
}

// Compares in both directions: each model in the index must load, and each file in the folder must
// belong to a model.
void CheckModels() {
  // The index lies in the same folder but is not a model, so it is accepted from the start.
  std::set<std::string> known{"index"};
  for (const ModelEntry& model : GetModels()) {
    FindAsset<ModelAsset>(model.name);
    // Without the extension, to match the names from ListNames. A name without a dot stays whole,
    // because rfind() then returns npos.
    known.insert(model.file.substr(0, model.file.rfind('.')));
  }
  for (const std::string& name : ListNames("art/props/")) {
    // Theme files are not listed in the index; GetThemes below is called for them.
    if (known.contains(name) || name.ends_with("/theme")) continue;
    LogError(fmt::format("art/props/{}.json has no line in art/props/index.json", name));
  }
  GetThemes();
  FindAsset<Material>("");  // loads all materials
}

void CheckAthletes() {
  for (const std::string& species : ListNames("art/athletes/species/")) {
    FindAsset<AthleteSpecies>(species);
  }
  // The loop needs only the names. Each skin is looked up again as an AthleteSkin, the form that
  // it has after loading.
  for (const auto& [skin, look] : Read<std::map<std::string, SkinFile>>("skins.json")) {
    FindAsset<AthleteSkin>(skin);
  }
}

void CheckSounds() {
  // The result is dropped, because reading the file as this type is the whole check.
  Read<std::map<std::string, Effect>>("sounds/effects.json");
  Read<AnnouncerRecipe>("sounds/voice.json");
  const Band band = Read<Band>("sounds/band.json");
  for (const char* file : {"sounds/music.json", "songs.json"}) {
    for (const auto& [name, piece] : Read<std::map<std::string, Piece>>(file)) {
      // The style of a piece must be a key of `styles` in band.json. The error names the file,
      // because both files are checked by the same loop.
      if (band.styles.contains(piece.style)) continue;
      LogError(fmt::format("{}: {} has no style \"{}\"", file, name, piece.style));
    }
  }
}

void CheckTables() {
  using net::ConfigType;
  using net::Configurator;
  // The bundle types are named before CheckBuiltInTables runs, which takes no types itself.
  Configurator::Expect<progression::BattlePassConfigBundle>(ConfigType::BattlePassCfg);
  Configurator::Expect<progression::CareerRoadCfgBundle>(ConfigType::CareerRoadCfg);
  Configurator::Expect<athletes::BadgeCfgBundle>(ConfigType::BadgeCfg);
  Configurator::Expect<home::HubCfg>(ConfigType::HomeHubCfg);
  net::CheckBuiltInTables();
}

void CheckDialogs() {
  for (const core::DialogOpener& opener : core::GetDialogOpeners()) {
    FindOptionalTemplate<core::Dialog<>>(fmt::format("Dialogs/{}", opener.dialog));
  }
}

// Checks the banners that tables name.
void CheckPictures() {
  const auto passes = Read<progression::BpStyleAssetScriptable>("data/BpStyleAssetScriptable.json");
  for (const auto& [season, style] : passes.Styles) {
    for (const auto& name : {style.ShopBanner, style.ShopBannerBottom, style.TitleObject,
                             style.PopupBanner, style.DetailBannerBg}) {
      // An empty name means that the season has no such picture, which is not an error.
      if (!name.empty()) FindOptionalTemplate(name);
    }
  }
  const auto road = Read<progression::CareerRoadCfgBundle>("tables/abCareerRoadCfg.json");
  for (const progression::CareerRoadCfg& row : road.CareerRoadCfg) {
    for (const auto& name : {row.BannerAsset, row.BannerBgAsset}) {
      // The table leaves out the folder: "gold" stands for the template "career/gold".
      if (!name.empty()) FindOptionalTemplate("career/" + name);
    }
  }
}

void CheckTracks() {
  // The paths are not used; loading each track is enough to bring up its errors.
  for (const std::string& track : ListNames("tracks/")) race::LoadBezierPath(track);
}

void CheckSettings() {
  Read<core::WebPages>("settings/web_pages.json");
  net::GetPassPhrase("1");
}

void CheckServer() {
  for (const std::string& mistake : server::FindDataErrors()) LogError(mistake);
}

// References that CheckReferences accepts although no template sets them at present.
constexpr std::string_view OptionalReferences[] = {"AnimatedButton.clickSprite",
                                                   "AnimatedButton.disableSprite",
                                                   "AnimatedButton.loadingMask",
                                                   "AssetRarityView.descText",
                                                   "AudioSource.mixerGroup",
                                                   "BestRecordEntry.prefixText",
                                                   "Camera.target",
                                                   "Canvas.camera",
                                                   "GameAnalyzer.fpsText",
                                                   "ShopDoubleAnimalPanel.resRender",
                                                   "ShopDoubleAnimalPanel.resource",
                                                   "ShopDoubleAnimalPanel.subTitle",
                                                   "ShopGoodsBundleDiscountGift.gem",
                                                   "ShopGoodsBundleDiscountGift.label",
                                                   "SkinPackSpineItem.bg",
                                                   "SpriteRenderer.material",
                                                   "Switch.mark",
                                                   "WrappedSlider.bgRectTransform"};

// What is known about one reference across all templates. One component that sets it is enough for
// `isFilled`, even if many others leave it empty.
struct Reference {
  std::vector<std::string> names;  // such as "TipsDialog.tipsTitle"; one per class with the field
  bool isFilled = false;
};
using References = std::map<std::string, Reference>;

// Records which references of the component are set. The key consists of the names of all fields up
// to the reference, so an inherited reference has the same key in all derived classes.
void AddReferences(Component& component, References& references) {
  const TypeDescription* const type = component.GetType().description;
  std::string beginning;
  // A component without a type description is treated as having no fields.
  for (const FieldDescription& field : type ? type->fields : std::vector<FieldDescription>()) {
    // Must come before the kind is checked, because fields that are not references are part of the
    // key, too. After the fields "title" and "icon", the key is "title icon "; the spaces keep
    // "ab", "c" apart from "a", "bc".
    beginning.append(field.name) += ' ';
    if (field.type().kind != Kind::Reference) continue;
    Reference& reference = references[beginning];
    // The cast to void* gives the address of the complete object, which can differ from that of
    // its Component base. With |=, a later component without the object does not undo an earlier
    // find.
    reference.isFilled |=
        field.type().referred(field.get(dynamic_cast<void*>(&component))) != nullptr;
    std::string name = fmt::format("{}.{}", type->name, field.name);
    // The same class occurs in many templates, but its name is listed once.
    if (std::ranges::count(reference.names, name) == 0) reference.names.push_back(std::move(name));
  }
}

// Finds references that no template sets, for example because the object was renamed. Without this
// check, the screen would lack the object and no error would be logged.
void CheckReferences() {
  References references;
  for (const std::string& name : ListNames("templates/", ".xml")) {
    const SceneObject* const object = FindTemplate(name);
    if (!object) continue;
    for (Component* const component : object->GetComponentsInChildren<Component>(true))
      AddReferences(*component, references);
  }
  const auto isSpare = [](const std::string& name) {
    return std::ranges::count(OptionalReferences, name) > 0;
  };
  for (const auto& [beginning, reference] : references) {
    // One listed name excuses the reference for all classes that share its key.
    if (reference.isFilled || std::ranges::any_of(reference.names, isSpare)) continue;
    // There is at least one name, because AddReferences adds one whenever it creates an entry. The
    // first is enough to find the field.
    LogError(fmt::format("no template has an object for {}", reference.names.front()));
  }
}

void CheckAllTemplates() {
  const std::vector<std::string> mistakes = CheckTemplates();
  for (const std::string& mistake : mistakes) LogError(mistake);
  // A template with mistakes may lack objects for that reason alone, so its empty references would
  // only repeat the cause.
  if (mistakes.empty()) CheckReferences();
}

}  // namespace

std::vector<std::string> FindAssetErrors() {
  // Created before the first check, so that it can collect the errors of all of them.
  LoggedErrors errors;
  const ConsoleMute hidden;
  // Checks what others depend on first, so that causes are reported before their effects.
  Guard("tables", &CheckTables);
  // Each check has its own Guard, so that a failure in one is kept apart from the checks after it.
  Guard("models", &CheckModels);
  Guard("athletes", &CheckAthletes);
  Guard("sounds", &CheckSounds);
  Guard("tracks", &CheckTracks);
  Guard("settings", &CheckSettings);
  Guard("server", &CheckServer);
  Guard("templates", &CheckAllTemplates);
  Guard("dialogs", &CheckDialogs);
  Guard("pictures", &CheckPictures);
  std::vector<std::string> mistakes;
  for (std::string& mistake : errors.Take()) {
    // Keeps the first of equal messages and thus the order in which the checks found them. The
    // same asset can be loaded by several checks and fail in each.
    if (std::ranges::count(mistakes, mistake) == 0) mistakes.push_back(std::move(mistake));
  }
  return mistakes;
}

}  // namespace racer::app
