#pragma once

#include "core/screen/sub_scene.h"
#include "home/room/hub_scene_camera.h"
#include "ui/home/home_events.h"

namespace racer::progression {
struct EventUnlockModule;
}

namespace racer::home {

// The living room behind the lobby: the player's own, or that of a player who is being visited.
class SubSceneHomeHub : public engine::MonoSingleton<SubSceneHomeHub>, public core::ISubScene {
 public:
  core::SubSceneType GetSceneType() const override { return core::SubSceneType::HomeHub; }
  engine::Camera* GetSceneCamera() const override { return shareData.SceneCamera.Get(); }
  int GetInstanceID() const override { return GetInstanceId(); }
  void ActivateScene() override { GetObject().SetActive(true); }
  void DeactivateScene() override { GetObject().SetActive(false); }

  // Returns the data of the home that is shown.
  const HubSceneDataFetcher& GetDataFetcher() const { return *shareData.DataFetcher; }

  void OnFirstFrame() override;
  void OnEnabled() override;
  void OnDisabled() override;
  void OnUpdate() override;
  void OnDestroyed() override { HubReset(); }

 private:
  void Show(std::shared_ptr<HubData> hubData);
  void InitData(std::shared_ptr<HubData> hubData);
  void InitModule();
  void HubReset();
  void OnReload(const EventHubReload& event);
  void OnUnlockModule(const progression::EventUnlockModule& event);
  void OnNewElement(const ui::EventHubNewElement&) { ShowNextElement(); }
  void ShowNextElement();
  void UnlockElement(HubElement& element);
  void SetLockInteract(bool isLocked);

  engine::Ref<HubSceneCamera> sceneCamera;
  std::vector<engine::Ref<HubSceneModuleBase>> sceneModuleList;   // in order of initialization
  std::vector<engine::Ref<HubSceneModuleBase>> sceneModuleOrder;  // in order of updates
  std::shared_ptr<HubData> reloadHubData;                         // received while hidden
  HubSceneShareData shareData;

  BOOST_DESCRIBE_CLASS(SubSceneHomeHub, (Component), (), (),
                       (sceneCamera, sceneModuleList, sceneModuleOrder))
};

}  // namespace racer::home
