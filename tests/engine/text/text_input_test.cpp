/*
 * Drives a text field the way a player would: text, keys and compositions are fed to Input and
 * take effect when a frame runs. The fixture builds the field from a template, with a mask, a
 * label and a hint inside it, and logs the events of the field in the order in which they arrive.
 * The tests then compare the stored text, the text on the label and the log. A field has to be
 * selected before it takes what is fed.
 */
#include "engine/text/text_input.h"

#include "engine/data/templates.h"
#include "engine/input/input.h"
#include "engine/scene/copy.h"
#include "support/engine_test.h"

namespace racer::engine {
namespace {

class TextInputTest : public test::EngineTest {
 protected:
  // Ends the engine before the members of the test, because a field that is still selected then
  // sends its last event to them.
  ~TextInputTest() override { running.reset(); }

  // Splices the attributes into the TextInput tag, copies the template into the scene and binds
  // the three events to the log. A second call points field at the new copy, so GetShown and
  // GetLabel then read that one, while the log goes on.
  TextInput& Make(const std::string& attributes = "") {
    std::vector<std::string> problems;
    SceneObject* made = ReadTemplate(
        R"(<Object name="canvas" rect="stretch"><Canvas/>
             <Object name="field" rect="center 400x96"><TextInput )" +
            attributes + R"(/>
               <Object name="view" rect="stretch 44,0,44,0"><Mask/>
                 <Object name="label" rect="stretch"><Text alignment="Left"/></Object>
                 <Object name="hint" rect="stretch"><Text text="Your name"/></Object>
               </Object>
             </Object>
           </Object>)",
        "input", problems);
    EXPECT_EQ(problems, std::vector<std::string>());
    field = Instantiate(*made).GetComponentInChildren<TextInput>();
    Destroy(made);
    field->valueChanged += Bind<&TextInputTest::OnValueChanged>(this);
    field->submitted += Bind<&TextInputTest::OnSubmitted>(this);
    field->editEnded += Bind<&TextInputTest::OnEditEnded>(this);
    return *field;
  }

  void Type(std::string_view text) {
    Input::FeedText(text);
    RunFrames(1);
  }
  // Feeds the whole list before one frame runs, so the field must handle several keys within a
  // frame and in their order.
  void Press(std::initializer_list<KeyPress> keys) {
    for (const KeyPress& key : keys) Input::FeedKey(key);
    RunFrames(1);
  }
  std::string GetShown() const { return GetLabel().GetText(); }
  Text& GetLabel() const { return *field->GetObject().Find("label")->GetComponent<Text>(); }

  void OnValueChanged(const std::string& value) { log.push_back("changed " + value); }
  void OnSubmitted(const std::string& value) { log.push_back("submitted " + value); }
  void OnEditEnded(const std::string& value) { log.push_back("ended " + value); }

  Ref<TextInput> field;
  std::vector<std::string> log;
};

TEST_F(TextInputTest, ErasesAndSelectsWholeCharacters) {
  TextInput& input = Make();
  // Backspace removes the thumb together with its skin tone. Left then stands before the b, and
  // Left with true extends a selection over the family, which Copy keeps and Delete removes as one
  // character.
  input.Select();
  Type("a👨‍👩‍👧b👍🏽");
  Press({{Key::Backspace}});
  EXPECT_EQ(input.GetText(), "a👨‍👩‍👧b");
  Press({{Key::Left}, {Key::Left, true}, {Key::Copy}, {Key::Delete}});
  EXPECT_EQ(input.GetText(), "ab");
  Press({{Key::End}, {Key::Paste}, {Key::Home}, {Key::Delete}});
  EXPECT_EQ(input.GetText(), "b👨‍👩‍👧");
  Press({{Key::SelectAll}, {Key::Cut}});
  EXPECT_EQ(input.GetText(), "");
  EXPECT_EQ(running->GetHost().GetClipboard(), "b👨‍👩‍👧");
}

