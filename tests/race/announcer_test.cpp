/*
 * Plays announcer lines in a test screen and watches which clip sounds and which commentary is
 * shown. The fixture loads the announcer template, and the tests send it BroadcastState messages
 * and then advance the frames. Until an athlete runs, lines wait for each other; from then on a
 * new recording replaces the current one. Run state, announcer and audio source are shared through
 * the fixture, so a test that replaces the screen has to fetch the last two again.
 */
#include <filesystem>

#include "core/audio/audio_source_controller.h"
#include "engine/data/assets.h"
#include "engine/data/files.h"
#include "engine/host/device.h"
#include "engine/text/text.h"
#include "engine/ui/graphic.h"
#include "hud_race.h"
#include "race/results/broadcast_item.h"
#include "race/stage/broadcast_core.h"

namespace racer::race {
namespace {

using namespace engine;

const std::string Start = "AudioClips/SFX_Common_Start", Donut = "AudioClips/SFX_Eat_Donut",
                  Cow = "AudioClips/SFX_Cow_Moot";

class AnnouncerTest : public test::WidgetTest {
 protected:
  AnnouncerTest() {
    run = &SceneObject::Create("run").AddComponent<ScriptedRun>();
    Show(R"(<Use template="Race/announcer" name="announcer"/>)");
    Run(0);
    announcer = BroadcastCore::Instance();
    source = screen->GetComponentInChildren<AudioSource>();
    // Waits for all three clips, so that the results do not depend on how fast the worker thread
    // is.
    for (const auto& name : {Start, Donut, Cow}) {
      while (!FindAsset<AudioClip>(name)->IsReady()) Run(0);  // created on a worker thread
    }
  }

  void Announce(const std::string& clip, int announcerId = 1) {
    response::BroadcastState entry;
    entry.set_announcerid(announcerId);
    entry.set_broadcastfilename(clip);
    announcer->NewBroadcast(entry);
  }
  // The clip that is playing; empty if there is none.
  std::string GetPlaying() const {
    // Silence gives an empty name and an unexpected clip gives "another one", so a failed
    // comparison tells the two apart.
    if (!source->IsPlaying()) return "";
    for (const auto& name : {Start, Donut, Cow}) {
      if (source->clip == FindAsset<AudioClip>(name)) return name;
    }
    return "another one";
  }

  // Returns all clips that play in the next ten seconds, in order.
  std::vector<std::string> GetAllPlaying() {
    std::vector<std::string> played;
    // 600 frames make ten seconds at 60 frames a second. The clip is sampled before each frame, so
    // one that already plays at the call is included.
    for (int i = 0; i < 600; ++i) {
      const std::string now = GetPlaying();
      // A clip is noted only when it differs from the last one noted. The same clip twice in a row
      // therefore counts once, even with silence between.
      if (!now.empty() && (played.empty() || played.back() != now)) played.push_back(now);
      Run(0);
    }
    return played;
  }

