/*
 * Checks where the elements of a screen end up in windows of different sizes and languages, with a
 * null host in place of a real window. One test compares a resized screen with one that was opened
 * at the final size, using Measure to list the places and FindDifference to compare them. The
 * others look for overlaps between labels, and between a guide and the card below it. Areas are
 * converted to world coordinates first, so that elements with different parents can be compared.
 */
#include <gtest/gtest.h>

#include "app/showroom.h"
#include "athletes/widgets/athlete_select_info.h"
#include "core/dialog/dialog.h"
#include "core/dialog/samples.h"
#include "engine/host/resizable_host.h"
#include "engine/render/camera.h"
#include "engine/scene/rect_transform.h"

namespace racer::app {
namespace {

using engine::RectTransform;
using engine::SceneObject;
using engine::Vector2;

// Converts two opposite corners, which describes an element fully as long as it is not rotated.
engine::Rect GetArea(const RectTransform& rect) {
  const engine::Rect area = rect.GetLocalRect();
  const Vector2 low(rect.ToWorld({area.x, area.y, 0})),
      high(rect.ToWorld({area.x + area.width, area.y + area.height, 0}));
  return {low.x, low.y, high.x - low.x, high.y - low.y};
}

// The area of each element that a player sees, by its path.
using Places = std::map<std::string, engine::Rect>;

void AddPlaces(const SceneObject& object, const std::string& path, Places& places) {
  for (std::size_t i = 0; i < object.GetChildren().size(); ++i) {
    const SceneObject& child = *object.GetChildren()[i];
    // Skips names and lists, which differ each time, and rays, which rotate.
    const bool isSteady =
        child.GetName() != "rays" && child.GetName().find("(Clone)") == std::string::npos;
    // Leaves out the whole subtree, so children of an inactive element do not count as visible.
    if (!child.IsActive() || !isSteady) continue;
    const std::string own = fmt::format("{}/{}", path, child.GetName());
    if (const RectTransform* const rect = child.GetRect()) {
      // The index keeps siblings with equal names apart, such as "/bar/icon 0" and "/bar/icon 1".
      places[fmt::format("{} {}", own, i)] = GetArea(*rect);
    }
    AddPlaces(child, own, places);
  }
}

// Returns the areas of all elements, and what each camera sees.
Places Measure(const SceneObject& screen) {
  Places places;
  AddPlaces(screen, "", places);
  for (const engine::Camera* camera : engine::Camera::GetAll()) {
    // Cameras that draw into a target of their own are left out. For the others, the rectangle
    // holds the field of view and the orthographic size as x and y, so FindDifference compares
    // them like places.
    if (!camera->target)
      places[camera->GetName()] = {camera->fieldOfView, camera->orthographicSize};
  }
  return places;
}

std::string FindDifference(const Places& one, const Places& other) {
  constexpr float Tolerance = 0.06f;  // of a view that is 19 units high
  std::string found;
  for (const auto& [name, place] : one) {
    const auto same = other.find(name);
    if (same == other.end()) continue;
    const engine::Rect& now = same->second;
    const float way =
        std::max({std::abs(now.x - place.x), std::abs(now.y - place.y),
                  std::abs(now.width - place.width), std::abs(now.height - place.height)});
    // Each reported element adds one line break, so counting them limits the report to five
    // elements.
    if (way > Tolerance && std::ranges::count(found, '\n') < 5)
      found += fmt::format("{}: {:.2f},{:.2f} {:.2f}x{:.2f}, not {:.2f},{:.2f} {:.2f}x{:.2f}\n",
                           name, place.x, place.y, place.width, place.height, now.x, now.y,
                           now.width, now.height);
  }
  return found;
}

TEST(WindowTest, ResizedScreenMatchesNewlyOpenedOne) {
  Showroom room(engine::MakeNullHost());
  constexpr Vector2 Tall{480, 1100}, Wide{1280, 720};
  for (const char* name :
       {"MainPanel", "PvpSelectDialog", "CaptureGachaDialog", "AthleteDetailDialog",
        "BeatRunDialog", "GameBoxingDialog", "GameBasketballDialog", "GameTreadmillDialog",
        "GamePickBoardDialog", "GameWeightLiftDialog", "ArenaSelectAttackDialog",
        "PlayerLevelUpgradeDialog"}) {
    const DialogView view = FindDialogViews(name).front();
    const double entrance = core::GetOpeningTime(name);
    for (const auto& [from, to] : {std::pair(Tall, Wide), {Wide, Tall}}) {
      engine::SetScreenSize(to);
      const Places reopened = Measure(room.Show(view, entrance + 1));
      engine::SetScreenSize(from);
      // Opens the screen at the other size, lets its entrance end, and resizes it. After one more
      // second it is as old as the reopened one was when measured: an entrance of 0.5 seconds
      // gives 1.5 for both.
      const SceneObject& screen = room.Show(view, entrance);
      engine::SetScreenSize(to);
      room.RunFor(1);
      EXPECT_EQ(FindDifference(Measure(screen), reopened), "") << name << " " << to.x;
    }
  }
}

TEST(WindowTest, LineupLabelsDoNotOverlap) {
  for (const char* language : {"en", "de", "ru"}) {
    Showroom room(engine::MakeNullHost(), language);
    const DialogView view = FindDialogViews("ArenaSelectAttackDialog").front();
    const SceneObject& screen = room.Show(view, core::GetOpeningTime(view.dialog) + 1);
    std::map<float, float> labels;  // right end by left end
    for (const auto* label : screen.GetComponentsInChildren<athletes::AthleteSelectInfo>()) {
      const engine::Rect area = label->GetObject().GetRect()->GetLocalRect();
      const RectTransform& rect = *label->GetObject().GetRect();
      labels[rect.ToWorld({area.x, 0, 0}).x] = rect.ToWorld({area.x + area.width, 0, 0}).x;
    }
    // Labels with the same left end would share one entry, so this also catches labels that lie on
    // top of each other.
    ASSERT_EQ(labels.size(), 3u);
    // The map is sorted by left end, so comparing neighbours is enough. Labels from 1 to 3 and
    // from 4 to 6 pass, because 3 is less than 4.
    for (auto label = labels.begin(), next = std::next(label); next != labels.end();
         label = next++) {
      EXPECT_LT(label->second, next->first) << language;
    }
  }
}

// Milk raises the values on the athlete's card.
TEST(WindowTest, GuideAboutMilkHidesNeitherValuesNorName) {
  Showroom room(engine::MakeNullHost());
  const std::vector<DialogView> views = FindDialogViews("CommonGuideDialog");
  const DialogView& view = *std::ranges::find(views, "Milk", &DialogView::state);
  for (const Vector2& size :
       {Vector2(540, 960), {1080, 2400}, {480, 1100}, {1536, 2048}, {1280, 720}}) {
    engine::SetScreenSize(size);
    const SceneObject& guide = room.Show(view, 2);
    const SceneObject& selection = core::FindOpenNamed("PvpSelectDialog")->GetObject();
    for (const char* own : {"textGuide", "coach"}) {
      for (const char* seen : {"athleteCard", "athleteSelectInfo"}) {
        const engine::Rect cover = GetArea(*guide.Find(own)->GetRect()),
                           area = GetArea(*selection.Find(seen)->GetRect());
        // Two areas overlap if they do so on both axes. Areas that merely touch, such as 0 to 4
        // and 4 to 8, do not count.
        const bool isHidden = cover.x < area.x + area.width && area.x < cover.x + cover.width &&
                              cover.y < area.y + area.height && area.y < cover.y + cover.height;
        EXPECT_FALSE(isHidden) << own << " hides " << seen << " at " << size.x << "x" << size.y;
      }
    }
  }
}

}  // namespace
}  // namespace racer::app
