#include "app/showroom.h"

#include <thread>

#include "core/dialog/dialog.h"
#include "core/dialog/samples.h"
#include "core/loading/platform_splash.h"
#include "engine/data/asset_files.h"
#include "engine/data/localisation.h"
#include "engine/data/templates.h"
#include "engine/host/device.h"
#include "engine/render/picture.h"
#include "engine/scene/scene.h"
#include "launch/account/network_settings.h"
#include "launch/flow/app_flow_manager.h"
#include "server/local_server.h"
#include "ui/loading/scene_mag.h"

namespace racer::app {

using namespace engine;

namespace {

constexpr double Frame = 1.0 / 30;
constexpr std::string_view DialogFolder = "templates/Dialogs/", Extension = ".xml";

bool IsHome() {
  return launch::AppFlowManager::Instance().IsEnterGame() &&
         ui::SceneMag::Instance().GetCurrent() && !ui::SceneMag::Instance().IsLoading();
}

}  // namespace

std::vector<DialogView> FindDialogViews(const std::string& dialog) {
  if (!FindAssetFile(fmt::format("{}{}{}", DialogFolder, dialog, Extension))) return {};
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
    : server(std::make_unique<server::LocalServer>(
          server::ServerOptions{Device::GetDataFolder() / "server"})) {
  launch::NetworkSettings::SetDomain(launch::DomainData::Of(server->GetHttpUrl()));
  engine = std::make_unique<Engine>(std::move(host));
  SetIsDrawing(false);
  if (!language.empty()) Localisation::Instance().SetLanguage(language);
  Scene::Instance().Load("First");
  EnterHome();
}

Showroom::~Showroom() = default;

// The server answers in its own time, in which the game's clock should not run far.
void Showroom::EnterHome() {
  constexpr int Longest = 20'000;
  for (int i = 0; !IsHome(); ++i) {
    if (i > Longest) throw std::runtime_error("the game does not reach the player's home");
    engine->RunFrame(0.001);
    std::this_thread::sleep_for(std::chrono::microseconds(500));
  }
  RunFor(1);
}

void Showroom::Show(const DialogView& view, double seconds) {
  core::Dialog<>::CloseAllDialogs();
  view.open ? view.open() : void(core::OpenNamed(view.dialog));
  if (!core::FindOpenNamed(view.dialog)) {
    throw std::runtime_error(view.GetTitle() + " did not open");
  }
  RunFor(seconds);
}

void Showroom::RunFor(double seconds) {
  for (; seconds > 0; seconds -= Frame) engine->RunFrame(Frame);
}

void Showroom::Draw() {
  SetIsDrawing(true);
  for (int i = 0; i < 2; ++i) engine->RunFrame(Frame);
  SetIsDrawing(false);
}

}  // namespace racer::app
