#include "app/showroom.h"

#include <thread>

#include "app/sample_player.h"
#include "core/audio/audio_controller.h"
#include "core/dialog/dialog.h"
#include "core/dialog/samples.h"
#include "engine/data/asset_files.h"
#include "engine/data/templates.h"
#include "engine/scene/scene.h"
#include "home/lobby/home_tab_controller.h"

namespace racer::app {

using namespace engine;

namespace {

constexpr std::string_view DialogFolder = "templates/Dialogs/", Extension = ".xml";

// Returns the open dialog or home tab of that name, or null.
const Component* FindOpen(const std::string& name) {
  if (const Component* dialog = core::FindOpenNamed(name)) return dialog;
  const net::ModuleType module = home::HomeTabController::FindModule(name);
  for (const SceneObject* root : Scene::Instance().GetRoots()) {
    auto* const tabs = root->GetComponentInChildren<home::HomeTabController>();
    if (tabs && tabs->IsShow(module)) return tabs->GetPanel(module);
  }
  return nullptr;
}

}  // namespace

std::vector<DialogView> FindDialogViews(const std::string& dialog) {
  const bool isTab = home::HomeTabController::FindModule(dialog) != net::ModuleType::None;
  if (!isTab && !FindAssetFile(fmt::format("{}{}{}", DialogFolder, dialog, Extension))) return {};
  std::vector<DialogView> views;
  for (const core::DialogSample& sample : core::GetDialogSamples()) {
    if (sample.dialog == dialog) views.push_back({dialog, std::string(sample.state), sample.open});
  }
  if (views.empty()) views.push_back({dialog});
  return views;
}

std::vector<std::string> ListDialogs() {
  std::vector<std::string> names;
  for (const std::string& file : ListAssetFiles(DialogFolder, Extension)) {
    names.push_back(file.substr(DialogFolder.size()));
    names.back().resize(names.back().size() - Extension.size());
  }
  return names;
}

Showroom::Showroom(std::unique_ptr<Host> host, const std::string& language)
    : Showroom(std::move(host), language, &MakeSamplePlayer) {
  // Turns the sound off, because generating the music takes longer than everything else.
  if (const auto sound = core::AudioController::Instance()) Destroy(&sound->GetObject());
}

Showroom::Showroom(std::unique_ptr<Host> host, const std::string& language,
                   std::function<void(server::Player&)> welcome)
    : SteppedGame(std::move(host), language, std::move(welcome)) {
  EnterHome();
}

SceneObject& Showroom::Show(const DialogView& view, double seconds) {
  // Changes to a new player, so that one sample's state does not affect the next sample.
  const auto earlier = std::exchange(sample, view.open);
  if (earlier && earlier != sample) ChangePlayer();
  // Also closes dialogs that the game has opened by itself.
  core::Dialog<>::CloseAllDialogs();
  if (const auto lobby = ui::HomeUI::InsHome()) {
    lobby->ModuleShowImmediately(net::ModuleType::Pvp);
  }
  Open(view);
  WaitForServer(view.dialog);
  RunFor(seconds);
  const Component* dialog = FindOpen(view.dialog);
  if (!dialog) throw std::runtime_error(view.GetTitle() + " is not open");
  return dialog->GetObject();
}

void Showroom::Open(const DialogView& view) {
  if (view.open) return view.open();
  const auto tab = home::HomeTabController::FindModule(view.dialog);
  if (tab != net::ModuleType::None) return ui::HomeUI::InsHome()->ModuleShowImmediately(tab);
  const auto* dialog = FindTemplate<core::Dialog<>>("Dialogs/" + view.dialog);
  if (dialog && dialog->GetContextType()) {
    throw std::runtime_error(view.dialog +
                             " needs a context to open; add a sample, see "
                             "src/core/dialog/samples.h");
  }
  core::OpenNamed(view.dialog);
}

// Waits for the answers to the dialog's requests, and until the dialog is open. Some dialogs open
// only when the server has answered.
void Showroom::WaitForServer(const std::string& dialog) {
  constexpr int Usual = 10, Longest = 2000;
  for (int i = 0; i < Usual || (i < Longest && !FindOpen(dialog)); ++i) {
    RunFrame(0.001);
    std::this_thread::sleep_for(std::chrono::milliseconds(1));
  }
}

}  // namespace racer::app
