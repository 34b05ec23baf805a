/*
 * Pins down which names may be shown and what is left of a text once it is made readable.
 * NameCheck::IsPresentable is tried on hand-picked names and then on the names the game brings
 * along: scripted players, initial groups and the name rows of each language file. MakeReadable is
 * checked with two short texts.
 */
#include "net/words/name_check.h"

#include <gtest/gtest.h>

#include <boost/json.hpp>

#include "engine/data/asset_files.h"
#include "engine/data/csv.h"
#include "engine/data/localisation.h"
#include "server/scripted_players.h"
#include "server/social/initial_groups.h"

namespace racer::net {
namespace {

TEST(NameCheckTest, RejectsInvisibleAndBidiControlCharacters) {
  for (const char* name :
       {"Pip", "Zoë 2", "云上的跑步者们", "🏃🏽‍♀️ Noor", "❤️", "שלום", "Al-Ḥasan"}) {
    EXPECT_TRUE(NameCheck::IsPresentable(name)) << name;
  }
  using namespace std::string_view_literals;
  // The sv suffix matters: as a plain C string, "Pip\0" would end after Pip, which is a
  // presentable name, whereas the view is four characters long and includes the zero.
  for (const std::string_view name :
       {""sv, "    "sv, "\u3000\u00A0"sv, "\u3164\u3164"sv, "Pi\u200Bp"sv, "Pip\n"sv, "Pip\0"sv,
        "\u202EpiP"sv, "🐰\u202E"sv, "\u2800\u2800"sv, "Pip\xFF"sv, "\u2068Pip"sv}) {
    EXPECT_FALSE(NameCheck::IsPresentable(name)) << name;
  }
  // The line break and the direction override are dropped, but the invisible joiner inside the
  // emoji stays, since the emoji would fall apart without it.
  EXPECT_EQ(NameCheck::MakeReadable("Pip\n\u202Eis 🏃🏽‍♀️"), "Pipis 🏃🏽‍♀️");
  EXPECT_EQ(NameCheck::MakeReadable(" \u200B\t"), "");
}

TEST(NameCheckTest, AcceptsAllNamesInAssets) {
  for (const server::ScriptedPlayer& player : server::GetScriptedPlayers()) {
    EXPECT_TRUE(NameCheck::IsPresentable(player.name)) << player.name;
  }
  for (const auto type : {social::GroupType::Clan, social::GroupType::Team}) {
    for (const auto& [id, name] : server::GetInitialGroupNames(type)) {
      EXPECT_TRUE(NameCheck::IsPresentable(std::string_view(name.as_string()))) << name.as_string();
    }
  }
  for (const engine::Language& language : engine::GetLanguages()) {
    const auto texts = engine::ReadAssetFile(fmt::format("lang/{}.csv", language.fileCode));
    for (const std::vector<std::string>& row : engine::ReadCsv(texts.value())) {
      const bool isName = row[0].find("_name_") != std::string::npos;
      if (isName) EXPECT_TRUE(NameCheck::IsPresentable(row[1])) << row[1];
    }
  }
}

}  // namespace
}  // namespace racer::net
