#pragma once

#include <functional>
#include <memory>

#include "engine/scene/scene_object.h"
#include "engine/tween/tween.h"

namespace racer::engine {
class ListView;
}

namespace racer::ui {

// The opening animation of a list, shared with its rows. The first rows slide in from the side one
// after another. Rows that are added later appear at once.
struct RankAnimCtx {
  bool UseListAnim = true;
  float StartX = 0;
  float ListAnimDuration = 0;  // seconds
  float everyDelayDuration = 0, nextDelayTime = 0;

  // A row gets its delay from GetAddDelayTime, and calls ReturnDelayTime once when the delay is
  // over.
  float GetAddDelayTime();
  void ReturnDelayTime();
};

// Base class of the rows of all rankings, with their opening animation.
class RankRow : public engine::Component {
 public:
  void Enter(std::shared_ptr<RankAnimCtx> ctx, bool isNew);

  void OnDestroyed() override { listAnim.Kill(); }

 private:
  void ResetAnim();
  void PlayAnim();
  void EndDelay();

  engine::Ref<engine::RectTransform> sliding;  // contains all visible parts of the row
  std::shared_ptr<RankAnimCtx> rankAnimCtx;
  engine::Tween listAnim;
  bool isDelayed = false;

  BOOST_DESCRIBE_CLASS(RankRow, (Component), (), (), (sliding))
};

// Base class of rows that show a T.
template <class T>
class RankOSAViewBase : public RankRow {
 public:
  virtual void Setup(const T& data) = 0;

 private:
  BOOST_DESCRIBE_CLASS(RankOSAViewBase, (RankRow), (), (), ())
};

// The list of a ranking. Template: ranks/list.
class RankOSAPanel : public engine::Component {
 public:
  using ShowRow = std::function<void(engine::SceneObject& row, int item)>;

  // If there are more rows than before, they are appended and the scroll position is kept.
  void SetItems(int count, ShowRow show);

  void OnCreated() override;

 private:
  void InitCtx();
  void BindRow(engine::SceneObject& row, int item);

  engine::Ref<engine::ListView> list;
  bool useListAnim = true;
  float ListAnimDuration = 0.35f, everyDelayDuration = 0.06f;  // seconds

  ShowRow showRow;
  std::shared_ptr<RankAnimCtx> rankAnimCtx;
  int showedIndex = -1;  // the highest index of a row that was ever shown

  BOOST_DESCRIBE_CLASS(RankOSAPanel, (Component), (), (),
                       (list, useListAnim, ListAnimDuration, everyDelayDuration))
};

}  // namespace racer::ui
