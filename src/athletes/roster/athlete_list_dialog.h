#pragma once

#include "core/dialog/dialog.h"

namespace racer::athletes {

class AthleteListPanel;

// The roster, a tab of the home.
class AthleteListDialog : public core::Dialog<> {
 public:
  void Show() override;

 private:
  void ChangeDetail(std::int32_t athleteId);

  engine::Ref<AthleteListPanel> athleteListPanel;

  BOOST_DESCRIBE_CLASS(AthleteListDialog, (Dialog<>), (), (), (athleteListPanel))
};

}  // namespace racer::athletes
