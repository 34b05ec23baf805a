/*
 * Checks that screens keep up with changes while they are open. For each screen, FindFaults opens
 * it, makes the change, reads the texts and marks, then opens it again and compares the two
 * readings by path. A difference is a fault only if the screen reads the same when opened once
 * more, and if the fault occurs again in a second run. Each test supplies a Change: pushed
 * balances, another language, an athlete added or removed through routes defined here, or a later
 * time. Where a Change has an undo, it must restore the state for the next screen.
 */
#include <fmt/format.h>

#include <map>
#include <set>

#include "app/played_game.h"
#include "app/screen_faults.h"
#include "app/showroom.h"
#include "athletes/badges/badge_screens.h"
#include "athletes/roster/athlete_screens.h"
#include "athletes/training/training_screens.h"
#include "core/events/event_bus.h"
#include "core/events/event_change_lang.h"
#include "core/services/context.h"
#include "engine/data/localisation.h"
#include "engine/data/templates.h"
#include "modes/arena/arena_manager.h"
#include "modes/arena/arena_screens.h"
#include "modes/pvp/pvp_manager.h"
#include "net/push/receive_push.h"
#include "proto/message_json.h"
#include "roster/athletes/athlete.h"
#include "server/athletes.h"
#include "server/player_data.h"
#include "server/route.h"
#include "ui/widgets/animated_button.h"

namespace racer::app {
namespace {

using core::Context;
using net::ModuleType;

// AddOne adds an athlete to the player's roster. RemoveNewest removes the newest athlete again.
constexpr SocketEvent<Empty, No> AddOne{"test.add_athlete"}, RemoveNewest{"test.remove_athlete"};
const server::Route addOne(
    AddOne, +[](server::Player& player) { server::AddAthlete(player, 202); });
const server::Route removeNewest(
    RemoveNewest, +[](server::Player& player) {
      int last = 0;
      for (const auto& one : server::GetPush(player, server::Events::AthSync).athleteinfo()) {
        last = std::max(last, one.id());
      }
      server::RemoveAthletes(player, std::array{last});
    });

// The id of the athlete on screens that show a single athlete.
std::int32_t shownAthlete = 0;
bool HasShownAthlete() {
  return Context::Services<roster::Athlete>().Find(shownAthlete) != nullptr;
}
// Moves shownAthlete to the highest id in the roster. If the athlete it names was removed, the
// first one found takes its place and the search goes on from there: with 5 gone and 2 and 3 left,
// it becomes 2 and then 3. An empty roster leaves it unchanged.
void ChooseNewestAthlete() {
  for (const auto& [id, athlete] : Context::Services<roster::Athlete>().AthleteInfoDict) {
    if (!HasShownAthlete() || id > shownAthlete) shownAthlete = id;
  }
}

// The tab is a template argument because Screen::open is a plain function pointer, which can carry
// no arguments or captures of its own.
template <athletes::AthDetailTabType Tab>
void OpenDetails() {
  athletes::AthleteDetailDialogCtx context;
  context.AthleteId = shownAthlete;
  context.TabType = Tab;
  core::Open<athletes::AthleteDetailDialog>(std::move(context));
}

// Changes something while a screen is open. The screen must then show the same as after it was
// closed and opened again.
class OpenScreensTest : public PlayedGameTest {
 protected:
  struct Change {
    const char* name;
    std::function<void()> happen, undo;
    bool isCelebrated = false;   // with a dialog over the lobby and its tabs
    bool isOnlyInLobby = false;  // tested with the lobby only
  };
  // A screen over the lobby, or one of the lobby's tabs.
  struct Screen {
    std::string name;
    ModuleType tab = ModuleType::None;
    void (*open)() = nullptr;  // null: opened by name
    bool showsAthlete = false;
  };

