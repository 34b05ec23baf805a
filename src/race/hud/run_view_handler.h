#pragma once

#include <vector>

#include "engine/scene/scene_object.h"
#include "race/hud/i_run_view.h"

namespace racer::race {

// Shows and hides the parts of the HUD that the room's rules name. Leaves the other parts
// unchanged.
class RunViewHandler : public engine::Component {
 public:
  void InitView();
  void ShowView();
  void HideView();
  void DisposeView();

  void OnDestroyed() override { DisposeView(); }

 private:
  std::vector<IRunView*> GetNamedViews() const;

  std::vector<engine::Ref<IRunView>> runViewArray;

  BOOST_DESCRIBE_CLASS(RunViewHandler, (Component), (), (), (runViewArray))
};

}  // namespace racer::race