  Ref<ScriptedRun> run;
  Ref<BroadcastCore> announcer;
  Ref<AudioSource> source;
};

TEST_F(AnnouncerTest, LinesAreQueuedUntilAthletesRun) {
  Announce(Start);
  Announce(Donut);
  Announce("a line that nobody recorded");
  Announce(Cow);
  Announce(Start, 0);  // no announcer
  // The line without a recording is passed over and does not hold up Cow behind it.
  EXPECT_EQ(GetAllPlaying(), (std::vector<std::string>{Start, Donut, Cow}));

  Announce(Start);
  Announce(Donut);
  run->Reach(1, GameCoreState::Running);
  Announce(Cow);
  // Cow cuts off Start at once, and Donut, still waiting, is not played before it.
  EXPECT_EQ(GetPlaying(), Cow);
  Announce("a line that nobody recorded");
  // A line without a recording does not silence the one that is playing.
  EXPECT_EQ(GetPlaying(), Cow);
  run->Reach(1, GameCoreState::Prepare);
  EXPECT_EQ(GetAllPlaying(), std::vector<std::string>{Cow});  // the waiting ones are dropped
  Announce(Donut);
  Announce(Cow);
  EXPECT_EQ(GetPlaying(), Donut);
  announcer->StopBroadcastAudio();
  // Stopping ends Donut and also drops Cow, which was waiting; the announcer itself stays usable,
  // as the next line shows.
  EXPECT_EQ(GetAllPlaying(), std::vector<std::string>());
  Announce(Donut);
  EXPECT_EQ(GetPlaying(), Donut);
}

// The first line is due in the frame in which the race shows its interface.
TEST_F(AnnouncerTest, FirstLineIsPlayed) {
  // The announcer of the fixture goes with its screen, so both references are fetched again below,
  // after the new one has become active.
  Destroy(screen);
  Show(R"(<Object name="hud" active="false"><Use template="Race/announcer"/></Object>)");
  screen->Find("hud")->SetActive(true);
  announcer = BroadcastCore::Instance();
  source = announcer->GetComponentInChildren<AudioSource>();
  // No frame runs between SetActive and this call, so the announcer has to accept a line straight
  // after its activation.
  Announce(Start);
  EXPECT_EQ(GetAllPlaying(), std::vector<std::string>{Start});
}

TEST_F(AnnouncerTest, FreesTheVoiceOfItsLinesAtTheEnd) {
  // The recording is named after the finished text, with the placeholder Pip already filled in.
  const char* const voice = "AudioVoice/announcer_12/Pip wins! What a race!";
  response::BroadcastState entry;
  entry.set_announcerid(1);
  entry.set_contentid(12);
  entry.add_placeholder("Pip");
  announcer->NewBroadcast(entry);
  EXPECT_TRUE(HasLoaded<AudioClip>(voice));
  run->Reach(1, GameCoreState::Running);
  Announce(Start);
  announcer->StopBroadcastAudio();
  // No frame has run since the stop, so the voice has to be released within the call.
  EXPECT_FALSE(HasLoaded<AudioClip>(voice));
  EXPECT_TRUE(HasLoaded<AudioClip>(Start));  // others use it, too
}

// The text of a line appears when its recording starts.
TEST_F(AnnouncerTest, SimultaneousLinesBeforeStartAreAllPlayed) {
  response::BroadcastState entry;
  entry.set_announcerid(1);
  entry.set_broadcastfilename(Start);
  const auto getNewest = [&] {
    return screen->Find("lines")->GetChildren().back()->GetComponentInChildren<Text>()->GetText();
  };
  for (const int content : {2, 11}) {
    entry.set_contentid(content);
    announcer->NewBroadcast(entry);
    // Takes effect in the next round: content 2 is sent with Start, content 11 with Cow.
    entry.set_broadcastfilename(Cow);
  }
  EXPECT_EQ(GetPlaying(), Start);
  // The second line is already waiting here, but its text must not show yet; the last check would
  // fail if it did.
  const std::string first = getNewest();
  EXPECT_EQ(GetAllPlaying(), (std::vector<std::string>{Start, Cow}));
  EXPECT_NE(getNewest(), first);
}

TEST_F(AnnouncerTest, IsSilentWhileSoundEffectsAreOff) {
  source->SetIsMuted(true);
  Announce(Start);
  EXPECT_EQ(GetPlaying(), "");
  source->SetIsMuted(false);
  Announce(Donut);  // the muted line is not played later
  // If the muted line had been queued, Start would play here.
  EXPECT_EQ(GetPlaying(), Donut);
}

TEST_F(AnnouncerTest, CommentaryMovesUpLineByLine) {
  SceneObject& lines = *screen->Find("lines");
  const auto isWhite = [](const SceneObject& line) {
    return line.Find("broadcastDetail")->GetComponent<Graphic>()->GetColor() == Color();
  };
  // The last line arrives while the one before it is still moving.
  for (const double wait : {1.0, 1.0, 1.0, 1.0, 0.05, 1.0}) {
    // The wait follows each line, so the 0.05 s after the fifth let the sixth arrive during its
    // movement.
    announcer->ShowBroadcastItem(1, "Pip flies past Bruno, and the hill has only begun! Oh my!");
    Run(wait);
  }
  std::vector<SceneObject*> shown = lines.GetChildren();
  ASSERT_EQ(shown.size(), BroadcastCore::MaxItemCount);
  // Children keep their place when a row is reused, so the newest line is the first child.
  // Rotating by one puts the rows in order of age, with the newest last.
  std::rotate(shown.begin(), shown.begin() + 1, shown.end());  // the first row has been reused
  for (std::size_t i = 0; i < shown.size(); ++i) {
    EXPECT_EQ(isWhite(*shown[i]), i + 1 == shown.size());
    if (i == 0) continue;
    // With y pointing up, each line lies below its predecessor by its own height. The first one
    // has no predecessor and is skipped.
    const float step = shown[i - 1]->GetTransform().GetLocalPosition().y -
                       shown[i]->GetTransform().GetLocalPosition().y;
    EXPECT_NEAR(step, shown[i]->GetRect()->GetHeight(), 0.1f) << i;
  }
  // The newest line fills the window, however long it is.
  const RectTransform& newest = *shown.back()->GetRect();
  EXPECT_NEAR(newest.GetLocalPosition().y + newest.GetLocalRect().y,
              lines.GetRect()->GetLocalRect().y, 0.1f);
  EXPECT_GT(newest.GetHeight(), 80);
  EXPECT_NEAR(newest.GetHeight(), lines.GetParent()->GetRect()->GetHeight(), 0.1f);
}

TEST_F(AnnouncerTest, CommentaryContainsAthleteNames) {
  // An inserted name is not searched for placeholders again, so its own {0} stays as it is.
  EXPECT_EQ(BroadcastCore::GetBroadcastValue(12, {"Pip {0}"}), "Pip {0} wins! What a race!");
  // With five names the text comes back unfilled, and an unknown id gives an empty text.
  EXPECT_EQ(BroadcastCore::GetBroadcastValue(12, {"1", "2", "3", "4", "5"}),
            "{0} wins! What a race!");
  EXPECT_EQ(BroadcastCore::GetBroadcastValue(11, {}), "Only 100 metres to go!");
  EXPECT_EQ(BroadcastCore::GetBroadcastValue(-1, {"Pip"}), "");
}

TEST(BroadcastVoiceTest, RecordingsStayInTheirFolder) {
  // The data folder belongs to the whole program, so it is put back at the end for the tests that
  // follow.
  const auto before = Device::GetDataFolder();
  const auto folder = std::filesystem::temp_directory_path() / "announcer_test";
  std::filesystem::remove_all(folder);
  Device::SetDataFolder(folder);
  EXPECT_TRUE(BroadcastVoiceExt::SaveBroadcastVoice("voice", "hello.ogg"));
  EXPECT_EQ(ReadFile(folder / "BroadcastVoice/hello.ogg"), "voice");
  // Only a plain file name is accepted: empty names, dot names and anything with a separator are
  // refused, so nothing is written outside the folder.
  for (const std::string name : {"", ".", "..", "../out.ogg", "/tmp/out.ogg", "a/b.ogg"}) {
    EXPECT_FALSE(BroadcastVoiceExt::SaveBroadcastVoice("voice", name)) << name;
  }
  Device::SetDataFolder(before);
  std::filesystem::remove_all(folder);
}

}  // namespace
}  // namespace racer::race
