/*
 * Keeps a running total of relay points for the player and the rival while finishes arrive. Show
 * fills in both names before the base dialog shows itself, and OnAdded then books each finish on
 * one of the two sides.
 */
#include "modes/arena/arena_result_dialog.h"

#include "engine/text/text.h"
#include "engine/tween/tween.h"
#include "net/account/login_helper.h"
#include "race/room/battle_room_manager.h"
#include "race/units/game_core_manager.h"
#include "race/units/unit_utils.h"
#include "social/user/user_db.h"

namespace racer::modes {

RACER_COMPONENT(ArenaResultDialog);

namespace {

// Returns the first user in the room who isn't the player, or an empty string if there is none.
std::string GetRivalName() {
  for (const auto& [userId, user] : race::BattleRoomManager::Room().UserInfoMap) {
    if (!net::LoginHelper::IsSelf(userId))
      return net::LocalUser{.UserID = userId, .Nickname = user.name()}.GetDisplayName();
  }
  return {};
}

}  // namespace

void ArenaResultDialog::Show() {
  if (const auto self = social::UserDB::GetSelfUserInfo())
    selfName->SetText(self->GetDisplayName());
  competitorName->SetText(GetRivalName());
  FinishBoardDialog::Show();
}

// Returns the athlete's name instead of the player's, because each player has several athletes in
// the race.
std::string ArenaResultDialog::GetName(const response::AthleteInfo& athlete) const {
  return race::UnitUtils::UnitAthleteName(athlete);
}

std::string ArenaResultDialog::GetExtraText(const response::SingleFinishState& finish) const {
  return fmt::format("+{}", finish.relayscore());
}

void ArenaResultDialog::OnAdded(const response::SingleFinishState& finish) {
  // A unit that isn't the player's counts for the rival, so the two totals cover every finish
  // added.
  const bool isOwn = race::GameCoreManager::Instance().IsPlayerUnit(finish.entitynumber());
  std::int32_t& score = isOwn ? selfScore : competitorScore;
  engine::Text& text = isOwn ? *selfScoreText : *competitorScoreText;
  score += finish.relayscore();
  text.SetText(std::to_string(score));
  // Ends the running punch first. Otherwise two finishes within 0.3 seconds would animate the same
  // scale together.
  engine::Tween::KillAll(text, true);
  engine::Tween::PunchScale(text, engine::Vector3(0.2f), 0.3f, 6);
}

}  // namespace racer::modes
