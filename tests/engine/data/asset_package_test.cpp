#include "engine/data/asset_package.h"

#include "engine/data/asset_files.h"
#include "engine/data/assets.h"
#include "engine/data/encoding.h"
#include "engine/data/files.h"
#include "engine/task/waits.h"
#include "support/engine_test.h"

namespace racer::engine {
namespace {

// A server's folder, which fails as often as told.
std::map<std::string, std::string> served;
int outages = 0;

Task<std::optional<std::string>> Serve(std::string address, AssetPackage::Progress progress) {
  co_await NextFrame();
  if (outages > 0 && outages--) co_return std::nullopt;
  const auto found = served.find(address);
  if (found == served.end()) throw std::runtime_error("404");
  progress(1);
  co_return found->second;
}

class AssetPackageTest : public test::EngineTest {
 protected:
  AssetPackageTest() {
    outages = 0;
    served = {{"https://assets/notes.1", "new notes"}};
    served["https://assets/manifest.1"] =
        fmt::format(R"([{{"name":"test/notes.txt","file":"notes.1","size":9,"hash":"{}"}}])",
                    GetMd5("new notes"));
    package.SetFetch(&Serve);
    package.Initialize();
    build.timestamp = 5;
    build.downloadUrl = "https://assets/";
    build.data = {Offer("main", "manifest.1")};
    package.Publish(build);
  }
  ~AssetPackageTest() override { SetAssetFile("test/notes.txt", {}); }

  AssetFile Offer(const std::string& name, const std::string& file) const {
    return {name, file, std::ssize(served["https://assets/" + file]), {}};
  }
  AssetDownload::Status Finish(const std::shared_ptr<AssetDownload>& download) {
    for (int i = 0; i < 1000 && !download->IsDone(); ++i) {
      usleep(200);
      RunFrames(1);
    }
    return download->GetStatus();
  }

  AssetPackage& package = AssetPackage::Instance();
  AssetVersions build;
};

TEST_F(AssetPackageTest, DownloadedAssetsReplaceTheInstalledOnes) {
  EXPECT_EQ(package.GetVersions().timestamp, 0);
  EXPECT_FALSE(AssetPackage::Exists(build.data[0]));
  EXPECT_FALSE(package.Load(build.data[0]));
  outages = 1;
  const auto manifest = package.Download(build.data);
  EXPECT_EQ(Finish(manifest), AssetDownload::Status::Failed);
  package.Retry(manifest);
  EXPECT_EQ(Finish(manifest), AssetDownload::Status::Success);
  EXPECT_EQ(manifest->GetDownloadedBytes(), manifest->GetTotalBytes());
  EXPECT_EQ(package.FindMissing({"manifest.1"}).size(), 1u);

  EXPECT_TRUE(package.Differs(build.data[0]));
  EXPECT_TRUE(package.Load(build.data[0]));
  EXPECT_FALSE(package.Differs(build.data[0]));
  EXPECT_EQ(FindAsset<TextAsset>("test/notes.txt"), nullptr);
  EXPECT_EQ(Finish(package.Download(package.FindMissing({"main"}))),
            AssetDownload::Status::Success);
  EXPECT_EQ(FindAsset<TextAsset>("test/notes.txt")->GetText(), "new notes");
  EXPECT_TRUE(package.FindMissing({"main"}).empty());

  ASSERT_TRUE(WriteVersions(*AssetPackage::GetPath("versions.json"), build));
  SetAssetFile("test/notes.txt", {});
  package.Initialize();
  EXPECT_EQ(package.GetVersions().timestamp, 5);
  EXPECT_TRUE(FindAssetFile("test/notes.txt")) << "found again after a restart";
}

TEST_F(AssetPackageTest, RefusesFilesThatAreNotWhatWasAnnounced) {
  for (AssetFile bad : {AssetFile{"a", "notes.1", 8, ""}, AssetFile{"a", "notes.1", 9, "0123"},
                        AssetFile{"a", "../notes.1", 9, ""}, AssetFile{"a", "none", 9, ""}}) {
    EXPECT_EQ(Finish(package.Download({bad})), AssetDownload::Status::Failed) << bad.file;
    EXPECT_FALSE(AssetPackage::Exists(bad));
  }
  for (const char* name : {"", ".", "..", "a/b", "/etc/passwd", ".hidden", "a b"}) {
    EXPECT_EQ(AssetPackage::GetPath(name), std::nullopt) << name;
  }
}

TEST(AssetSize, ReadsWell) {
  EXPECT_EQ(GetSizeText(0), "0 B");
  EXPECT_EQ(GetSizeText(1300), "1.3 KB");
  EXPECT_EQ(GetSizeText(1'250'000), "1.2 MB");
  EXPECT_EQ(GetSizeText(5'000'000'000'000), "4656.6 GB");
}

}  // namespace
}  // namespace racer::engine