TEST_F(TextInputTest, HandlesTextAndKeysInOrder) {
  TextInput& input = Make();
  input.Select();
  // There is no frame between these calls, so text and keys must share one order: Pips loses its
  // s, gains the exclamation mark, and Enter ends the editing before the last text arrives.
  Input::FeedText("Pips");
  Input::FeedKey({Key::Backspace});
  Input::FeedText("!");
  Input::FeedKey({Key::Enter});
  Input::FeedText("too late");
  RunFrames(1);
  EXPECT_EQ(log.back(), "ended Pip!");
}

TEST_F(TextInputTest, LimitsAndFiltersTypedAndPastedText) {
  TextInput& name = Make("limit=\"4\"");
  name.Select();
  Type("ab🦊cd");
  EXPECT_EQ(name.GetText(), "ab🦊");  // an emoji counts twice
  // The selection is replaced, so the pasted text has the full limit of 4: x, y and z take 3, and
  // the fox would need 2 more.
  Press({{Key::SelectAll}});
  running->GetHost().SetClipboard("x\ny\tz🦊");
  Press({{Key::Paste}});
  EXPECT_EQ(name.GetText(), "xyz");  // no line breaks, and no half emoji
  name.SetText("too long");
  EXPECT_EQ(name.GetText(), "too ");

  TextInput& digits = Make("content=\"Digits\"");
  digits.Select();
  Type("1a2-3");
  EXPECT_EQ(digits.GetText(), "123");
}

TEST_F(TextInputTest, RaisesEventsInOrder) {
  TextInput& input = Make();
  const SceneObject& hint = *input.GetObject().Find("hint");
  EXPECT_TRUE(hint.IsActive());
  input.SetText("Pip");
  // Setting the same text again must not raise a second event; the log below holds one entry for
  // Pip.
  input.SetText("Pip");
  EXPECT_FALSE(hint.IsActive());
  input.SetTextWithoutEvent("");
  input.Select();
  Type("<size=99>");
  // Typed markup is shown letter by letter, or a player could change the look of the label.
  EXPECT_EQ(GetShown(), "<size=99>");
  EXPECT_EQ(GetLabel().GetCharacterCount(), 9);
  Press({{Key::Enter}});
  EXPECT_FALSE(input.IsSelected());
  // Enter has deselected the field, so this letter must leave no trace in the log.
  Type("x");
  EXPECT_EQ(log, (std::vector<std::string>{"changed Pip", "changed <size=99>",
                                           "submitted <size=99>", "ended <size=99>"}));
  input.Select();
  // Hiding a selected field ends its editing, which adds the fifth entry to the log.
  input.GetObject().SetActive(false);
  EXPECT_FALSE(input.IsSelected());
  EXPECT_EQ(log.size(), 5u);
}

TEST_F(TextInputTest, ShowsComposedTextBeforeItIsAccepted) {
  TextInput& input = Make();
  input.Select();
  Type("ab");
  // Puts the caret between a and b, where the composed letters must appear in the label while the
  // stored text stays as it is.
  Press({{Key::Left}});
  Input::FeedComposition("ni");
  RunFrames(1);
  EXPECT_EQ(GetShown(), "anib");
  EXPECT_EQ(input.GetText(), "ab");
  // An empty composition takes the composed letters away before the accepted character is typed in
  // their place.
  Input::FeedComposition("");
  Type("你");
  EXPECT_EQ(input.GetText(), "a你b");
}

TEST_F(TextInputTest, GrowsWithItsLines) {
  TextInput& input = Make("grows=\"true\" maxHeight=\"160\"");
  input.Select();
  Type("one");
  EXPECT_FLOAT_EQ(input.GetRect().GetHeight(), 96);
  // Enter with true adds a line break where plain Enter would submit.
  Press({{Key::Enter, true}});
  Type("two");
  const float two = input.GetRect().GetHeight();
  EXPECT_GT(two, 120);
  // Up and End lead to the end of the first line, so the mark lands before the line break.
  Press({{Key::Up}, {Key::End}});
  Type("!");
  EXPECT_EQ(input.GetText(), "one!\ntwo");
  Type(" and so many words that they need a lot of lines to stand on");
  // The height starts at the 96 of the template, follows the lines and stops at maxHeight.
  EXPECT_FLOAT_EQ(input.GetRect().GetHeight(), 160);
}

}  // namespace
}  // namespace racer::engine
