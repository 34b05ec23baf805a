#pragma once

#include <span>

#include "engine/tween/tween.h"
#include "engine/widgets/scroll_view.h"

namespace racer::engine {

// A long list or grid in a scroll view. Only the rows on screen exist; they are reused for other
// items as the list scrolls. Put it on the scroll view's object:
//   <Shape/><Mask/><ScrollView/><ListView spacing="14"/>
//   <Object name="content" rect="top-stretch 100"><Use template="friend_row" name="row"/></Object>
// and in code:
//   list->bind = Bind<&FriendsPanel::ShowFriend>(this);  // void (SceneObject& row, int item)
//   list->SetCount(std::ssize(friends));
class ListView : public Component {
 public:
  static constexpr int executionOrder = 1;  // runs after the scroll view, which moves the content

  // The objects that rows are copied from. By default, the children of the content. If a template
  // is stretched across the list, its rows have a line to themselves even in a grid, for headers.
  std::vector<Ref<SceneObject>> templates;
  Vector4 padding{0};  // left, top, right, bottom
  float spacing = 0;
  int columns = 1;        // cells side by side
  bool measures = false;  // rows get the length that their layout prefers after `bind`
  bool snaps = false;     // stops with an item in the middle; a flick moves by one item

  Delegate<void(SceneObject& row, int item)> bind;
  Delegate<int(int item)> pickTemplate;  // index in `templates`; 0 if not set
  Delegate<float(int item)> getLength;   // optional; by default, the template's length
  Event<SceneObject&> rowMade;           // raised once for each new object, before `bind`
  TemplateEvent<int> turned;             // raised when it snaps to another item

  int GetCount() const { return static_cast<int>(items.size()); }
  // Replaces and binds all items. Returns to the start of the list unless `keepsPlace` is set.
  void SetCount(int count, bool keepsPlace = false);
  // Does what SetCount and JumpTo do, but does not create the rows at the start of the list.
  void SetCountAt(int count, int item, float place = 0, float point = 0);
  // Rows on screen keep their distance to the start of the list or, if `keepsEnd` is true, to its
  // end.
  void Insert(int at, int count, bool keepsEnd = false);
  void Append(int count, bool keepsEnd = false) { Insert(GetCount(), count, keepsEnd); }
  void Remove(int at, int count, bool keepsEnd = false);
  // Binds and measures the rows on screen again.
  void Refresh();
  void Refresh(int item);

  struct Row {
    int item = -1, kind = 0;
    Ref<SceneObject> object;
    bool isStale = true;
  };
  // Returns the rows on screen, in the order of their items.
  std::span<const Row> GetRows() const;
  SceneObject* FindRow(int item) const;  // null when it is not on screen
  int GetFirstVisible() const { return seen.first > seen.second ? -1 : seen.first; }
  int GetLastVisible() const { return seen.second; }
  // Returns the distance from the start of the view to the start of an item, which need not be on
  // screen.
  float GetStart(int item) const;
  float GetLength(int item) const { return items.at(item).length; }

  // Scrolls so that `point` of the item is at `place` in the view, as far as the ends of the list
  // allow. Both are fractions: 0 is the start, 1 the end.
  void JumpTo(int item, float place = 0, float point = 0);
  Tween ScrollTo(int item, float seconds, float place = 0, float point = 0);
  bool IsScrolling() const { return static_cast<bool>(scrolling); }
  ScrollView& GetScroll() const;

  void OnEnabled() override;
  void OnLateUpdate() override;

 private:
  struct Kind {
    Ref<SceneObject> source;
    Vector2 size{0};
    bool isWide = false;
    std::vector<Ref<SceneObject>> free;  // unused; the last ones may still be active
  };
  struct Item {
    float length = -1;  // below 0 if not known yet
    int kind = 0;
  };
  struct Line {
    int first, count;
    float start = 0, length = 0;
  };

  void Prepare();
  int GetAxis() const { return GetScroll().vertical ? 1 : 0; }
  void BuildLines();
  void PlaceLines();
  const Line& FindLine(int item) const;

  float GetViewLength() const;
  // Returns how far the list is scrolled from its start.
  float GetOffset() const;
  float GetLargestOffset() const { return std::max(total - GetViewLength(), 0.0f); }
  Vector2 ToStep(float offset) const;
  void SetOffset(float offset);
  float FindOffset(int item, float place, float point) const;

  void Show();
  void FillView();
  std::pair<int, int> FindVisible() const;
  std::pair<int, int> KeepCount(std::pair<int, int> visible);
  void FreeRows(int first, int last);
  void AddRows(int first, int last);
  SceneObject& MakeRow(Kind& kind);
  bool BindRows();
  bool Measure(SceneObject& row, int item);
  void PlaceRow(const Row& row) const;
  void DeactivateUnusedRows();

  void UpdateDrag();
  void Snap();
  int FindCentral() const;

  mutable Ref<ScrollView> scroll;
  std::vector<Kind> kinds;
  std::vector<Item> items;
  std::vector<Line> lines;
  std::vector<Row> rows;  // the rows on screen and perhaps one more
  std::pair<int, int> seen{0, -1};
  int maxRows = 0;
  float total = 0;
  Vector2 shownSize{0};
  float shownOffset = 0;
  bool isStale = false, isShowing = false;
  bool wasDragging = false;
  int page = 0;
  Tween scrolling;

  BOOST_DESCRIBE_CLASS(ListView, (Component),
                       (templates, padding, spacing, columns, measures, snaps, turned), (), ())
};

}  // namespace racer::engine
