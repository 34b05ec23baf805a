#pragma once

#include "engine/widgets/list_view.h"

namespace racer::ui {

// Lets the rows of a list that was empty pop up one after another. Place it in the list:
//   <Use template="kit/list"><ListEntrance/><Use template="social/friend_row" name="row"/></Use>
class ListEntrance : public engine::Component {
 public:
  static constexpr int executionOrder = engine::ListView::executionOrder + 1;

  void OnLateUpdate() override;

 private:
  engine::Ref<engine::ListView> list;
  bool isWaiting = true;

  BOOST_DESCRIBE_CLASS(ListEntrance, (Component), (), (), ())
};

}  // namespace racer::ui
