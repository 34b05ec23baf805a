#pragma once

#include "ui/redirect/redirect_manager.h"

namespace racer::home {

// The way into the beat run from tasks, letters and the events: the menu, if it is the activity
// that runs.
class ReBeatRun : public ui::RedirectBase {
 public:
  bool Invites(const std::string& text) const override;
  void DoRedirect(const std::string& text) override;
  void DoRedirect(const ui::IRedirectData* data) override;
};

}  // namespace racer::home
