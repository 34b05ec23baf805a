#pragma once

#include <functional>

#include "core/dialog/dialog.h"
#include "engine/widgets/list_view.h"
#include "net/push/awaited_answer.h"
#include "progression/player/player_head.h"

namespace racer::social {

// Avatars are identified by their URLs.
struct AvatarSelectCtx : core::DialogContext {
  std::string AvatarUrl;  // the current avatar
  std::vector<std::string> AvatarList;
  std::function<void(const std::string&avatar)> OnSelect, OnConfirm;
  // Whether the avatar is for the player's own profile; the dialog then closes when the server has
  // saved it.
  bool IsOwn = false;
};

// An avatar to choose.
class AvatarSelectDialogItem : public engine::Component {
 public:
  void Setup(const std::string& avatar, bool isSelected);
  const std::string& GetAvatar() const { return avatarUrl; }

 private:
  engine::Ref<progression::PlayerHead> HeadImage;
  engine::Ref<engine::SceneObject> Select;
  engine::Ref<engine::SceneObject> RedDot;  // null if new avatars are not marked
  std::string avatarUrl;

  BOOST_DESCRIBE_CLASS(AvatarSelectDialogItem, (Component), (), (), (HeadImage, Select, RedDot))
};

// Lets the player choose an avatar. Nothing changes until the player confirms. Dialogs for other
// images, such as clan badges, derive from it and may lack usingText.
class AvatarSelectDialog : public core::Dialog<AvatarSelectCtx> {
 public:
  // Opens the dialog for the player's own profile.
  static void ShowUserSetting();

  void Show() override;
  void ItemClick(engine::Ref<AvatarSelectDialogItem> item);
  void ConfirmBtnClick();

 private:
  void ShowRow(engine::SceneObject& row, int index);
  void Refresh();
  void Save();

  engine::Ref<engine::ListView> list;
  engine::Ref<engine::SceneObject> confirmBtn, usingText;
  std::string selectedUrl;
  net::AwaitedAnswer saving;

  BOOST_DESCRIBE_CLASS(AvatarSelectDialog, (Dialog<AvatarSelectCtx>), (ItemClick, ConfirmBtnClick),
                       (), (list, confirmBtn, usingText))
};

}  // namespace racer::social
