/*
 * Checks text that types itself out, links in rich text that open a bubble, and greying of images
 * and labels. Time is advanced by hand with Run, so the typewriter's progress can be calculated
 * from its speed. Each test compares what the user would see, such as visible characters, bubble
 * text or colour, and the first two also collect reported end states or logged errors.
 */
#include "engine/base/log.h"
#include "engine/data/localisation.h"
#include "engine/render/camera.h"
#include "engine/ui/image.h"
#include "engine/ui/screen_points.h"
#include "support/widget_test.h"
#include "ui/bubbles/bubble_controller.h"
#include "ui/widgets/click_rich_text.h"
#include "ui/widgets/gray_component.h"
#include "ui/widgets/typewriter.h"

namespace racer::ui {
namespace {

using namespace engine;

class TextWidgetsTest : public test::WidgetTest {};

TEST_F(TextWidgetsTest, TypewriterFollowsSpeedAndReportsEnd) {
  Show(R"(<Object name="label"><Text/><Typewriter fadeRange="0"/></Object>)");
  Typewriter& writer = Find<Typewriter>("label");
  const Text& label = Find<Text>("label");
  std::string ends;
  const auto note = [&](TypewriterState state) {
    ends += state == TypewriterState::Completed ? "completed " : "interrupted ";
  };
  writer.OutputText("", note);
  EXPECT_EQ(ends, "completed ");
  writer.OutputText("Ready, steady", note);
  EXPECT_EQ(label.GetMaxVisibleCharacters(), 1);
  Run(0.32);
  // At 0.05 s a character, 0.32 s gives about 6; the tolerance of 1 allows for the character shown
  // at the start and for frame rounding.
  EXPECT_NEAR(label.GetMaxVisibleCharacters(), 6, 1);
  // Starting a new text while the last is still running reports the old one as interrupted before
  // this call returns.
  writer.OutputText("Go!", note);
  EXPECT_EQ(ends, "completed interrupted ");
  Run(0.3);
  EXPECT_EQ(ends, "completed interrupted completed ");
  // A new character appears every 0.05 s, and each fades in for 0.5 s.
  writer.SetFadeRange(10);
  writer.OutputText("Go!", note);
  // The third character appears after roughly 0.1 s and needs 0.5 s to fade in, so the output is
  // unfinished at 0.5 s and done at 0.7 s.
  Run(0.5);
  EXPECT_EQ(writer.GetState(), TypewriterState::Outputting);
  Run(0.2);
  EXPECT_EQ(writer.GetState(), TypewriterState::Completed);
  writer.OutputText("Ready, steady", note);
  writer.SetOutputSpeed(40);
  // Changing the speed during output shows all 13 characters at once, without any time passing,
  // and the text counts as completed.
  EXPECT_EQ(label.GetMaxVisibleCharacters(), 13);
  writer.OutputText("Ready", note);
  writer.GetObject().SetActive(false);
  writer.OutputText("Steady", note);
  // One entry for each of the seven texts. "Ready" is interrupted because its object is switched
  // off, and "Steady" completes at once on the inactive object.
  EXPECT_EQ(ends, "completed interrupted completed completed completed interrupted completed ");
}

TEST_F(TextWidgetsTest, LinksOpenExplanationInBubble) {
  Camera& camera = SceneObject::Create("uicamera").AddComponent<Camera>();
  camera.isOrthographic = true;
  Show(
      R"(<Object name="label" rect="center 400x60"><Text markup="true"/><ClickRichText/></Object>)");
  std::vector<std::string> errors;
  // The listener refers to the local errors list, so the earlier one has to be put back before the
  // test ends.
  const LogListener earlier = SetLogListener([&](LogLevel level, std::string_view text) {
    if (level == LogLevel::Error) errors.emplace_back(text);
  });
  const struct {
    std::string link, shown;
  } cases[] = {{"bubble://ui_add_friend", Localise("ui_add_friend")},
               {"bubble://Words of its own", "Words of its own"},
               {"ui_add_friend", ""}};
  for (const auto& one : cases) {
    Find<Text>("label").SetText("<link=" + one.link + ">What is this?</link>");
    Tap({540, 960});
    const TextTipsBubble& bubble =
        *BubbleController::Instance().GetComponentInChildren<TextTipsBubble>();
    EXPECT_EQ(bubble.IsShowing() ? bubble.GetTipText().GetText() : "", one.shown);
    // Otherwise the bubble of one case would still be showing in the next.
    BubbleController::Instance().HideAllTips();
  }
  SetLogListener(earlier);
  EXPECT_EQ(errors, std::vector<std::string>{"Url is not correct. ui_add_friend"});
}

TEST_F(TextWidgetsTest, GrayCanBeAppliedAndRemoved) {
  Show(R"(<Object name="icon"><Image/></Object>)");
  Image& icon = Find<Image>("icon");
  // Remembered before greying, so that the last check can tell the very same material is back and
  // not a copy.
  const Ref<Material> own = &icon.GetOwnMaterial();
  GrayComponent::SetGray(icon.GetObject(), true);
  EXPECT_EQ(icon.GetMaterial()->greyscale, 1);
  GrayComponent::SetGray(icon.GetObject(), false);
  EXPECT_EQ(icon.GetMaterial(), own);

  Show(R"(<Object name="label"><Text face="grass"/></Object>)");
  Text& label = Find<Text>("label");
  label.SetColor({1, 0, 0, 0.5f});
  GrayComponent::SetGray(label.GetObject(), true);
  // A label is greyed through its colour, which becomes the default one. Its former colour,
  // including the alpha of 0.5, has to survive until the grey is removed.
  EXPECT_EQ(label.GetColor(), Color{});
  GrayComponent::SetGray(label.GetObject(), false);
  EXPECT_EQ(label.GetColor(), (Color{1, 0, 0, 0.5f}));
  EXPECT_EQ(label.GetFace(), "grass");
}

}  // namespace
}  // namespace racer::ui
