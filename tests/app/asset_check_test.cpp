/*
 * Tests the check that looks for mistakes in the game's assets. The first test demands that the
 * assets as they are give no errors. The others replace or remove files for the length of a test
 * and compare the messages. Make puts the changed text into a temporary asset, which the fixture
 * holds until its destructor.
 */
#include "app/asset_check.h"

#include <gmock/gmock.h>

#include "support/engine_test.h"
#include "support/temporary_asset.h"

namespace racer::app {
namespace {

using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;

struct Typo {
  std::string file, word, other, message;
};

class AssetCheckTest : public test::EngineTest {
 protected:
  // Clears the temporary assets by hand, because members are otherwise destroyed after this body,
  // and so after ResetAssetFiles.
  ~AssetCheckTest() override {
    files.clear();
    engine::ResetAssetFiles();
  }
  // Simulates a typo in an asset.
  void Make(const Typo& typo) {
    std::string text = engine::ReadAssetFile(typo.file).value();
    // Only the first occurrence is replaced. A failed ASSERT_NE leaves Make but not the calling
    // test, which then goes on without this typo.
    const std::size_t at = text.find(typo.word);
    ASSERT_NE(at, text.npos) << typo.file << " has no " << typo.word;
    text.replace(at, typo.word.size(), typo.other);
    files.emplace_back(typo.file, text);
  }

 private:
  // emplace_back on a deque does not move the elements that are already in it.
  std::deque<test::TemporaryAsset> files;
};

TEST_F(AssetCheckTest, FindsNoMistakesInAssets) {
  EXPECT_EQ(FindAssetErrors(), std::vector<std::string>());
}

TEST_F(AssetCheckTest, ReportsTyposWithTheirFile) {
  const std::string tips = "templates/Dialogs/TipsDialog.xml";
  const Typo typos[] = {
      {tips, "<CanvasGroup", "<CanvsGroup", tips + ":5: there is no component \"CanvsGroup\""},
      {"templates/Scenes/RunCamp.xml", "SFX_Crowd_Murmur", "SFX_Crowd", "no sound \"SFX_Crowd\""},
      {"templates/team/setting_row.xml", "term=\"{text}\"", "term=\"ui_off_\"",
       "templates/team/setting_row.xml:10: there is no text \"ui_off_\""},
      {"art/props/rewards/ActiveCoin.json", "\"cone\"", "\"conee\"",
       "not a valid ShapeKind: \"conee\""},
      {"art/props/scenery/farm/theme.json", "\"FarmBarn\"", "\"Barn\"", "no model: \"Barn\""},
      {"skins.json", "\"Lando\"", "\"Landi\"", "skins.json: there is no athlete: \"Landi\""},
      {"sounds/effects.json", "\"triangle\"", "\"tringle\"", "not a valid Wave: \"tringle\""},
      {"sounds/music.json", "\"home\"", "\"hoem\"", "main_bgm has no style \"hoem\""},
      {"materials.json", "\"isLit\"", "\"lit\"", "unknown member of Surface: \"lit\" in line 2"},
      {"tables/abArenaCfg_min1540.json", "\"Start\": 100", "\"Start\": \"soon\"",
       "not a valid int: \"soon\""},
      {"data/BpStyleAssetScriptable.json", "art_snow", "art_snwo", "no template \"pass/art_snwo\""},
      {"server/league.json", "\"seconds\"", "\"lasts\"", "unused member: \"lasts\" in line 3"},
      {"settings/web_pages.json", "\"terms\"", "\"trems\"",
       "unknown member of WebPages: \"trems\""},
  };
  // All typos are in place before the single call, so a mistake in one file must not hide those in
  // the others.
  for (const Typo& typo : typos) Make(typo);
  const std::vector<std::string> mistakes = FindAssetErrors();
  for (const Typo& typo : typos) EXPECT_THAT(mistakes, Contains(HasSubstr(typo.message)));
  TakeFailures();
}

// Renames an object that TipsDialog needs. The file is still valid, but the toast would never show
// its title.
TEST_F(AssetCheckTest, ReportsMissingTemplateObject) {
  Make({"templates/Dialogs/TipsDialog.xml", "\"tipsTitle\"", "\"title\"", ""});
  // Compares the whole list, so the renamed object may cause just this one error.
  EXPECT_EQ(FindAssetErrors(),
            std::vector<std::string>{"no template has an object for TipsDialog.tipsTitle"});
}

TEST_F(AssetCheckTest, ReportsMissingFiles) {
  engine::SetAssetFile("templates/Dialogs/FriendRecDialog.xml", {});
  engine::SetAssetFile("data/BpStyleAssetScriptable.json", {});
  // ElementsAre also fixes the number and the order: the template comes before the data file.
  EXPECT_THAT(FindAssetErrors(),
              ElementsAre(HasSubstr("\"Dialogs/FriendRecDialog\""),
                          HasSubstr("data/BpStyleAssetScriptable.json: is missing")));
}

}  // namespace
}  // namespace racer::app
