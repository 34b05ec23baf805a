#include "app/showroom.h"

#include <thread>

#include "app/sample_player.h"
#include "core/audio/audio_controller.h"
#include "core/dialog/dialog.h"
#include "core/dialog/samples.h"
#include "core/events/event_bus.h"
#include "engine/data/asset_files.h"
#include "engine/data/localisation.h"
#include "engine/data/templates.h"
#include "engine/host/device.h"
#include "engine/loop/time.h"
#include "engine/render/picture.h"
#include "engine/scene/scene.h"
#include "engine/ui/world_view.h"
#include "home/lobby/home_tab_controller.h"
#include "launch/account/account_flow.h"
#include "launch/account/network_settings.h"
#include "launch/flow/app_flow_manager.h"
#include "net/account/login_helper.h"
#include "server/local_server.h"
#include "ui/loading/scene_mag.h"

namespace racer::app {

using namespace engine;

namespace {

constexpr double Frame = 1.0 / 30;
constexpr std::int64_t Noon = 1'767'268'800'000;  // of 2026-01-01
constexpr std::string_view DialogFolder = "templates/Dialogs/", Extension = ".xml";

bool IsHome() {
  return launch::AppFlowManager::Instance().IsEnterGame() &&
         ui::SceneMag::Instance().GetCurrent() && !ui::SceneMag::Instance().IsLoading();
}

// Some dialogs are tabs of the home.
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
  // Nobody hears the music, which takes longer to make than all else.
  if (const auto sound = core::AudioController::Instance()) Destroy(&sound->GetObject());
}

Showroom::Showroom(std::unique_ptr<Host> host, const std::string& language,
                   std::function<void(server::Player&)> welcome)
    : server(std::make_unique<server::LocalServer>(
          server::ServerOptions{.dataFolder = Device::GetDataFolder() / "server",
                                .seed = 1,
                                .welcome = std::move(welcome)})) {
  Time::UseManualClock(Noon);
  launch::NetworkSettings::SetDomain(launch::DomainData::Of(server->GetHttpUrl()));
  engine = std::make_unique<Engine>(std::move(host));
  SetIsDrawing(false);
  if (!language.empty()) Localisation::Instance().SetLanguage(language);
  Scene::Instance().Load("First");
  EnterHome();
}

// Leaves nothing to the next one.
Showroom::~Showroom() {
  core::Bus().Publish(launch::EventLogout());
  net::LoginHelper::ForgetUser();
  Time::UseRealClock();
}

// The server answers in its own time, in which the game's clock should not run far.
void Showroom::EnterHome() {
  constexpr int Longest = 20'000;
  for (int i = 0; !IsHome(); ++i) {
    if (i > Longest) throw std::runtime_error("the game does not reach the player's home");
    RunFrame(0.001);
    std::this_thread::sleep_for(std::chrono::microseconds(500));
  }
  RunFor(1);
}

void Showroom::ChangePlayer() {
  net::LoginHelper::ForgetUser();
  std::filesystem::remove(Device::GetDataFolder() / "device_id");
  launch::AccountFlow::OnInit();
  launch::AccountFlow::SignInAnew();
  EnterHome();
}

SceneObject& Showroom::Show(const DialogView& view, double seconds) {
  core::Dialog<>::CloseAllDialogs();
  if (const auto lobby = home::HomeUI::InsHome()) {
    lobby->ModuleShowImmediately(net::ModuleType::Pvp);
  }
  // What a sample has told the managers must not reach the next one.
  const auto earlier = std::exchange(sample, view.open);
  if (earlier && earlier != sample) ChangePlayer();
  Open(view);
  HearServer(view.dialog);
  RunFor(seconds);
  const Component* dialog = FindOpen(view.dialog);
  if (!dialog) throw std::runtime_error(view.GetTitle() + " is not open");
  // Drawing the room behind is most of the work. Only figures in the dialog
  // itself are worth more, and the home when it is the picture.
  const bool hasFigures =
      dialog->GetComponentInChildren<WorldView>() || dialog->GetComponent<home::HomePanel>();
  engine->SetQualityLevel(hasFigures ? 2 : 0);
  return dialog->GetObject();
}

void Showroom::Open(const DialogView& view) {
  if (view.open) return view.open();
  const auto tab = home::HomeTabController::FindModule(view.dialog);
  if (tab != net::ModuleType::None) return home::HomeUI::InsHome()->ModuleShowImmediately(tab);
  const auto* dialog = FindTemplate<core::Dialog<>>("Dialogs/" + view.dialog);
  if (dialog && dialog->GetContextType()) {
    throw std::runtime_error(view.dialog +
                             " is told something when it opens and needs a sample, see "
                             "src/core/dialog/samples.h");
  }
  core::OpenNamed(view.dialog);
}

// Time for the answers to what a dialog asks as it opens. Some open with an answer only.
void Showroom::HearServer(const std::string& dialog) {
  constexpr int Usual = 10, Longest = 2000;
  for (int i = 0; i < Usual || (i < Longest && !FindOpen(dialog)); ++i) {
    RunFrame(0.001);
    std::this_thread::sleep_for(std::chrono::milliseconds(1));
  }
}

void Showroom::RunFor(double seconds) {
  for (; seconds > 0; seconds -= Frame) RunFrame(Frame);
}

void Showroom::RunFrame(double seconds) {
  Time::AdvanceManualClock(seconds);
  engine->RunFrame(seconds);
}

void Showroom::Draw() {
  SetIsDrawing(true);
  RunFrame(Frame);
  SetIsDrawing(false);
}

}  // namespace racer::app
