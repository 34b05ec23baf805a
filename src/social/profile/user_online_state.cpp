/*
 * Shows a player's online state as UserStateMgr reports it, and redraws when an update for that
 * player arrives. The view is subscribed only while it is enabled, so OnEnabled also redraws at
 * once to catch up on changes missed in between.
 */
#include "social/profile/user_online_state.h"

#include "core/events/event_bus.h"
#include "core/services/context.h"

namespace racer::social {

using engine::Bind;

RACER_COMPONENT(UserOnlineState);

void UserOnlineState::OnEnabled() {
  core::Bus().Subscribe(Bind<&UserOnlineState::OnStateUpdate>(this));
  SetStateView();
}

void UserOnlineState::OnDisabled() {
  core::Bus().Unsubscribe(Bind<&UserOnlineState::OnStateUpdate>(this));
}

void UserOnlineState::Setup(const std::string& userId) {
  UserId = userId;
  SetStateView();
}

void UserOnlineState::OnStateUpdate(const EventUserStateUpdate& update) {
  if (update.UserId == UserId) SetStateView();
}

void UserOnlineState::SetStateView() {
  const auto* const states = core::Context::FindService<UserStateMgr>();
  // Without the service, the state counts as unknown.
  const UserStateType state = states ? states->GetUserState(UserId) : UserStateType::Unknown;
  const bool isKnown = state != UserStateType::Unknown;
  // The bool becomes alpha 1 or 0, so an unknown state is transparent.
  canvasGroup->SetAlpha(isKnown);
  canvasGroup->blocksTouches = isKnown;
  if (layout) layout->SetIgnoresLayout(!isKnown);
  online->SetActive(state == UserStateType::OnLine);
  offline->SetActive(state == UserStateType::OffLine);
}

}  // namespace racer::social
