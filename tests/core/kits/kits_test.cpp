/*
 * Tests the small helpers for numbers, strings, collections, scene elements and layout, mainly at
 * their limits: rounding, invalid indexes, empty lists and destroyed objects. The string and
 * collection helpers are tested on plain values, whereas the element and layout helpers need the
 * engine fixture. Expected numbers are exact except for random picks, where many draws stand in
 * for certainty.
 */
#include <numeric>

#include "core/kits/collection_kit.h"
#include "core/kits/dizoz_ivi.h"
#include "core/kits/rect_transform_kit.h"
#include "core/kits/string_kit.h"
#include "core/kits/text_kit.h"
#include "engine/text/text.h"
#include "support/engine_test.h"

namespace racer::core {
namespace {

using engine::SceneObject;
using engine::Vector2;

TEST(StringKitTest, LargeNumbersKeepThreeDigitsAndRoundDown) {
  // Numbers below 10,000 stay whole. Larger ones are cut to three digits and never rounded up:
  // 99999 is 99.9K, and 10050 is 10.0K, written as 10K. M is the largest unit, so 1234567890
  // becomes 1230M, with the fourth digit set to zero.
  const std::pair<std::int64_t, const char*> cases[] = {{0, "0"},
                                                        {9999, "9999"},
                                                        {10000, "10K"},
                                                        {10050, "10K"},
                                                        {12345, "12.3K"},
                                                        {99999, "99.9K"},
                                                        {100000, "100K"},
                                                        {999999, "999K"},
                                                        {1000000, "1M"},
                                                        {1234567, "1.23M"},
                                                        {1500000, "1.5M"},
                                                        {12345678, "12.3M"},
                                                        {99999999, "99.9M"},
                                                        {1234567890, "1230M"},
                                                        {-12345, "-12.3K"}};
  for (const auto& [number, text] : cases) EXPECT_EQ(StringKit::NumberFormat(number), text);
  EXPECT_EQ(StringKit::NumberStr(1234567), "1,234,567");
  EXPECT_EQ(StringKit::NumberHandleZeroFormat(-3), "--");
}

TEST(StringKitTest, NamesAreMeasuredAndCutByTheirWidth) {
  EXPECT_EQ(StringKit::StrLength("a?"), 3);
  // Each of these characters counts as 2, which makes 6.
  EXPECT_EQ(StringKit::StrLength("狐狸🦊"), 6);
  // The two wide characters take 4 and the "a" 1, so the limit of 5 is reached before "b".
  EXPECT_EQ(StringKit::RetainSpecifyLengthStr("狐狸abc", 5), "狐狸a");
  EXPECT_EQ(StringKit::RetainSpecifyLengthStr("狐狸a", 5), "狐狸a");
  EXPECT_EQ(StringKit::RetainSpecifyLengthStr("a🦊b🦊", 4), "a");
  EXPECT_EQ(StringKit::RemoveEmoji("a🦊b✂ c狐"), "ab c狐");
}

TEST(CollectionKitTest, ToleratesInvalidIndexes) {
  const std::vector<std::string> list{"a", "b", "c"}, none;
  // GetElementSafe moves an invalid index to the nearest end and returns an empty value only for
  // an empty list. GetElementByIndex does not move it and returns the empty value at once.
  EXPECT_EQ(CollectionKit::GetElementSafe(list, -5), "a");
  EXPECT_EQ(CollectionKit::GetElementSafe(list, 7), "c");
  EXPECT_EQ(CollectionKit::GetElementSafe(none, 0), "");
  EXPECT_EQ(CollectionKit::GetElementByIndex(list, 3), "");
  EXPECT_EQ(CollectionKit::GetElementByIndex(list, -1), "");
}

TEST(CollectionKitTest, MaxAndMinReturnTheFirstOfEquals) {
  // Has a tie at both ends: "badger" and "rabbit" have 6 letters, "fox" and "owl" have 3.
  const std::vector<std::string> words{"fox", "badger", "rabbit", "owl"};
  EXPECT_EQ(CollectionKit::Max(words, &std::string::size), "badger");
  EXPECT_EQ(CollectionKit::Min(words, &std::string::size), "fox");
  EXPECT_THROW(CollectionKit::Max(std::vector<std::string>(), &std::string::size),
               std::out_of_range);
}

TEST(CollectionKitTest, RandomPicksReachAllElementsWithoutRepeats) {
  std::vector<int> numbers(6);
  std::iota(numbers.begin(), numbers.end(), 1);
  std::set<int> drawn, drawnEven, sampled;
  // With 500 draws from six numbers, the chance of missing one, about 6 * (5/6)^500, is
  // negligible, so the size checks below do not fail by bad luck.
  for (int i = 0; i < 500; ++i) {
    drawn.insert(CollectionKit::GetRandomValue(numbers));
    drawnEven.insert(CollectionKit::GetRandomValue(numbers, [](int n) { return n % 2 == 0; }));
    const std::vector<int> some = CollectionKit::GetRandomValues(numbers, 3);
    // Going through a set drops repeats, so a size of 3 means three different picks.
    EXPECT_EQ(std::set<int>(some.begin(), some.end()).size(), 3u);
    sampled.insert(some.begin(), some.end());
  }
  EXPECT_EQ(drawn.size(), 6u);
  EXPECT_EQ(sampled.size(), 6u);
  EXPECT_EQ(drawnEven, (std::set<int>{2, 4, 6}));
  // When no element passes the filter, the result is the default value, here 0.
  EXPECT_EQ(CollectionKit::GetRandomValue(numbers, [](int) { return false; }), 0);
  // Asking for more than there are returns each element once.
  EXPECT_EQ(CollectionKit::GetRandomValues(numbers, 9).size(), 6u);

  std::vector<int> once = numbers, again = numbers;
  CollectionKit::Shuffle(once, 7);
  CollectionKit::Shuffle(again, 7);
  EXPECT_EQ(once, again);
  // Holds because seed 7 does not happen to give the original order. Another seed or algorithm
  // would need checking.
  EXPECT_NE(once, numbers);
  EXPECT_TRUE(std::is_permutation(once.begin(), once.end(), numbers.begin()));
}

class ElementKitTest : public test::EngineTest {};

TEST_F(ElementKitTest, IgnoresDestroyedElements) {
  engine::Ref<SceneObject> object = &SceneObject::CreateRect("icon");
  engine::Ref<engine::Text> text = &object->AddComponent<engine::Text>();
  // The result tells whether the state changed. A new object is already active, so this is false.
  EXPECT_FALSE(DizozIvi::SetActiveVirtual(object, true));
  // Passing a component switches the object that holds it.
  EXPECT_TRUE(DizozIvi::SetActiveVirtual(text, false));
  EXPECT_FALSE(object->IsActive());
  EXPECT_TRUE(DizozIvi::SafeValue(text, "Pip"));

  // Destroying the object empties the Ref to its text too, so every call below gets a missing
  // element and must do nothing.
  engine::Destroy(object);
  EXPECT_FALSE(DizozIvi::SetActiveVirtual(object, true));
  EXPECT_FALSE(DizozIvi::SetActiveVirtual(text, true));
  EXPECT_FALSE(DizozIvi::SafeValue(text, "Pip"));
  DizozIvi::SetAlpha(text, 0);
}

TEST_F(ElementKitTest, ChangingPivotKeepsVisiblePosition) {
  engine::RectTransform& rect = *SceneObject::CreateRect("card").GetRect();
  rect.SetSizeDelta({200, 100});
  rect.SetLocalScale(0.5f);
  // With the pivot in the centre, the lower left corner of 200 x 100 is at (-100, -50). Once the
  // pivot is moved there, the same point is the local origin.
  const engine::Vector3 corner = rect.ToWorld({-100, -50, 0});
  RectTransformKit::SetPivot(rect, {0, 0});
  EXPECT_EQ(rect.ToWorld({0, 0, 0}), corner);
  // Half the size times the scale: 200 * 0.5 * 0.5 = 50 and 100 * 0.5 * 0.5 = 25. The conversion
  // on the next line leaves the scale out and gives the full halves.
  EXPECT_EQ(RectTransformKit::CalcPivotPositionOffset(rect), Vector2(50, 25));
  EXPECT_EQ(RectTransformKit::CenterPositionToPivotPosition(rect, {0, 0}), Vector2(-100, -50));
}

TEST_F(ElementKitTest, KeepsWordsTogetherAndShortensTexts) {
  // Spaces become no-break spaces except within a complete link. The last tag is never closed, so
  // it counts as ordinary text.
  EXPECT_EQ(TextKit::ReplaceHrefToNBSP("a b <a href=x>c d</a> e <a href=y"),
            "a\u00A0b\u00A0<a href=x>c d</a>\u00A0e\u00A0<a\u00A0href=y");
  SceneObject& object = SceneObject::CreateRect("label");
  object.GetRect()->SetSizeDelta({200, 50});
  engine::Text& label = object.AddComponent<engine::Text>();
  EXPECT_EQ(TextKit::EllipsisText(label, "Pip"), "Pip");
  const std::string cut = TextKit::EllipsisText(label, "Pip flies past Bruno and all the others");
  EXPECT_TRUE(cut.starts_with("Pip\u00A0flies") && cut.ends_with("...")) << cut;
  // The width includes the three dots, so the text was cut far enough to leave room for them.
  EXPECT_LE(TextKit::CalculateLengthOfText(cut, label), 200);
}

}  // namespace
}  // namespace racer::core
