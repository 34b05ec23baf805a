/*
 * Declares a dialog whose single member is described to Boost, so that code can find clanRecPanel
 * by its name.
 */
#pragma once

#include "core/dialog/dialog.h"
#include "social/clan/clan_rec_panel.h"
#include "social/clan/clan_screens.h"

namespace racer::social {

class ClanSearchDialog : public core::Dialog<> {
 public:
  void Show() override;

 private:
  engine::Ref<ClanRecPanel> clanRecPanel;

  BOOST_DESCRIBE_CLASS(ClanSearchDialog, (Dialog<>), (), (), (clanRecPanel))
};

}  // namespace racer::social