  static std::vector<Screen> ListScreens() {
    std::vector<Screen> screens = {
        {"athletes", ModuleType::AthleteList},
        {"shop", ModuleType::Shop},
        {"social", ModuleType::WholeSocial},
        {"events", ModuleType::Activity},
        {"lobby", ModuleType::Pvp},
        {"AthleteDetailDialog", {}, &OpenDetails<athletes::AthDetailTabType::AthAttr>, true},
        {"AthleteDetailDialog", {}, &OpenDetails<athletes::AthDetailTabType::AthSkin>, true},
        {"AthleteUpgradeDialog",
         {},
         [] {
           core::Open<athletes::AthleteUpgradeDialog>(athletes::AthUpgradeCtx{{}, shownAthlete});
         },
         true},
        {"AthleteBadgeListDialog",
         {},
         [] {
           core::Open<athletes::AthleteBadgeListDialog>(
               athletes::AthleteBadgeListCtx{{}, shownAthlete});
         },
         true},
        {"PvpSelectDialog", {}, [] { Context::Services<modes::PvPManager>().UseTicket(); }},
        {"ArenaSelectAttackDialog", {}, [] {
           const auto& rivals =
               Context::Services<modes::ArenaManager>().ArenaMatchData.OpponentList;
           core::Open<modes::ArenaSelectAttackDialog>(
               modes::ArenaSelectAttackCtx{{}, rivals.front()});
         }}};
    // Adds the dialogs that open without a context. One that needs a context is tested only if it
    // is listed above with a function that builds it.
    for (const std::string& dialog : ListDialogs()) {
      const auto* const found =
          engine::FindTemplate<core::Dialog<>>(fmt::format("Dialogs/{}", dialog));
      constexpr std::string_view Run = "BeatRunDialog";  // cannot open without a song
      if (found && !found->GetContextType() && dialog != Run) screens.push_back({dialog});
    }
    return screens;
  }
  const engine::SceneObject* Open(const Screen& screen) {
    if (screen.tab != ModuleType::None) {
      ui::HomeUI::InsHome()->ModuleShowImmediately(screen.tab);
      return ui::SceneMag::Instance().GetCurrent();
    }
    // After the removal of its athlete a screen cannot be opened again, and the null result reads
    // as "gone". The open screen must then have read as "gone" too, otherwise it is a fault.
    if (screen.showsAthlete && !HasShownAthlete()) return nullptr;
    screen.open ? screen.open() : void(core::OpenNamed(screen.name));
    const core::Dialog<>* const dialog = core::FindOpenNamed(screen.name);
    return dialog ? &dialog->GetObject() : nullptr;
  }
  void Close() {
    core::Dialog<>::CloseAllDialogs();
    ui::HomeUI::InsHome()->ModuleShowImmediately(ModuleType::Pvp);
    RunFor(0.3);
  }
  // All texts and marks on a screen, by the paths of their objects.
  using Texts = std::map<std::string, std::multiset<std::string>>;
  static Texts Read(const engine::Ref<const engine::SceneObject>& screen) {
    if (!screen) return {{"", {"gone"}}};
    Texts words;
    for (const std::string& word : GetVisibleTexts(*screen)) {
      const std::size_t end = word.find(": ");
      const std::string text = word.substr(end + 2);
      // Countdowns go on between two readings, so a text that starts with a digit and contains h,
      // m or s, such as "3h 20m", is replaced by the same words each time.
      const bool isTimeLeft = std::isdigit(text.front()) && text.find_first_of("hms") != text.npos;
      words[word.substr(0, end)].insert(isTimeLeft ? "time left" : text);
    }
    AddMarks(*screen, screen->GetName(), words);
    return words;
  }
  // Turns marks and the faces of buttons into words, so that a dot that stays after the change
  // counts as a difference like a wrong text. An inactive object is left out with all its
  // children.
  static void AddMarks(const engine::SceneObject& object, const std::string& place, Texts& words) {
    if (!object.IsActive()) return;
    const std::string& name = object.GetName();
    if (name.find("Dot") != name.npos || name.ends_with("Mark")) words[place].insert("marked");
    if (const auto* const button = object.GetComponent<ui::AnimatedButton>()) {
      words[place].insert(button->GetFace());
    }
    for (const engine::SceneObject* child : object.GetChildren()) {
      AddMarks(*child, place + "/" + child->GetName(), words);
    }
  }
  // Opens the screen again and reads its texts. Waits some seconds for them to match `expected`,
  // because the server may still have to answer.
  Texts ReopenAndRead(const Screen& screen, const Texts& expected) {
    const engine::Ref<const engine::SceneObject> shown = Open(screen);
    RunFor(1.5);
    Texts words = Read(shown);
    // Stops as soon as nothing differs. A lasting difference costs all ten rounds, 1.5 + 10 * 0.5
    // = 6.5 seconds with the first wait, and the last reading is returned.
    for (int i = 0; i < 10 && !FindOutdated(expected, words).empty(); ++i) {
      RunFor(0.5);
      words = Read(shown);
    }
    Close();
    return words;
  }
  // The texts come from a multiset and are therefore sorted, so their order on the screen makes no
  // difference. A path without texts gives "nothing".
  static std::string Join(const Texts& words, const std::string& place) {
    const auto found = words.find(place);
    return found == words.end() ? "nothing"
                                : fmt::format("\"{}\"", fmt::join(found->second, "\", \""));
  }
  // Returns the paths at which the texts differ.
  static std::set<std::string> FindOutdated(const Texts& open, const Texts& reopened) {
    std::set<std::string> places;
    for (const Texts* words : {&open, &reopened}) {
      for (const auto& [place, texts] : *words) {
        if (Join(open, place) != Join(reopened, place)) places.insert(place);
      }
    }
    return places;
  }
  // The outdated texts of an open screen, by path: what it shows, and what it should show.
  using Faults = std::map<std::string, std::string>;
  // If the open screen read A and the next two readings give B and B, then A is outdated. If they
  // give B and C, the path changes by itself and is skipped.
  Faults Compare(const Texts& open, const Screen& screen) {
    const Texts reopened = ReopenAndRead(screen, open);
    const std::set<std::string> outdated = FindOutdated(open, reopened);
    // Opens the screen once more, to skip texts that differ each time, such as suggestions.
    const std::set<std::string> changing =
        outdated.empty() ? outdated : FindOutdated(ReopenAndRead(screen, reopened), reopened);
    Faults faults;
    for (const std::string& place : outdated) {
      const auto has = [&](const char* part) { return place.find(part) != place.npos; };
      if (changing.contains(place) || has("items/social") || has("mailRedDot")) continue;
      if (has("osaPanel/rows")) continue;  // rankings show the time of their request
      faults[place] = fmt::format("{} instead of {}", Join(open, place), Join(reopened, place));
    }
    return faults;
  }
  // Runs one round for one screen. The undo comes last, since Compare opens the screen again and
  // needs the change to be still in effect.
  Faults FindFaults(const Change& change, const Screen& screen) {
    ChooseNewestAthlete();
    const engine::Ref<const engine::SceneObject> shown = Open(screen);
    RunFor(1.5);
    change.happen();
    RunFor(2);
    const Texts words = Read(shown);
    Close();
    Faults faults = Compare(words, screen);
    if (change.undo) change.undo();
    RunFor(0.3);
    return faults;
  }
  void Play(const Change& change) {
    for (const Screen& screen : ListScreens()) {
      // isOnlyInLobby takes precedence over isCelebrated. A celebrated change skips all tabs, the
      // lobby included, because its dialog would cover them.
      const bool isLobby = screen.tab == ModuleType::Pvp;
      if (change.isOnlyInLobby ? !isLobby : change.isCelebrated && screen.tab != ModuleType::None)
        continue;
      const Faults faults = FindFaults(change, screen);
      if (faults.empty()) continue;
      // Tries again, and reports only faults that occur twice, because friends and mail may arrive
      // at any moment.
      const Faults again = FindFaults(change, screen);
      for (const auto& [place, fault] : faults) {
        EXPECT_FALSE(again.contains(place))
            << screen.name << ", " << change.name << ": " << place << " shows " << fault;
      }
    }
  }

