/*
 * Covers the way from a term to a shown text: choosing a language, looking up and filling in
 * terms, replacing them from a source or a call, and updating the text components of a scene.
 * Localisation is a single shared instance that the fixture's engine provides, so each test sets
 * the language it needs. The CSV reader is tested at the end, without an engine.
 */
#include "engine/data/localisation.h"

#include "engine/data/csv.h"
#include "engine/data/localised_text.h"
#include "engine/text/text.h"
#include "support/engine_test.h"

namespace racer::engine {
namespace {

class LocalisationTest : public test::EngineTest {};

// Provides French texts from a table, as the server does.
class Table : public LanguageSourceDataInterface {
 public:
  std::string GetSourceData(int languageIndex, const LanguageSource& source) override {
    EXPECT_EQ(source.GetCode(languageIndex), "fr");
    // The key "button_ok" occurs twice, and the later "Oui" must win. The text "a=b" checks that
    // an equals sign in a text is not taken for a separator.
    return JoinTerms({{"button_ok", "Bon"}, {"new", "a=b"}, {"button_ok", "Oui"}});
  }
  bool ForceLoadLanguage(const std::string& code) override { return code == "fr"; }
};

TEST_F(LocalisationTest, TextsFollowTheLanguage) {
  Localisation& texts = Localisation::Instance();
  EXPECT_EQ(texts.GetLanguage().code, "en");
  // The argument "{1}" has to stay as it is and must not be replaced by "Bruno".
  EXPECT_EQ(Localise("announcer_7", "{1}", "Bruno"), "{1} flies past Bruno!");
  EXPECT_EQ(Localise("no such term"), "");
  struct Listener {
    void Count() { ++count; }
    int count = 0;
  } listener;
  texts.Changed += Bind<&Listener::Count>(&listener);
  for (const Language& language : GetLanguages()) {
    EXPECT_TRUE(texts.SetLanguage(language.code));
    EXPECT_NE(Localise("announcer_7", "Pip", "Bruno"), "") << language.name;
  }
  EXPECT_EQ(listener.count, 12);
  EXPECT_FALSE(texts.SetLanguage("xx"));
  // The loop has ended with "tr", and the unknown code must not change that.
  EXPECT_EQ(texts.GetLanguage().code, "tr");

  // The old engine has to go first. A plain assignment would create the new one while the old one
  // still exists.
  running.reset();
  running = std::make_unique<Engine>(MakeNullHost());
  EXPECT_EQ(Localisation::Instance().GetLanguage().code, "tr") << "must persist across restarts";
}

TEST_F(LocalisationTest, TermsCanComeFromTables) {
  Localisation& texts = Localisation::Instance();
  texts.SetLanguage("fr");
  texts.SetSource(std::make_unique<Table>());
  EXPECT_EQ(Localise("button_ok"), "Oui");
  EXPECT_EQ(Localise("new"), "a=b");
  EXPECT_NE(Localise("announcer_1"), "") << "must keep terms that the table lacks";
  // Terms for German must not affect the current French ones; they show after the switch.
  texts.SetTerms("de", {{"new", "neu"}});
  EXPECT_EQ(Localise("new"), "a=b");
  texts.SetLanguage("de");
  EXPECT_EQ(Localise("new"), "neu");
  texts.SetTerms("en", {{"newer", "newer"}});
  EXPECT_EQ(Localise("newer"), "newer") << "must fall back to English";
  EXPECT_NE(Localise("announcer_1"), "");
}

TEST_F(LocalisationTest, ShownTextsFollowTheLanguage) {
  SceneObject& object = SceneObject::CreateRect("greeting");
  const Text& text = object.AddComponent<Text>();
  object.AddComponent<LocalisedText>().SetTerm("announcer_1", {"Oslo"});
  EXPECT_EQ(text.GetText(), "Welcome to Oslo! What a day for a race!");
  Localisation::Instance().SetLanguage("de");
  EXPECT_EQ(text.GetText(), Localise("announcer_1", "Oslo"));
  // The language changes while the object is inactive, so the text has to catch up when it is
  // activated again.
  object.SetActive(false);
  Localisation::Instance().SetLanguage("it");
  object.SetActive(true);
  EXPECT_EQ(text.GetText(), Localise("announcer_1", "Oslo"));
}

TEST(Csv, CellsMayHoldSeparatorsQuotesAndLineBreaks) {
  using Rows = std::vector<std::vector<std::string>>;
  // The blank line gives no row, a quoted cell keeps its line break, and quotes inside an unquoted
  // cell are ordinary characters. "h," ends in an empty second cell.
  EXPECT_EQ(
      ReadCsv("\xEF\xBB\xBFkey,text\r\n\r\na,\"b, \"\"c\"\"\nd\"\nonly\ne,,f \"g\"\nh,"),
      (Rows{{"key", "text"}, {"a", "b, \"c\"\nd"}, {"only"}, {"e", "", "f \"g\""}, {"h", ""}}));
  // A quote that is never closed lasts until the end of the text.
  EXPECT_EQ(ReadCsv("a;\"b", ';'), (Rows{{"a", "b"}}));
  EXPECT_EQ(ReadCsv(""), Rows{});
}

}  // namespace
}  // namespace racer::engine
