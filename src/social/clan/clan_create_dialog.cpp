/*
 * Fills the form with a random badge and the player's language, checks the input and the price on
 * a click, and then sends the request to found the clan. The click handler does not close the
 * dialog itself. That happens when the event for a joined group reports a clan.
 */
#include "social/clan/clan_create_dialog.h"

#include "core/dialog/tips_dialog.h"
#include "economy/resources/currency_manager.h"
#include "economy/resources/goods_price.h"
#include "engine/data/localisation.h"
#include "engine/math/random.h"
#include "net/db/db.h"
#include "social/base/event_name_const.h"
#include "social/base/social_controller.h"
#include "social/clan/clan_handler.h"

namespace racer::social {

RACER_COMPONENT(ClanCreateDialog);

namespace {

// Leaves out country badges, which players must choose themselves.
std::string GetRandomAvatar() {
  std::vector<std::string> badges;
  for (const net::AvatarData& badge : ClanManager::GetConfig().ClanAvatar) {
    if (badge.AvatarType != net::AvatarType::Country) badges.push_back(badge.Avatar);
  }
  // Without a suitable badge there is no index to pick, so the form starts with an empty badge.
  return badges.empty()
             ? ""
             : badges[engine::Random::Shared().Range(0, static_cast<int>(badges.size()))];
}

}  // namespace

void ClanCreateDialog::Show() {
  Dialog::Show();
  form->Setup("", "", GetRandomAvatar(),
              std::string(engine::Localisation::Instance().GetLanguage().code));
  const auto& costs = ClanManager::GetConfig().CreateClanSpend;
  costs.empty() ? costTips->Setup(economy::GoodsPrice()) : costTips->Setup(costs);
  core::Context::Services<SocialController>().group.listener.OnJoinedGroupAdded +=
      engine::Bind<&ClanCreateDialog::OnJoinedGroupAdded>(this);
}

void ClanCreateDialog::OnJoinedGroupAdded(const LocalGroup& group) {
  // The event covers groups in general, so a group of another type must not close the dialog.
  if (group.Is(GroupType::Clan)) Close();
}

void ClanCreateDialog::OnCreateClick() {
  // Only the first fault is shown: an empty name, then the form's own checks, then the price. The
  // empty name is tested here because GetInputError would report it with the general text about
  // names.
  const char* fault = form->GetName().empty() ? "label_chat_type" : form->GetInputError();
  if (!fault && !economy::ResHandler::ResEnough(ClanManager::GetConfig().CreateClanSpend)) {
    fault = "tip_no_resource";
  }
  if (fault) return core::TipsDialog::ShowDialog(engine::Localise(fault));
  pb::GroupInfo clan;
  clan.set_groupname(form->GetName());
  clan.set_introduction(form->GetIntroduction());
  clan.set_faceurl(form->GetBadge());
  clan.set_lang(form->GetLanguage());
  clan.set_grouptype(static_cast<std::int32_t>(GroupType::Clan));
  founding.Order(
      *this, EventNameConst::GroupCreate,
      [&] { return core::Context::Services<SocialController>().group.CreateGroup(clan); },
      net::DB::Watch(&ClanHandler::IsInClan));
}

}  // namespace racer::social