  // Pushes the balances, with `count` of everything that can be spent, and `progress` more
  // experience and trophies.
  static void PushBalances(pb::ItemBalanceResp items, std::optional<int> count = {},
                           int progress = 0) {
    constexpr int Spent[] = {101, 201, 301, 401, 801, 901, 1001, 1101, 1201, 1301, 122, 222, 10122};
    // The caller's balances stay as they were, since items is a copy, and the tests push them
    // again as the undo. The keys 501 and 601 are not in Spent, so count never reaches them: with
    // progress 3000, a value of 200 becomes 3200.
    for (auto& item : *items.mutable_currencybalance()) {
      if (count && std::ranges::count(Spent, item.key()) > 0) item.set_value(*count);
      if (item.key() == 501 || item.key() == 601) item.set_value(item.value() + progress);
    }
    net::ReceivePush("game.item.sync", ToJson(items));
  }
  // Holds the event by reference, so the event must outlive the returned function. AddOne and
  // RemoveNewest do, as constants of the namespace.
  std::function<void()> Ask(const SocketEvent<Empty, No>& event) {
    return [this, &event] {
      net::WsClient::Instance().SendEvent(event);
      SyncWithServer(0);
    };
  }
};

TEST_F(OpenScreensTest, UpdateAfterSpending) {
  const pb::ItemBalanceResp owned = SyncWithServer();
  Play({"no resources", [&] { PushBalances(owned, 0); }, [&] { PushBalances(owned); }});
}

TEST_F(OpenScreensTest, UpdateAfterRewards) {
  const pb::ItemBalanceResp owned = SyncWithServer();
  Play({"many resources", [&] { PushBalances(owned, 90'000); }, [&] { PushBalances(owned); }});
}

TEST_F(OpenScreensTest, UpdateAfterProgress) {
  const pb::ItemBalanceResp owned = SyncWithServer();
  Play({"new level and stage", [&] { PushBalances(owned, {}, 3000); }, [&] { PushBalances(owned); },
        true});
}

TEST_F(OpenScreensTest, UpdateAfterLanguageChange) {
  const auto setLanguage = [](const char* language) {
    return [language] {
      // The language must be set before the event is published, so that listeners that read it get
      // the new one.
      engine::Localisation::Instance().SetLanguage(language);
      core::Bus().Publish(core::EventChangeLang{});
    };
  };
  Play({"new language", setLanguage("de"), setLanguage("en"), false, true});
}

TEST_F(OpenScreensTest, UpdateWhenAthleteIsAdded) {
  Play({"added athlete", Ask(AddOne), Ask(RemoveNewest)});
}

TEST_F(OpenScreensTest, UpdateWhenAthleteIsRemoved) {
  // There must be an extra athlete to remove before the first screen. The undo then adds one again
  // for the next.
  Ask(AddOne)();
  RunFor(0.5);
  Play({"removed athlete", Ask(RemoveNewest), Ask(AddOne)});
}

TEST_F(OpenScreensTest, UpdateOnNewDay) {
  // There is no undo, so each round moves on by another day of 86,400 seconds: two screens without
  // faults take two days.
  Play({"next day", [&] { SyncWithServer(86'400); }});
}

TEST_F(OpenScreensTest, UpdateInNewWeek) {
  Play({"next week", [&] { SyncWithServer(7 * 86'400); }});
}

}  // namespace
}  // namespace racer::app
