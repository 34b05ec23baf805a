/*
 * Declares the list row that shows one mail and reports clicks on it. Setup takes the mail and a
 * callback, and OnClickEvent later passes the stored mail to that callback.
 */
#pragma once

#include <functional>

#include "engine/text/icon.h"
#include "engine/text/text.h"
#include "engine/ui/canvas_group.h"
#include "social/mail/local_mail_model.h"

namespace racer::social {

// A mail in the list of the mail box. Template: Mail/MailItem.
class MailItem : public engine::Component {
 public:
  using ClickEvent = std::function<void(const LocalMailModel&)>;

  void Setup(LocalMailModel mail, ClickEvent clicked);
  void OnClickEvent();

 private:
  void ShowTimes();

  engine::Ref<engine::CanvasGroup> itemCanvasGroup;
  engine::Ref<engine::Icon> mailImg;
  std::vector<std::string> mailSprites;  // icons of unread and read mail
  engine::Ref<engine::Text> titleText, expireTimeText, sendTimeText;
  engine::Ref<engine::SceneObject> claimedObj, redDot;
  // The row's own copy, so a click reports the mail as it was at the last Setup.
  LocalMailModel viewModel;
  // May be empty, in which case a click does nothing.
  ClickEvent onClickEvent;

  BOOST_DESCRIBE_CLASS(MailItem, (Component), (OnClickEvent), (),
                       (itemCanvasGroup, mailImg, mailSprites, titleText, expireTimeText,
                        sendTimeText, claimedObj, redDot))
};

}  // namespace racer::social
