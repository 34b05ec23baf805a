/*
 * Shows a long list with few objects. SetCount, Insert and Remove change `items`, BuildLines
 * groups these into lines, and PlaceLines gives each line its start and sizes the content. Show
 * then runs FillView, which finds the visible range, frees rows outside it, adds the lacking ones,
 * binds them and places them. Measured lengths can move lines, so this repeats a few times.
 * OnLateUpdate calls Show again when the offset or the size of the view has changed, which is how
 * scrolling brings in new rows.
 */
#include "engine/widgets/list_view.h"

#include "engine/data/templates.h"
#include "engine/scene/copy.h"
#include "engine/ui/layout.h"

namespace racer::engine {

RACER_COMPONENT(ListView);

namespace {

// Rows are bound again if binding changes which of them are visible, but at most this often.
constexpr int MaxPasses = 4;
constexpr float SnapTime = 0.333f;
constexpr float ThrowSpeed = 400;  // units per second; a slower list stops at the nearest item

}  // namespace

ScrollView& ListView::GetScroll() const {
  if (!scroll) scroll = GetComponent<ScrollView>();
  return *scroll;
}

// Runs once, as soon as there are templates. The order of `kinds` follows `templates`, so the
// index from `pickTemplate` fits both.
void ListView::Prepare() {
  if (!kinds.empty()) return;
  if (templates.empty()) {
    const auto& patterns = GetScroll().content->GetObject().GetChildren();
    templates.assign(patterns.begin(), patterns.end());
  }
  const int across = 1 - GetAxis();
  for (const Ref<SceneObject>& source : templates) {
    const RectTransform& rect = source->Require<RectTransform>();
    // Anchors that differ across the list mean that the template is stretched in that direction.
    const bool isWide = rect.GetAnchorMin()[across] != rect.GetAnchorMax()[across];
    kinds.push_back({source, rect.GetSize(), isWide, {}});
    // Hides a template that is inside the list. Other templates are shared and stay unchanged.
    if (source->GetParent()) source->SetActive(false);
  }
}

void ListView::SetCount(int count, bool keepsPlace) {
  Prepare();
  scrolling.Kill();
  // Clearing first gives all items an unknown length, so BuildLines asks for it again. With
  // `keepsPlace`, the remaining items keep the lengths they have.
  if (!keepsPlace) items.clear();
  items.resize(count);
  BuildLines();
  if (!keepsPlace) {
    GetScroll().StopMovement();
    SetOffset(0);
  } else if (GetOffset() > GetLargestOffset()) {
    SetOffset(GetLargestOffset());
  }
  Refresh();
}

void ListView::SetCountAt(int count, int item, float place, float point) {
  // While `isShowing` is set, Show only marks the list as stale. SetCount thus makes no rows at
  // offset 0, and JumpTo makes them at the target. The earlier value is restored in case `bind`
  // made this call.
  const bool wasShowing = std::exchange(isShowing, true);
  SetCount(count);
  isShowing = wasShowing;
  JumpTo(item, place, point);
}

void ListView::Insert(int at, int count, bool keepsEnd) {
  Prepare();
  const float earlier = total;
  items.insert(items.begin() + at, count, Item());
  for (Row& row : rows) {
    // Rows stay with their items: after inserting 2 items at 3, the row of item 5 belongs to item
    // 7 and keeps its object.
    if (row.item >= at) row.item += count;
  }
  BuildLines();
  // If the total grows from 1000 to 1100, the offset grows by 100 too, and the distance to the end
  // stays the same.
  if (keepsEnd) GetScroll().ShiftContent(ToStep(total - earlier));
  Refresh();
}

void ListView::Remove(int at, int count, bool keepsEnd) {
  const float earlier = total;
  items.erase(items.begin() + at, items.begin() + at + count);
  for (Row& row : rows) {
    if (row.item >= at + count) {
      row.item -= count;
    } else if (row.item >= at) {
      // No range contains -1, so FreeRows will put this row's object aside for reuse.
      row.item = -1;
    }
  }
  BuildLines();
  if (keepsEnd) GetScroll().ShiftContent(ToStep(total - earlier));
  Refresh();
}

void ListView::Refresh() {
  for (Row& row : rows) row.isStale = true;
  Show();
}

void ListView::Refresh(int item) {
  for (Row& row : rows) {
    if (row.item == item) row.isStale = isStale = true;
  }
  if (isStale) Show();
}

void ListView::BuildLines() {
  lines.clear();
  for (int i = 0; i < GetCount(); ++i) {
    Item& item = items[i];
    item.kind = pickTemplate ? pickTemplate(i) : 0;
    const Kind& kind = kinds.at(item.kind);
    // Only unknown lengths are asked for, so a length found by Measure survives later calls.
    if (item.length < 0) item.length = getLength ? getLength(i) : kind.size[GetAxis()];
    // With 3 columns, four narrow items and then a wide one give lines of 3, 1 and 1 items.
    const bool joins = !lines.empty() && lines.back().count < columns && !kind.isWide &&
                       !kinds[items[lines.back().first].kind].isWide;
    if (joins) {
      ++lines.back().count;
    } else {
      lines.push_back({i, 1});
    }
  }
  PlaceLines();
}

void ListView::PlaceLines() {
  const int axis = GetAxis();
  float start = axis == 0 ? padding.x : padding.y;
  for (Line& line : lines) {
    line.start = start;
    line.length = 0;
    for (int i = 0; i < line.count; ++i) {
      line.length = std::max(line.length, items[line.first + i].length);
    }
    start += line.length + spacing;
  }
  // Takes back the spacing after the last line. Two lines of 100 with spacing 5 and padding 10 at
  // both ends start at 10 and 115, and the total is 220 - 5 + 10 = 225.
  total = start - (lines.empty() ? 0 : spacing) + (axis == 0 ? padding.z : padding.w);
  RectTransform& content = *GetScroll().content;
  axis == 0 ? content.SetWidth(total) : content.SetHeight(total);
}

const ListView::Line& ListView::FindLine(int item) const {
  const auto next = std::partition_point(lines.begin(), lines.end(),
                                         [&](const Line& line) { return line.first <= item; });
  if (item < 0 || item >= GetCount()) throw std::out_of_range("the list has no such item");
  // The first line begins with item 0, so for a valid item `next` is at least the second line or
  // the end.
  return *(next - 1);
}

float ListView::GetStart(int item) const { return FindLine(item).start - GetOffset(); }

float ListView::GetViewLength() const { return GetScroll().GetViewport().GetSize()[GetAxis()]; }

// Compares the leading edges of view and content, left or top, in the viewport's coordinates. This
// needs the content to be a direct child of the viewport.
float ListView::GetOffset() const {
  const RectTransform& content = *GetScroll().content;
  const Rect view = GetScroll().GetViewport().GetLocalRect(), all = content.GetLocalRect();
  const Vector3 place = content.GetLocalPosition();
  return GetAxis() == 0 ? view.x - (place.x + all.x)
                        : place.y + all.y + all.height - (view.y + view.height);
}

// Going forward moves the content to the left or, as y points upward, up.
Vector2 ListView::ToStep(float offset) const {
  return GetAxis() == 0 ? Vector2(-offset, 0) : Vector2(0, offset);
}

void ListView::SetOffset(float offset) {
  RectTransform& content = *GetScroll().content;
  content.SetAnchoredPosition(content.GetAnchoredPosition() + ToStep(offset - GetOffset()));
}

float ListView::FindOffset(int item, float place, float point) const {
  const Line& line = FindLine(item);
  // For a line at 500 with length 100 and a view of 400, centring with both fractions 0.5 gives
  // 500 + 50 - 200 = 350.
  const float offset = line.start + line.length * point - GetViewLength() * place;
  return std::clamp(offset, 0.0f, GetLargestOffset());
}

void ListView::JumpTo(int item, float place, float point) {
  scrolling.Kill();
  GetScroll().StopMovement();
  // Repeats the jump, because rows that are measured on the way may move the target.
  for (int pass = 0; pass < MaxPasses; ++pass) {
    const float offset = FindOffset(item, place, point);
    // The first pass calls Show even if the offset already fits, because the rows there may not be
    // measured yet.
    if (pass > 0 && std::abs(offset - GetOffset()) < 0.5f) return;
    SetOffset(offset);
    Show();
  }
}

Tween ListView::ScrollTo(int item, float seconds, float place, float point) {
  scrolling.Kill();
  GetScroll().StopMovement();
  // A step from 0.5 to 0.75 covers 0.25 / 0.5, half of what is left, and the step to 1 covers the
  // rest. Rows are not updated here; OnLateUpdate notices the new offset.
  const auto step = [=, this, last = 0.0f](float way) mutable {
    // Items may be removed during the scroll, and FindLine would throw.
    if (item >= GetCount()) return;
    // Moves by a share of the remaining distance, because the target may move.
    const float share = last < 1 ? (way - last) / (1 - last) : 1;
    last = way;
    SetOffset(GetOffset() + (FindOffset(item, place, point) - GetOffset()) * share);
  };
  return scrolling = Tween::Run(*this, 0.0f, 1.0f, seconds, step);
}

std::span<const ListView::Row> ListView::GetRows() const {
  if (rows.empty() || seen.first > seen.second) return {};
  // `rows` has no gaps but may reach beyond the visible items. If 5 to 9 are seen and the rows
  // begin with 4, the span skips one row and has five.
  return std::span(rows).subspan(seen.first - rows.front().item, seen.second - seen.first + 1);
}

SceneObject* ListView::FindRow(int item) const {
  for (const Row& row : GetRows()) {
    if (row.item == item) return row.object.Get();
  }
  return nullptr;
}

void ListView::OnEnabled() {
  // Show does nothing while the list is inactive, so changes made in that time appear now.
  if (!kinds.empty()) Show();
}

void ListView::OnLateUpdate() {
  if (kinds.empty() && bind) Prepare();  // hides the templates until there are items
  if (kinds.empty()) return;
  UpdateDrag();
  if (isStale || GetOffset() != shownOffset || GetScroll().GetViewport().GetSize() != shownSize) {
    Show();
  }
}

void ListView::Show() {
  // Set before the check below, so that a call that returns early is made up for in OnLateUpdate.
  isStale = true;
  // If `bind` changes the list, the change is shown in the next frame.
  if (isShowing || !IsActiveAndEnabled()) return;
  isShowing = true;
  // Cleared before the rows are bound, so that a change made by `bind` can set it again.
  isStale = false;
  Guard("list", [&] { FillView(); });
  isShowing = false;
  // Read only now, because FillView may shift the content. An older offset would cause another
  // Show in the next frame.
  shownOffset = GetOffset();
  shownSize = GetScroll().GetViewport().GetSize();
}

void ListView::FillView() {
  for (int pass = 0; pass < MaxPasses; ++pass) {
    seen = FindVisible();
    const auto [first, last] = KeepCount(seen);
    FreeRows(first, last);
    // Keeps the first existing row where it is, whatever the new rows measure.
    const int anchor = rows.empty() ? -1 : rows.front().item;
    const float place = anchor < 0 ? 0 : GetStart(anchor);
    AddRows(first, last);
    // Rows get their size across the list before BindRows measures them, as the preferred length
    // can depend on it.
    for (const Row& row : rows) PlaceRow(row);
    if (!BindRows()) break;
    PlaceLines();
    if (anchor >= 0 && anchor < GetCount()) {
      // If longer rows above push the anchor from -30 to 10, the content shifts by 40 and the
      // anchor is back at -30.
      GetScroll().ShiftContent(ToStep(GetStart(anchor) - place));
    }
    for (const Row& row : rows) PlaceRow(row);
  }
  DeactivateUnusedRows();
}

// Returns the first and last visible item; if there is none, the last is smaller than the first.
std::pair<int, int> ListView::FindVisible() const {
  const float start = GetOffset(), end = start + GetViewLength();
  // Lines are sorted by their start, which allows a binary search. Lines that only touch the view
  // don't count: for a view from 100 to 300, one that ends at 100 and one that starts at 300 are
  // left out.
  const auto first = std::partition_point(lines.begin(), lines.end(), [&](const Line& line) {
    return line.start + line.length <= start;
  });
  const auto behind =
      std::partition_point(first, lines.end(), [&](const Line& line) { return line.start < end; });
  if (first == behind) return {0, -1};
  return {first->first, (behind - 1)->first + (behind - 1)->count - 1};
}

// Extends the visible range to a constant number of rows. While scrolling, the number of visible
// rows varies by one. Without this, rows would be activated and deactivated all the time.
std::pair<int, int> ListView::KeepCount(std::pair<int, int> visible) {
  if (visible.first > visible.second) return visible;
  maxRows = std::max(maxRows, visible.second - visible.first + 1);
  // With 20 items and `maxRows` 6, the visible range 5 to 9 becomes 5 to 10. At the end of the
  // list the extra row comes first: 15 to 19 becomes 14 to 19.
  const int last = std::min(std::max(visible.second, visible.first + maxRows - 1), GetCount() - 1);
  return {std::clamp(last - maxRows + 1, 0, visible.first), last};
}

void ListView::FreeRows(int first, int last) {
  std::erase_if(rows, [&](Row& row) {
    // The range is checked before `items` is indexed, since a row may have item -1. A row also
    // goes if its item now uses another template.
    const bool stays =
        row.object && row.item >= first && row.item <= last && items[row.item].kind == row.kind;
    if (!stays && row.object) kinds[row.kind].free.push_back(std::move(row.object));
    return !stays;
  });
}

void ListView::AddRows(int first, int last) {
  for (int item = first; item <= last; ++item) {
    // Relies on FreeRows, which leaves only rows within the range, in order. For the range 3 to 6
    // with rows 4 and 5, item 3 goes in at index 0 and item 6 at index 3.
    const std::size_t index = item - first;
    if (index < rows.size() && rows[index].item == item) continue;
    const int kind = items[item].kind;
    rows.insert(rows.begin() + index, Row{item, kind, &MakeRow(kinds[kind])});
  }
}

SceneObject& ListView::MakeRow(Kind& kind) {
  // Takes the row freed last, which may still be active, and skips references whose object is
  // gone.
  while (!kind.free.empty()) {
    const Ref<SceneObject> row = std::move(kind.free.back());
    kind.free.pop_back();
    if (!row) continue;
    row->SetActive(true);
    return *row;
  }
  SceneObject& row = Instantiate(*kind.source, &GetScroll().content->GetObject());
  row.SetActive(true);
  rowMade.Raise(row);
  return row;
}

// Binds the rows that are not up to date. Returns true if the length of a row has changed.
bool ListView::BindRows() {
  bool isMoved = false;
  for (std::size_t i = 0; i < rows.size(); ++i) {
    // Cleared before `bind`, so that a Refresh of this item from within `bind` is not lost.
    if (!std::exchange(rows[i].isStale, false)) continue;
    const Ref<SceneObject> object = rows[i].object;
    // Copied, because `bind` may insert or remove items and so renumber the rows. It may also
    // shorten the list, hence the check against GetCount below.
    const int item = rows[i].item;
    Guard("list row", [&] {
      if (bind) bind(*object, item);
    });
    if (measures && object && item < GetCount() && Measure(*object, item)) isMoved = true;
  }
  return isMoved;
}

bool ListView::Measure(SceneObject& row, int item) {
  RebuildLayout(*row.GetRect());
  const Axis axis = GetAxis() == 0 ? Axis::Horizontal : Axis::Vertical;
  const float length = GetLayoutSize(*row.GetRect(), axis).preferred;
  // Differences below half a unit are ignored, as each reported change costs another pass.
  if (length <= 0 || std::abs(length - items[item].length) < 0.5f) return false;
  items[item].length = length;
  return true;
}

void ListView::PlaceRow(const Row& row) const {
  if (!row.object || row.item < 0 || row.item >= GetCount()) return;
  const int axis = GetAxis(), across = 1 - axis;
  const Kind& kind = kinds[row.kind];
  const Line& line = FindLine(row.item);
  const float before = across == 0 ? padding.x : padding.y;
  const float room =
      GetScroll().content->GetSize()[across] - before - (across == 0 ? padding.z : padding.w);
  Vector2 start, size = kind.size;
  start[axis] = line.start;
  start[across] = before;
  size[axis] = items[row.item].length;
  if (kind.isWide) {
    size[across] = room;
  } else {
    const float step = kind.size[across] + spacing;
    // Centres a full set of columns, so an incomplete line keeps to the same columns. With room
    // 340, two cells of 100 and spacing 20, cells start at 60 and 180 and leave 60 on the right.
    start[across] += (room - step * columns + spacing) / 2 + step * (row.item - line.first);
  }
  RectTransform& rect = *row.object->GetRect();
  const Vector2 pivot = rect.GetPivot();
  rect.SetAnchors({0, 1}, {0, 1});
  rect.SetSizeDelta(size);
  // Measured from the content's top left corner to the pivot. A start of (10, 20), size (100, 40)
  // and central pivot give (60, -40).
  rect.SetAnchoredPosition({start.x + pivot.x * size.x, -start.y - (1 - pivot.y) * size.y});
}

void ListView::DeactivateUnusedRows() {
  for (Kind& kind : kinds) {
    // FreeRows adds at the end and MakeRow takes from there, so the walk can stop at the first
    // inactive row.
    for (auto row = kind.free.rbegin(); row != kind.free.rend() && *row && (*row)->IsActive();
         ++row) {
      (*row)->SetActive(false);
    }
  }
}

void ListView::UpdateDrag() {
  const bool isDragging = GetScroll().IsDragging();
  if (isDragging) {
    // Remembers where the drag began, because a flick in Snap counts from there.
    if (!wasDragging) page = FindCentral();
    scrolling.Kill();
  } else if (wasDragging && snaps) {
    Snap();
  }
  wasDragging = isDragging;
}

int ListView::FindCentral() const {
  const float middle = GetOffset() + GetViewLength() / 2;
  int central = 0;
  float nearest = std::numeric_limits<float>::max();
  for (const Row& row : rows) {
    const Line& line = FindLine(row.item);
    const float distance = std::abs(line.start + line.length / 2 - middle);
    if (distance < nearest) {
      nearest = distance;
      central = row.item;
    }
  }
  return central;
}

void ListView::Snap() {
  if (items.empty()) return;
  const Vector2 velocity = GetScroll().GetVelocity();
  // The content moves left when the list goes forward, so x changes its sign; positive now means
  // forward on both axes.
  const float speed = GetAxis() == 0 ? -velocity.x : velocity.y;
  const bool isThrown = std::abs(speed) > ThrowSpeed;
  // A flick from item 3 leads to 2 or 4, however far the finger moved. A slower release takes the
  // item nearest to the middle.
  const int next = isThrown ? page + (speed > 0 ? 1 : -1) : FindCentral();
  const int target = std::clamp(next, 0, GetCount() - 1);
  ScrollTo(target, SnapTime, 0.5f, 0.5f);
  // Raised as the scroll starts, not when it arrives.
  if (target != page) turned.Raise(target);
}

}  // namespace racer::engine
