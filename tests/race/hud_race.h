#pragma once

#include <fmt/ranges.h>

#include "core/events/event_bus.h"
#include "core/platform/reg.h"
#include "core/services/player_services.h"
#include "engine/widgets/slider.h"
#include "net/account/login_helper.h"
#include "net/db/db.h"
#include "progression/unlock/main_game.h"
#include "proto/battle_request.pb.h"
#include "race/flow/game_flow_manager.h"
#include "race/hud/animals_run_ui_content.h"
#include "race/hud/player_operate_view.h"
#include "race/room/battle_room_manager.h"
#include "race/units/animals_run_manager.h"
#include "race/units/game_core_manager.h"
#include "support/widget_test.h"

namespace racer::race {

// Replaces the frame engine. The test sets the frame and the state that it has reached.
class ScriptedRun : public AnimalsRunManager {
 public:
  using AnimalsRunManager::isExtrapolated;

  void OnCreated() override { MonoSingleton::OnCreated(); }
  void OnFirstFrame() override {}
  void OnFixedUpdate() override {}
  void OnUpdate() override {}
  void OnLateUpdate() override {}
  void OnDestroyed() override {}

  void Reach(int frameId, GameCoreState state) {
    FrameId = frameId;
    CoreState = state;
  }
  // The frame must outlive this.
  void Apply(response::FrameState& frame) { desiredFrameState.reset(&frame); }
};

// Records the inputs that the player sends.
class InputLog : public GamePipeline {
 public:
  struct Client : IGameClient {
    explicit Client(std::vector<std::string>& sent) : sent(sent) {}
    void StartConnection(const std::string&, const std::string&) override {}
    void OnUpdate() override {}
    void ManualConnect() override {}
    bool IsReconnecting() const override { return false; }
    void Disconnect() override {}
    void SendMessage(const std::string& eventName, const std::string& bytes) override {
      request::General general;
      general.ParseFromString(bytes);
      sent.push_back(fmt::format("{} {}", eventName, fmt::join(general.values(), " ")));
    }
    void SendReliableMessage(const std::string&, const std::string&) override {}
    std::vector<std::string>& sent;
  };

  InputLog() { GameClient = std::make_unique<Client>(sent); }
  std::unique_ptr<IMatchReq> CreateMatchReq() override { return nullptr; }
  void ShowFinishView() override {}
  void HideFinishView() override {}
  void DoResultViewShow() override {}

  std::vector<std::string> sent;
};

// The HUD in a race of eight athletes. The player is user 7 and owns the first athletes, of which
// only the first competes.
class HudRace : public test::WidgetTest {
 protected:
  static constexpr int Field = 8;

  explicit HudRace(std::unique_ptr<engine::Host> host = engine::MakeNullHost());
  ~HudRace() override;

  // Sets up the HUD as the frame engine does.
  void ShowHud(int ownAthletes = 1);
  void Begin(core::AppEventType type = core::AppEventType::Start_Run) {
    core::Reg::EventDispatcher().DispatchEvent(type);
  }
  // Applies a frame, with the states of all athletes as they are in `units`.
  void ApplyFrame(int frameId);
  void Finish(int unitId);

  response::UnitState& Unit(int unitId) { return *units[unitId - 1].mutable_value(); }
  template <class T>
  T& Part() {
    return *hud->GetObject().GetComponentInChildren<T>(true);
  }
  engine::SceneObject& Object(const std::string& name) { return *hud->GetObject().Find(name); }
  std::string TextOf(const std::string& name);
  std::vector<std::string> TakeSent() { return std::exchange(log->sent, {}); }

  engine::Ref<AnimalsRunUIContent> hud;
  engine::Ref<ScriptedRun> run;
  UnitStateMap units;
  // The server's description of the room. A test may add to it before ShowHud.
  response::InitRoomInfo room;
  std::shared_ptr<RoomRule> rule;
  std::shared_ptr<InputLog> log = std::make_shared<InputLog>();
};

}  // namespace racer::race
