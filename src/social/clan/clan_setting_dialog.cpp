/*
 * Edits a clan's card and joining rule, and sends the result as one request. Show fills the form
 * from dialogContext.GroupInfo, which then serves as the baseline for finding edits. The bubble
 * only changes verificationValue on this screen. OnConfirmClick merges the edits into the latest
 * stored clan and closes the dialog once the database shows a change.
 */
#include "social/clan/clan_setting_dialog.h"

#include "core/dialog/tips_dialog.h"
#include "engine/data/localisation.h"
#include "net/db/db.h"
#include "social/base/event_name_const.h"
#include "social/base/social_controller.h"
#include "social/clan/clan_handler.h"
#include "social/groups/group_db.h"

namespace racer::social {

using core::TipsDialog;
using engine::Localise;

RACER_COMPONENT(BubbleTextItem);
RACER_COMPONENT(ClanSettingBubble);
RACER_COMPONENT(ClanSettingDialog);

namespace {

// The tuple holds references, so the clan must outlive it. A field added to the merge in
// OnConfirmClick belongs here too, or its change would not be noticed as saved.
auto GetCard(const LocalGroup& clan) {
  return std::tie(clan.GroupName, clan.Introduction, clan.FaceURL, clan.Lang,
                  clan.NeedVerification);
}

}  // namespace

void BubbleTextItem::Setup(const std::string& words, bool isChosen, bool hasLine,
                           std::function<void()> clickAction) {
  text->SetText(words);
  mark->SetActive(isChosen);
  line->SetActive(hasLine);
  onClick = std::move(clickAction);
}

void BubbleTextItem::OnClick() {
  if (onClick) onClick();
}

void ClanSettingBubble::ShowBubble(const engine::RectTransform& at, std::int32_t chosen,
                                   std::function<void(std::int32_t option)> onSelected) {
  const auto& options = ClanManager::GetConfig().ClanVerifyOption;
  if (!itemPool) itemPool.emplace(itemPre);
  const auto items = itemPool->InstantiateAll(static_cast<int>(options.size()), *itemParent);
  for (std::size_t i = 0; i < items.size(); ++i) {
    const std::int32_t option = options[i].Option;
    // Each row keeps its own copy of onSelected, because the click comes after this call has
    // returned. Row 0 gets no line, so three options show two lines.
    items[i]->Setup(ClanManager::GetVerifyText(option), option == chosen, i > 0,
                    [this, option, onSelected] {
                      onSelected(option);
                      HideTips();
                    });
  }
  const engine::Rect area = at.GetLocalRect();
  ShowTips(at.ToWorld({area.Center().x, area.y + area.height, 0}));
}

void ClanSettingDialog::Show() {
  Dialog::Show();
  LocalGroup& clan = dialogContext.GroupInfo;
  membershipGuard.Begin(clan.GroupID, [this] { Close(); });
  form->Setup(clan.GroupName, clan.Introduction, clan.FaceURL, clan.Lang);
  // The form shortens long texts, which other clients may allow. This is not an edit.
  clan.GroupName = form->GetName();
  // Without these two assignments, OnConfirmClick would take the shortened text for an edit and
  // send it over the full one.
  clan.Introduction = form->GetIntroduction();
  RefreshVerifyText(clan.NeedVerification);
}

void ClanSettingDialog::RefreshVerifyText(std::int32_t option) {
  verificationValue = option;
  verificationText->SetText(ClanManager::GetVerifyText(option));
}

void ClanSettingDialog::OnSelectVerification() {
  bubble->ShowBubble(*verificationBtn, verificationValue,
                     [this](std::int32_t option) { RefreshVerifyText(option); });
}

void ClanSettingDialog::OnConfirmClick() {
  if (const char* fault = form->GetInputError()) return TipsDialog::ShowDialog(Localise(fault));
  // Fields that the player has not edited keep their current values, which another member may have
  // changed.
  const LocalGroup& before = dialogContext.GroupInfo;
  // `before` is what the form started from, `now` is the latest stored state. If the name was
  // "Red", another member has made it "Blue", and the player edits only the introduction, then
  // `wanted` has "Blue" with the new introduction.
  const LocalGroup now = GroupDB::GetJoinedGroup(before.GroupID).value_or(before);
  LocalGroup wanted = now;
  const auto choose = [&](const auto& chosen, auto LocalGroup::*part) {
    if (chosen != before.*part) wanted.*part = chosen;
  };
  choose(form->GetName(), &LocalGroup::GroupName);
  choose(form->GetIntroduction(), &LocalGroup::Introduction);
  choose(form->GetBadge(), &LocalGroup::FaceURL);
  choose(form->GetLanguage(), &LocalGroup::Lang);
  choose(verificationValue, &LocalGroup::NeedVerification);
  pb::GroupInfoForSet clan;
  clan.set_groupid(wanted.GroupID);
  clan.set_groupname(wanted.GroupName);
  clan.set_introduction(wanted.Introduction);
  clan.set_faceurl(wanted.FaceURL);
  clan.set_lang(wanted.Lang);
  clan.mutable_needverification()->set_value(wanted.NeedVerification);
  saving.Order(
      *this, EventNameConst::GroupInfoSet,
      [&] { return core::Context::Services<SocialController>().group.SetGroupInfo(clan); },
      // Any change counts as success, because the server may have masked a word.
      net::DB::Watch([now, wanted] {
        // If nothing was edited, `wanted` equals `now` and the first comparison is enough. If a
        // name is saved in masked form, it differs from `wanted` but also from `now`, so the
        // second one holds.
        const auto saved = GroupDB::GetJoinedGroup(now.GroupID);
        return saved && (GetCard(*saved) == GetCard(wanted) || GetCard(*saved) != GetCard(now));
      }),
      [this](bool isDone) {
        if (!isDone) return;
        TipsDialog::ShowDialog(Localise("tip_setting_successfully"));
        Close();
      });
}

}  // namespace racer::social
