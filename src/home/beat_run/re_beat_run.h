#pragma once

#include "ui/redirect/redirect_manager.h"

namespace racer::home {

// Opens the menu of the beat run from tasks, mail and the events page, if that activity is running.
class ReBeatRun : public ui::RedirectBase {
 public:
  bool HasContent(const std::string& text) const override;
  void DoRedirect(const std::string& text) override;
  void DoRedirect(const ui::IRedirectData* data) override;
};

}  // namespace racer::home
