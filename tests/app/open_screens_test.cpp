#include <fmt/format.h>

#include <map>
#include <set>

#include "app/played_game.h"
#include "app/screen_faults.h"
#include "app/showroom.h"
#include "core/events/event_bus.h"
#include "core/events/event_change_lang.h"
#include "engine/data/localisation.h"
#include "engine/data/templates.h"
#include "net/push/receive_push.h"
#include "proto/message_json.h"

namespace racer::app {
namespace {

using net::ModuleType;

// Something happens while a screen stands open. Afterwards it must say what the same screen says
// when it is opened anew.
class OpenScreensTest : public PlayedGameTest {
 protected:
  struct Change {
    const char* name;
    std::function<void()> happen, undo;
    bool isCelebrated = false;  // over the lobby and its tabs
    bool isOfLobby = false;     // the only screen that stands open when it happens
  };
  // A screen over the lobby, or one of the lobby's tabs.
  struct Screen {
    std::string name;
    ModuleType tab = ModuleType::None;
  };

  static std::vector<Screen> ListScreens() {
    std::vector<Screen> screens;
    for (const auto& [name, tab] : {std::pair("athletes", ModuleType::AthleteList),
                                    {"shop", ModuleType::Shop},
                                    {"social", ModuleType::WholeSocial},
                                    {"events", ModuleType::Activity},
                                    {"lobby", ModuleType::Pvp}}) {
      screens.push_back({name, tab});
    }
    for (const std::string& dialog : ListDialogs()) {
      const auto* const found =
          engine::FindTemplate<core::Dialog<>>(fmt::format("Dialogs/{}", dialog));
      constexpr std::string_view Run = "BeatRunDialog";  // belongs to a song
      if (found && !found->GetContextType() && dialog != Run) screens.push_back({dialog});
    }
    return screens;
  }
  const engine::SceneObject* Open(const Screen& screen) {
    if (screen.tab == ModuleType::None) {
      core::Dialog<>* const dialog = core::OpenNamed(screen.name);
      return dialog ? &dialog->GetObject() : nullptr;
    }
    ui::HomeUI::InsHome()->ModuleShowImmediately(screen.tab);
    return ui::SceneMag::Instance().GetCurrent();
  }
  void Close() {
    core::Dialog<>::CloseAllDialogs();
    ui::HomeUI::InsHome()->ModuleShowImmediately(ModuleType::Pvp);
    Live(0.3);
  }
  // All that is written there, by its place.
  using Words = std::map<std::string, std::multiset<std::string>>;
  static Words Read(const engine::Ref<const engine::SceneObject>& screen) {
    if (!screen) return {{"", {"gone"}}};
    Words words;
    for (const std::string& word : ReadWords(*screen)) {
      const std::size_t end = word.find(": ");
      const std::string text = word.substr(end + 2);
      const bool isTimeLeft = std::isdigit(text.front()) && text.find_first_of("hms") != text.npos;
      words[word.substr(0, end)].insert(isTimeLeft ? "time left" : text);
    }
    return words;
  }
  Words ReadAnew(const Screen& screen) {
    const engine::Ref<const engine::SceneObject> shown = Open(screen);
    Live(1.5);
    Words words = Read(shown);
    Close();
    return words;
  }
  static std::string Join(const Words& words, const std::string& place) {
    const auto found = words.find(place);
    return found == words.end() ? "nothing"
                                : fmt::format("\"{}\"", fmt::join(found->second, "\", \""));
  }
  // The places where it says something else.
  static std::set<std::string> FindStale(const Words& open, const Words& anew) {
    std::set<std::string> places;
    for (const Words* words : {&open, &anew}) {
      for (const auto& [place, texts] : *words) {
        if (Join(open, place) != Join(anew, place)) places.insert(place);
      }
    }
    return places;
  }
  void Compare(const Words& open, const Screen& screen) {
    const Words anew = ReadAnew(screen);
    const std::set<std::string> stale = FindStale(open, anew);
    // Suggestions are others each time, and friends write when they like.
    const std::set<std::string> changing =
        stale.empty() ? stale : FindStale(ReadAnew(screen), anew);
    for (const std::string& place : stale) {
      if (changing.contains(place) || place.find("items/social") != place.npos) continue;
      EXPECT_EQ(Join(open, place), Join(anew, place)) << place;
    }
  }

  // The player owns so much of all that can be spent.
  static void Own(pb::ItemBalanceResp items, std::optional<int> count = {}, int progress = 0) {
    constexpr int Spent[] = {101, 201, 301, 401, 801, 901, 1001, 1101, 1201, 1301, 122, 222, 10122};
    for (auto& item : *items.mutable_currencybalance()) {
      if (count && std::ranges::count(Spent, item.key()) > 0) item.set_value(*count);
      if (item.key() == 501 || item.key() == 601) item.set_value(item.value() + progress);
    }
    net::ReceivePush("game.item.sync", ToJson(items));
  }
};

TEST_F(OpenScreensTest, SayWhatTheyWouldSayWhenOpenedAnew) {
  const pb::ItemBalanceResp owned = Settle();
  const auto speak = [](const char* language) {
    return [language] {
      engine::Localisation::Instance().SetLanguage(language);
      core::Bus().Publish(core::EventChangeLang{});
    };
  };
  const Change changes[] = {
      {"all is spent", [&] { Own(owned, 0); }, [&] { Own(owned); }},
      {"all is there", [&] { Own(owned, 90'000); }, [&] { Own(owned); }},
      {"a level and a stage", [&] { Own(owned, {}, 3000); }, [&] { Own(owned); }, true},
      {"another language", speak("de"), speak("en"), false, true},
  };
  for (const Change& change : changes) {
    for (const Screen& screen : ListScreens()) {
      const bool isLobby = screen.tab == ModuleType::Pvp;
      if (change.isOfLobby ? !isLobby : change.isCelebrated && screen.tab != ModuleType::None)
        continue;
      SCOPED_TRACE(screen.name + ", " + change.name);
      const engine::Ref<const engine::SceneObject> shown = Open(screen);
      Live(1.5);
      change.happen();
      Live(2);
      const Words words = Read(shown);
      Close();
      Compare(words, screen);
      change.undo();
      Live(0.3);
    }
  }
}

}  // namespace
}  // namespace racer::app
