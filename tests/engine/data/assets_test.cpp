/*
 * Checks that assets are found by name and type and that loads share handles. The fixture puts a
 * real PNG and a text with a PNG's name into the data folder and registers both, so that a load
 * can succeed or fail in decoding. Callbacks run while frames run, so the tests start loads, let
 * frames pass in WaitFor and then compare the journal that the callbacks have filled.
 */
#include "engine/data/assets.h"

#include "engine/data/asset_files.h"
#include "engine/data/files.h"
#include "engine/host/device.h"
#include "engine/render/picture.h"
#include "engine/render/texture.h"
#include "support/engine_test.h"

namespace racer::engine {
namespace {

class AssetsTest : public test::EngineTest {
 protected:
  AssetsTest() {
    const auto folder = Device::GetDataFolder();
    // 3 x 2 pixels with 4 bytes each need 24 bytes.
    SavePng({3, 2, std::vector<std::uint8_t>(24, 255)}, folder / "a.png");
    WriteFile(folder / "b.png", "no picture");
    SetAssetFile("test/a.png", folder / "a.png");
    SetAssetFile("test/b.png", folder / "b.png");
  }
  ~AssetsTest() override {
    SetAssetFile("test/a.png", {});
    SetAssetFile("test/b.png", {});
  }
  void WaitFor(const AssetHandle& handle) {
    // The limit of 1000 rounds lets a load that hangs end in failed expectations instead of
    // blocking the whole run.
    for (int i = 0; i < 1000 && !handle.IsDone(); ++i) {
      usleep(500);
      RunFrames(1);
    }
    RunFrames(2);
  }
  std::string journal;
  AssetHandle::Action Note(std::string text) {
    return [this, text](AssetHandle& handle) {
      journal += text + (handle.Get<Texture>() ? "+ " : "- ");
    };
  }
};

TEST_F(AssetsTest, FindsAssetsByNameAndType) {
  EXPECT_EQ(FindAsset<Texture>("test/a.png")->GetWidth(), 3);
  EXPECT_EQ(FindAsset<Texture>("test/a.png"), FindAsset<Texture>("test/a.png"));
  EXPECT_EQ(FindAsset<Texture>("lang/../test/a.png"), nullptr);
  EXPECT_EQ(FindAsset<Texture>("test/b.png"), nullptr);
  EXPECT_EQ(FindAsset<TextAsset>("test/b.png")->GetText(), "no picture");
  EXPECT_NE(FindAsset<Sprite>("coins"), nullptr);
  EXPECT_TRUE(HasAsset<Texture>("test/a.png"));
  EXPECT_FALSE(HasAsset<Texture>("test/c.png"));
  EXPECT_TRUE(HasAsset<Sprite>("coins"));
}

TEST_F(AssetsTest, LoadsShareAHandleUntilTheLastRelease) {
  const auto first = LoadAsset<Texture>("test/a.png", Note("1"));
  const auto second = LoadAsset<Texture>("test/a.png", Note("2"));
  // "4" is registered while callbacks already run, so it has to queue behind "3".
  first->OnDone([&](AssetHandle& handle) { handle.OnDone(Note("4")); });
  first->OnDone(Note("3"));
  EXPECT_EQ(first, second);
  EXPECT_FALSE(first->IsDone());
  WaitFor(*first);
  EXPECT_EQ(journal, "1+ 2+ 3+ 4+ ");
  const auto third = LoadAsset<Texture>("test/a.png", Note("5"));
  EXPECT_EQ(journal, "1+ 2+ 3+ 4+ ") << "must not run inside the call";
  RunFrames(1);
  EXPECT_EQ(journal, "1+ 2+ 3+ 4+ 5+ ");
  // Three loads have returned one handle, so it takes three releases to unload the texture; the
  // fourth must do no harm.
  const Ref<Texture> texture = first->Get<Texture>();
  first->Release();
  second->Release();
  EXPECT_TRUE(texture);
  third->Release();
  third->Release();
  EXPECT_FALSE(texture);
  EXPECT_NE(FindAsset<Texture>("test/a.png"), nullptr);
}

TEST_F(AssetsTest, FailuresAndEarlyReleasesEndQuietly) {
  bool hasFailed = false;
  EXPECT_EQ(LoadAsset<Texture>("test/c.png", Note("x"), [&] { hasFailed = true; }), nullptr);
  EXPECT_TRUE(hasFailed);
  // The file exists, so there is a handle, and the failure shows as a finished handle without a
  // texture. A name without a file gives no handle at all.
  const auto damaged = LoadAsset<Texture>("test/b.png", Note("damaged"));
  const auto unwanted = LoadAsset<Texture>("test/a.png", Note("unwanted"));
  unwanted->Release();
  WaitFor(*damaged);
  WaitFor(*unwanted);
  EXPECT_EQ(journal, "damaged- ");
  EXPECT_EQ(unwanted->Get<Texture>(), nullptr);
  const auto icon = LoadAsset<Sprite>("coins");
  icon->Release();
  EXPECT_NE(icon->Get<Sprite>(), nullptr) << "must not unload a shared sprite";
}

}  // namespace
}  // namespace racer::engine
