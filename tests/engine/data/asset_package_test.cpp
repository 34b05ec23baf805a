/*
 * Downloads asset files from a small HTTP server in the same process and checks how AssetPackage
 * stores, loads and cleans them up. FileServer answers on a thread of its own, while Finish runs
 * frames on the test's thread until a download is done. The fixture publishes a build with one
 * manifest, which in turn lists one text file. A test therefore has to download the manifest, load
 * it, and then download what is missing before the text can be found.
 */
#include "engine/data/asset_package.h"

#include <boost/asio.hpp>
#include <boost/beast.hpp>
#include <thread>

#include "engine/data/asset_files.h"
#include "engine/data/assets.h"
#include "engine/data/encoding.h"
#include "engine/data/files.h"
#include "support/engine_test.h"

namespace racer::engine {
namespace {

namespace http = boost::beast::http;
using boost::asio::ip::tcp;

// Serves texts by path on loopback, one connection after the other.
class FileServer {
 public:
  // The thread starts in the body, when the acceptor already listens, so a client may connect
  // before the first accept.
  explicit FileServer(std::map<std::string, std::string> files) : files(std::move(files)) {
    thread = std::thread([this] {
      while (Serve(acceptor.accept())) {
      }
    });
  }
  // Connects and closes without sending a request. Serve then fails to read and ends the loop;
  // without this, accept would block and join would wait forever.
  ~FileServer() {
    tcp::socket(context).connect(acceptor.local_endpoint());
    thread.join();
  }
  std::string GetUrl() const {
    return fmt::format("http://127.0.0.1:{}/build", acceptor.local_endpoint().port());
  }

  // Atomic because the test's thread and the server's thread both use them.
  std::atomic<int> outages = 0, requests = 0;

 private:
  // Returns false for a connection without a request, which ends the server.
  bool Serve(tcp::socket socket) {
    boost::beast::flat_buffer buffer;
    http::request<http::string_body> request;
    boost::system::error_code error;
    http::read(socket, buffer, request, error);
    if (error) return false;
    ++requests;
    const auto found = files.find(std::string(request.target()));
    http::response<http::string_body> response(http::status::ok, 11);
    // An outage is used up only by a request for a file that exists; an unknown path gets the same
    // answer without counting.
    if (found == files.end() || (outages > 0 && outages--)) {
      response.result(http::status::not_found);
    } else {
      response.body() = found->second;
    }
    // Each connection carries one request, since Serve reads only once.
    response.keep_alive(false);
    response.prepare_payload();
    http::write(socket, response, error);
    return true;
  }

  std::map<std::string, std::string> files;
  boost::asio::io_context context;
  // Port 0 lets the system choose a free port, which GetUrl then reads from the acceptor.
  tcp::acceptor acceptor{context, {boost::asio::ip::address_v4::loopback(), 0}};
  std::thread thread;
};

class AssetPackageTest : public test::EngineTest {
 protected:
  AssetPackageTest() {
    package.Initialize();
    build.timestamp = 5;
    build.downloadUrl = server.GetUrl();
    build.data = {{"main", "manifest.1", std::ssize(manifest), {}}};
    package.Publish(build);
  }
  // Takes back the replacement that a test may have registered, so that it does not reach later
  // tests.
  ~AssetPackageTest() override { SetAssetFile("test/notes.txt", {}); }

  std::shared_ptr<AssetDownload> Download(std::vector<AssetFile> files) {
    return package.Download(std::move(files), server.GetUrl());
  }
  AssetDownload::Status Finish(const std::shared_ptr<AssetDownload>& download) {
    // Gives up after 2000 rounds, so a download that hangs yields a wrong status and not an
    // endless test.
    for (int i = 0; i < 2000 && !download->IsDone(); ++i) {
      usleep(500);
      RunFrames(1);
    }
    return download->GetStatus();
  }

