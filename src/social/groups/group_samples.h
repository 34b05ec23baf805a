#pragma once

#include "engine/scene/scene.h"
#include "engine/tween/tween.h"
#include "social/groups/local_group.h"

// What the samples of clans and teams have in common.
namespace racer::social {

// The player's clan and team, as the server would tell them. In the clan he has that role, and
// people ask to join it.
struct SampleGroups {
  static constexpr const char *ClanId = "800102", *TeamId = "700118";

  static LocalGroup JoinClan(std::int32_t ownRole);
  static void JoinTeam();
  static void MeetFriends();
};

template <class T>
T* FindView() {
  for (const engine::SceneObject* root : engine::Scene::Instance().GetRoots()) {
    if (T* const view = root->GetComponentInChildren<T>()) return view;
  }
  return nullptr;
}
// What somebody does when the view has been there for a moment.
template <class T>
void Later(void (*action)(T& view)) {
  constexpr float Moment = 0.5f;
  DelayedCall(engine::Scene::Instance().GetRoots().front()->GetTransform(), Moment, [action] {
    if (T* const view = FindView<T>()) action(*view);
  });
}

}  // namespace racer::social