  // Must be declared before `server`, which copies it. The size 9 is the length of "new notes".
  const std::string manifest =
      fmt::format(R"([{{"name":"test/notes.txt","file":"notes.1","size":9,"hash":"{}"}}])",
                  GetMd5("new notes"));
  FileServer server{{{"/build/manifest.1", manifest},
                     {"/build/notes.1", "new notes"},
                     {"/build/versions.json", "new notes"}}};
  AssetPackage& package = AssetPackage::Instance();
  AssetVersions build;
};

TEST_F(AssetPackageTest, DownloadedAssetsReplaceTheInstalledOnes) {
  EXPECT_EQ(package.GetVersions().timestamp, 0);
  EXPECT_FALSE(AssetPackage::Exists(build.data[0]));
  EXPECT_FALSE(package.Load(build.data[0]));
  // The first request fails, and Retry continues with the same download object. Its byte count
  // must then equal the total, without counting the failed attempt.
  server.outages = 1;
  const auto download = Download(build.data);
  EXPECT_EQ(Finish(download), AssetDownload::Status::Failed);
  package.Retry(download);
  EXPECT_EQ(Finish(download), AssetDownload::Status::Success);
  EXPECT_EQ(download->GetDownloadedBytes(), download->GetTotalBytes());
  EXPECT_EQ(package.FindMissing({"manifest.1"}).size(), 1u);

  EXPECT_TRUE(package.Differs(build.data[0]));
  EXPECT_TRUE(package.Load(build.data[0]));
  EXPECT_FALSE(package.Differs(build.data[0]));
  // Loading the manifest alone does not provide the text; the file it lists is still missing.
  EXPECT_EQ(FindAsset<TextAsset>("test/notes.txt"), nullptr);
  EXPECT_EQ(Finish(Download(package.FindMissing({"main"}))), AssetDownload::Status::Success);
  EXPECT_EQ(FindAsset<TextAsset>("test/notes.txt")->GetText(), "new notes");
  EXPECT_TRUE(package.FindMissing({"main"}).empty());

  ASSERT_TRUE(WriteVersions(*AssetPackage::GetPath("versions.json"), build));
  // Imitates a restart: the registration is dropped, and Initialize has to restore it from the
  // files on disk.
  SetAssetFile("test/notes.txt", {});
  package.Initialize();
  EXPECT_EQ(package.GetVersions().timestamp, 5);
  EXPECT_TRUE(FindAssetFile("test/notes.txt")) << "must be found after a restart";
}

TEST_F(AssetPackageTest, FilesOfTwoDownloadsAreFetchedOnce) {
  const auto first = Download(build.data), second = Download(build.data);
  EXPECT_EQ(Finish(first), AssetDownload::Status::Success);
  EXPECT_EQ(Finish(second), AssetDownload::Status::Success);
  // The second download asks for the manifest while the first is still under way, and must share
  // its result.
  EXPECT_EQ(server.requests, 1);
}

TEST_F(AssetPackageTest, RejectsUnexpectedOrUnsafeFiles) {
  // The cases are a wrong size, a wrong hash, a path out of the folder, a file the server lacks,
  // and the name of the package's own version list. The server does offer the last one with the
  // right size, so only its name can rule it out.
  for (AssetFile bad : {AssetFile{"a", "notes.1", 8, ""}, AssetFile{"a", "notes.1", 9, "0123"},
                        AssetFile{"a", "../notes.1", 9, ""}, AssetFile{"a", "none", 9, ""},
                        AssetFile{"a", "versions.json", 9, ""}}) {
    EXPECT_EQ(Finish(Download({bad})), AssetDownload::Status::Failed) << bad.file;
    EXPECT_FALSE(AssetPackage::Exists(bad));
  }
  for (const char* name : {"", ".", "..", "a/b", "/etc/passwd", ".hidden", "a b"}) {
    EXPECT_EQ(AssetPackage::GetPath(name), std::nullopt) << name;
  }
}

TEST_F(AssetPackageTest, OldFilesAreDeletedAfterAMonth) {
  Finish(Download(build.data));
  ASSERT_TRUE(WriteVersions(*AssetPackage::GetPath("versions.json"), build));
  for (const char* name : {"old", "young", "manifest.1"}) {
    const std::filesystem::path path = *AssetPackage::GetPath(name);
    // The manifest is there already and must keep its content; only the other two files are made
    // up.
    if (!std::filesystem::exists(path)) ASSERT_TRUE(WriteFile(path, "x"));
    const auto age = std::chrono::days(std::string_view(name) == "young" ? 10 : 40);
    // Set after writing, because writing would make the file new again.
    std::filesystem::last_write_time(path, std::filesystem::file_time_type::clock::now() - age);
  }
  package.Initialize();
  EXPECT_FALSE(std::filesystem::exists(*AssetPackage::GetPath("old")));
  EXPECT_TRUE(std::filesystem::exists(*AssetPackage::GetPath("young")));
  // The manifest is as old as "old" but belongs to the build in versions.json, so it stays.
  EXPECT_TRUE(AssetPackage::Exists(build.data[0]));
}

TEST(AssetSize, IsFormattedWithUnit) {
  EXPECT_EQ(GetSizeText(0), "0 B");
  // Units are steps of 1024: 1300 / 1024 is 1.27, shown as 1.3. GB is the largest unit here, so 5
  // trillion bytes stay in GB.
  EXPECT_EQ(GetSizeText(1300), "1.3 KB");
  EXPECT_EQ(GetSizeText(1'250'000), "1.2 MB");
  EXPECT_EQ(GetSizeText(5'000'000'000'000), "4656.6 GB");
}

}  // namespace
}  // namespace racer::engine
