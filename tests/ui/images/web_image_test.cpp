/*
 * Checks how pictures from the web are downloaded, cached and put on widgets, against an HTTP
 * server that runs on a thread of its own on loopback. A test starts a request through a loader or
 * a widget, runs the engine until a condition holds, and then compares sprites, journal texts,
 * cached files and the server's request counts. The width of a picture identifies it, so the size
 * of a sprite tells which address it came from. Results arrive from other threads, so tests poll
 * with WaitFor instead of expecting them right after the call.
 */
#include "ui/images/web_image.h"

#include <boost/asio.hpp>
#include <boost/beast.hpp>
#include <fstream>
#include <map>
#include <mutex>
#include <thread>

#include "engine/data/files.h"
#include "engine/host/device.h"
#include "engine/render/picture.h"
#include "engine/widgets/list_view.h"
#include "progression/player/player_head.h"
#include "social/profile/user_head_frame.h"
#include "support/widget_test.h"
#include "ui/images/async_image.h"
#include "ui/images/image_util.h"
#include "ui/images/web_image_loader.h"

namespace racer::ui {
namespace {

using namespace engine;

namespace asio = boost::asio;
namespace http = boost::beast::http;

// A web server on loopback. "/7.png" is an image 7 pixels wide, and "/7.png?large" one with the
// largest allowed file. "/text.png" is not an image. All other paths are missing.
class ImageServer {
 public:
  // Port 0 lets the system choose a free port, which is read back for Url. The thread starts in
  // the constructor body, when the mutex and the map that Serve uses already exist.
  ImageServer() : acceptor(context, {asio::ip::address_v4::loopback(), 0}) {
    port = acceptor.local_endpoint().port();
    thread = std::thread([this] {
      while (Serve()) continue;
    });
  }
  ~ImageServer() {
    // The flag must be set before connecting. The server thread is blocked in accept, and this
    // connection wakes it, so that Serve sees the flag and returns false. Without the join,
    // destroying the running thread object would end the program.
    isStopping = true;
    asio::ip::tcp::socket(context).connect({asio::ip::address_v4::loopback(), port});
    thread.join();
  }

  // Takes the path without its leading slash, which is also the form of the keys in GetRequests.
  std::string Url(const std::string& path) const {
    return fmt::format("http://127.0.0.1:{}/{}", port, path);
  }
  // Returns how often each path was requested.
  std::map<std::string, int> GetRequests() const {
    // The server thread may be adding to the map at this moment, so the caller gets a copy made
    // under the lock.
    const std::lock_guard lock(mutex);
    return requests;
  }

  // Returns the bytes of a PNG file of the given width and a height of 2. The pixel data takes 4
  // bytes for each pixel, so width 5 needs 5 * 2 * 4 = 40 bytes, which is width * 8.
  static std::string MakePicture(int width) {
    const auto path = Device::GetDataFolder() / "made.png";
    SavePng({width, 2, std::vector<std::uint8_t>(width * 8, 255)}, path);
    return ReadFile(path).value();
  }

 private:
  // Answers one request on one connection, then returns true so that the thread waits for the
  // next. Requests are thus served one after another.
  bool Serve() {
    asio::ip::tcp::socket socket = acceptor.accept();
    if (isStopping) return false;
    boost::beast::flat_buffer buffer;
    http::request<http::string_body> request;
    boost::system::error_code error;
    http::read(socket, buffer, request, error);
    // The query stays in the key, so different queries for the same picture are counted apart.
    const std::string path(request.target().substr(1));
    {
      const std::lock_guard lock(mutex);
      ++requests[path];
    }
    http::response<http::string_body> response(http::status::ok, 11);
    // atoi stops at the first character that is no digit: "7.png?large" gives 7, while "text.png"
    // and "missing.png" give 0 and go on to the other branches.
    const int width = std::atoi(path.c_str());
    if (width > 0) {
      response.body() = MakePicture(width);
      // The added bytes are zeros after the end of the picture, so its content and width stay the
      // same while the file grows to the limit.
      if (path.ends_with("?large")) response.body().resize(WebImageDownloadManager::LargestFile);
    } else if (path == "text.png") {
      response.body() = "no picture";
    } else {
      response.result(http::status::not_found);
    }
    // Serve reads a single request from each connection, so the client is told not to send another
    // on it. The payload is prepared last because the length is taken from the finished body.
    response.keep_alive(false);
    response.prepare_payload();
    http::write(socket, response, error);
    return true;
  }

  // Must stay above the acceptor, which is built from it and has to be destroyed before it.
  asio::io_context context;
  asio::ip::tcp::acceptor acceptor;
  unsigned short port;
  // Written by the test's thread and read by the server's, hence atomic.
  std::atomic<bool> isStopping = false;
  mutable std::mutex mutex;
  std::map<std::string, int> requests;
  std::thread thread;
};

// Joins the callbacks of the loaders into one text, so that a single comparison checks which were
// called and in what order.
struct Journal : Tracked {
  void OnLoaded(const Ref<Sprite>& sprite) {
    lines += fmt::format("loaded {} ", sprite->GetNativeSize().x);
  }
  void OnError(const std::string& message) { lines += message + " "; }
  void OnCancel() { lines += "cancelled "; }
  void OnEnd() { lines += "end "; }
  void OnShown(bool isShown) { lines += isShown ? "shown " : "not shown "; }
  // Empties the text as well, so that the next check sees just what came after this one.
  std::string Take() { return std::exchange(lines, {}); }
  std::string lines;
};

class WebImageTest : public test::WidgetTest {
 protected:
  WebImageTest() { server = std::make_unique<ImageServer>(); }

  // Alternates between giving other threads a millisecond and letting the engine run without
  // advancing its time. The 5000 rounds turn a condition that never comes true into a failed test
  // instead of a hang. The condition is evaluated once more at the end, so it must not change
  // anything.
  template <class Condition>
  void WaitFor(Condition condition) {
    for (int i = 0; i < 5000 && !condition(); ++i) {
      test::WaitForOtherThreads(std::chrono::milliseconds(1));
      Run(0);
    }
    EXPECT_TRUE(condition());
  }
  // Returns a loader that reports to the journal; the caller still has to set a target and start
  // it. The vector shares ownership of the loader, so the reference stays valid for the whole
  // test, even when the vector grows.
  WebImageLoader& MakeLoader(const std::string& url) {
    loaders.push_back(WebImageLoader::Get());
    return loaders.back()
        ->SetUrl(url)
        .WithLoadedSpriteAction(Bind<&Journal::OnLoaded>(&journal))
        .WithErrorAction(Bind<&Journal::OnError>(&journal))
        .WithCancelAction(Bind<&Journal::OnCancel>(&journal))
        .WithEndAction(Bind<&Journal::OnEnd>(&journal));
  }
  Image& MakeImage() {
    return SceneObject::CreateRect("image", &SceneObject::CreateRect("panel"))
        .AddComponent<Image>();
  }
  // Gives 0 while there is no sprite, so that it can be polled before the picture arrives.
  static float GetWidth(const Image& image) {
    return image.GetSprite() ? image.GetSprite()->GetNativeSize().x : 0;
  }

  std::unique_ptr<ImageServer> server;
  Journal journal;
  std::vector<std::shared_ptr<WebImageLoader>> loaders;
};

// A list of 1000 players who share 200 images, which can be told apart by their widths.
struct AvatarList : Tracked {
  static constexpr int Players = 1000, Pictures = 200;

  // The handlers are attached before the count is set, so that rows made because of the count are
  // already filled and counted.
  explicit AvatarList(ListView& list, std::string address)
      : list(&list), address(std::move(address)) {
    list.bind = Bind<&AvatarList::ShowPlayer>(this);
    list.rowMade += Bind<&AvatarList::CountRow>(this);
    list.SetCount(Players);
  }
  // Yields 1 to 200 and never 0, because the server has no picture of width 0. Player 199 gets
  // picture 200, and player 200 gets picture 1 again.
  static int GetPicture(int player) { return player % Pictures + 1; }
  void ShowPlayer(SceneObject& row, int player) {
    row.GetComponent<progression::PlayerHead>()->SetPlayerHead(
        fmt::format("{}{}.png", address, GetPicture(player)));
  }
  void CountRow(SceneObject&) { ++rowCount; }
  // True when each row shows the picture of the player it now stands for. A reused row that still
  // has its former picture fails the comparison of widths. The last check rejects a list without
  // rows, for which the loop finds nothing wrong.
  bool IsComplete() const {
    for (const ListView::Row& row : list->GetRows()) {
      const Ref<Sprite>& sprite = row.object->GetComponentInChildren<Image>()->GetSprite();
      if (!sprite || sprite->GetNativeSize().x != static_cast<float>(GetPicture(row.item))) {
        return false;
      }
    }
    return list->GetLastVisible() > 0;
  }

  Ref<ListView> list;
  std::string address;
  int rowCount = 0;
};

// Jumps by 12 players, from 0 to 192, to bring each of the 200 pictures into view once they are
// loaded. The final jump goes to players whose pictures are already known, so the list must be
// complete without waiting. At most 16 rows for 1000 players means that rows are reused.
TEST_F(WebImageTest, ListDownloadsEachImageOnceAndCachesIt) {
  const std::string content = R"(
      <Use template="kit/list" name="list"><Object name="row" rect="top-stretch 136">
        <PlayerHead playerHead="picture"/><Object name="picture" rect="left 96x96"><Image/></Object>
      </Object></Use>)";
  Show(content);
  const std::string address = server->Url("");
  {
    AvatarList players(Find<ListView>("list"), address);
    for (int player = 0; player < AvatarList::Pictures; player += 12) {
      players.list->JumpTo(player);
      Run(0);
      WaitFor([&] { return players.IsComplete(); });
    }
    players.list->JumpTo(AvatarList::Players - 1);
    Run(0);
    EXPECT_TRUE(players.IsComplete());
    EXPECT_LE(players.rowCount, 16);
  }
  const auto requests = server->GetRequests();
  EXPECT_EQ(requests.size(), std::size_t{AvatarList::Pictures});
  for (const auto& [path, count] : requests) EXPECT_EQ(count, 1) << path;

  // With the server gone nothing can be downloaded, so the new engine must fill the rows around
  // player 500, who has picture 101, from what was stored earlier. The old engine is released
  // first, so that two never exist side by side.
  server.reset();
  running.reset();
  running = std::make_unique<Engine>(MakeNullHost());
  Show(content);
  AvatarList players(Find<ListView>("list"), address);
  players.list->JumpTo(500);
  Run(0);
  WaitFor([&] { return players.IsComplete(); });
}

TEST_F(WebImageTest, TargetsShareRequestsAndLastImageWins) {
  Image &first = MakeImage(), &second = MakeImage();
  RawImage& raw = SceneObject::CreateRect("raw").AddComponent<RawImage>();
  // This address differs from the next one in the case of its scheme and in a plain space instead
  // of %20. Both must count as the same picture, which the single request checked below proves.
  std::string shouted = server->Url("5.png?of=a b");
  shouted.replace(0, 4, "HTTP");
  MakeLoader(shouted).Into(first, true).Start();
  MakeLoader(server->Url("5.png?of=a%20b")).SetLoadingTransparent(true, 0.5f).Into(raw).Start();
  MakeLoader(server->Url("9.png")).Into(second).Start();
  // The raw image is transparent while it loads and gets the requested 0.5 afterwards.
  EXPECT_EQ(raw.GetAlpha(), 0);
  // A newer request for the same target cancels the one for 9.png at once, so the journal is
  // filled before a frame has run.
  MakeLoader(server->Url("7.png")).Into(second).Start();
  EXPECT_EQ(journal.Take(), "cancelled end ");
  WaitFor([&] { return raw.GetTexture() && GetWidth(second) == 7; });
  EXPECT_EQ(raw.GetTexture()->GetWidth(), 5);
  EXPECT_EQ(raw.GetAlpha(), 0.5f);
  // The first target was asked to take the size of its picture, which is 5 by 2.
  EXPECT_EQ(first.GetRect().GetSize(), Vector2(5, 2));
  EXPECT_EQ(server->GetRequests().at("5.png?of=a%20b"), 1);
  // Drops the entries of the finished downloads, so that the next check sees just the load from
  // memory.
  journal.Take();
  // Images in memory are loaded at once.
  MakeLoader(server->Url("7.png")).Into(first).Start();
  EXPECT_EQ(journal.Take(), "loaded 7 end ");

  // The local icon replaces a web request that is still under way. When 8.png arrives later for
  // the second image, the first must go on showing the coins.
  ImageUtil::SetWebSpriteAuto(first, server->Url("8.png"));
  ImageUtil::SetWebSpriteAuto(first, "local://coins");
  const Ref<Sprite> coins = first.GetSprite();
  EXPECT_TRUE(coins);
  // A local name that is not known falls back to the coins icon.
  ImageUtil::SetWebSpriteAuto(first, "local://of_a_later_version");
  EXPECT_EQ(first.GetSprite(), &ImageUtil::GetAssetIcon("coins"));
  ImageUtil::SetWebSpriteAuto(first, "");
  ImageUtil::SetWebSpriteAuto(second, server->Url("8.png"));
  WaitFor([&] { return GetWidth(second) == 8; });
  EXPECT_EQ(first.GetSprite(), coins);
}

// Waits until the sprite of the first address is in the cache, so the download has ended and had
// its chance to reach the badge, which must keep the clan icon.
TEST_F(WebImageTest, ReusedBadgeDoesNotShowEarlierClan) {
  Show(R"(<Use template="clan/badge" name="badge"/>)");
  auto& badge = Find<social::ClanAvatarFrame>("badge");
  const std::string url = server->Url("8.png");
  badge.Setup(url);
  badge.Setup("");
  WaitFor([&] { return WebImageDownloadManager::Instance().GetCache().HasSpriteCache(url); });
  EXPECT_EQ(Find<Image>("headImg").GetSprite(), &ImageUtil::GetAssetIcon("clan"));
}

TEST_F(WebImageTest, InvalidImageLeavesPlaceholderAndNoCopy) {
  Image& image = MakeImage();
  const Ref<Sprite> unknown = &ImageUtil::GetAssetIcon("no such icon");
  // The first three cases fail because of the address, the fourth because of the HTTP status and
  // the last because of the content. In each case the error message comes before the end.
  const struct {
    std::string url, outcome;
  } cases[] = {
      {"", "Url has not been set. Use 'load' function to set image url. end "},
      {"file:///etc/hostname", "Url is not correct. end "},
      {"a picture", "Url is not correct. end "},
      {server->Url("missing.png"), "Error while downloading the image : HTTP status 404 end "},
      {server->Url("text.png"),
       "Error while downloading the image : not a picture that can be shown end "},
  };
  for (const auto& one : cases) {
    // Otherwise the error image of the previous case would still be there and satisfy the check.
    image.SetSprite(nullptr);
    MakeLoader(one.url).SetErrorImage(unknown).Into(image).Start();
    WaitFor([&] { return !journal.lines.empty(); });
    EXPECT_EQ(journal.Take(), one.outcome);
    EXPECT_EQ(image.GetSprite(), unknown);
    EXPECT_FALSE(std::filesystem::exists(WebImageCacheManager::GetCachePath(one.url)));
  }

  // A damaged copy is replaced.
  const std::string url = server->Url("6.png"), good = ImageServer::MakePicture(6);
  // The signature and header of a PNG take 33 bytes, so a file cut at 40 begins like a picture but
  // ends before its pixel data.
  WriteFile(WebImageCacheManager::GetCachePath(url), std::string_view(good).substr(0, 40));
  MakeLoader(url).Into(image).Start();
  WaitFor([&] { return GetWidth(image) == 6; });
  EXPECT_EQ(ReadFile(WebImageCacheManager::GetCachePath(url)), good);
}

TEST_F(WebImageTest, CacheIsTrimmedAtStartAndLater) {
  const auto folder = WebImageCacheManager::GetCachePath("").parent_path();
  const auto old = folder / "old";
  using FileClock = std::filesystem::file_time_type::clock;
  // Uses a new image each time, so that a width above 0 can only come from this load.
  const auto load = [&](const std::string& path) {
    Image& image = MakeImage();
    MakeLoader(server->Url(path)).Into(image).Start();
    WaitFor([&] { return GetWidth(image) > 0; });
  };
  // Leaves a file of 300 MiB whose time lies an hour back, which makes it older than the pictures
  // loaded in this test.
  const auto fill = [&] {
    std::filesystem::create_directories(folder);
    // The temporary stream closes the file at the end of the statement, before its size is
    // changed.
    std::ofstream(old).put(' ');
    std::filesystem::resize_file(old, 300 << 20);  // sparse, so it uses no disk space
    std::filesystem::last_write_time(old, FileClock::now() - std::chrono::hours(1));
  };
  WebImageDownloadManager::Instance();
  fill();
  load("1.png");
  EXPECT_FALSE(std::filesystem::exists(old));
  fill();
  // Three files of the largest size make the cache grow enough to be trimmed again. The old file
  // goes first, while the newer and small 1.png stays.
  for (const char* path : {"2.png?large", "3.png?large", "4.png?large"}) load(path);
  EXPECT_FALSE(std::filesystem::exists(old));
  EXPECT_TRUE(std::filesystem::exists(WebImageCacheManager::GetCachePath(server->Url("1.png"))));
}

TEST_F(WebImageTest, WebImageReportsWhetherRequestedImageIsShown) {
  Show(R"(<Object name="picture" rect="center 300x10"><WebImage aspectFitWidth="true"/></Object>)");
  WebImage& image = Find<WebImage>("picture");
  const auto callback = Bind<&Journal::OnShown>(&journal);
  image.SetWebSprite(server->Url("9.png"), callback);
  image.SetWebSprite(server->Url("4.png"), callback);
  image.SetWebSprite(server->Url("4.png"), callback);
  EXPECT_EQ(journal.Take(), "");
  WaitFor([&] { return !journal.lines.empty(); });
  // The width of 300 is kept and the height follows from the picture of 4 by 2: 300 * 2 / 4 = 150.
  EXPECT_EQ(image.GetRect().GetSize(), Vector2(300, 150));
  image.SetWebSprite(server->Url("4.png"));
  EXPECT_EQ(journal.Take(), "shown shown ");
  // A failure is not remembered: asking twice sends two requests. The previous picture stays on
  // the image meanwhile, and an empty address is what removes it.
  for (int i = 0; i < 2; ++i) {
    // No callback is passed here, yet the one given earlier is still called.
    image.SetWebSprite(server->Url("text.png"));
    WaitFor([&] { return !journal.lines.empty(); });
    EXPECT_EQ(journal.Take(), "not shown ");
  }
  EXPECT_EQ(server->GetRequests().at("text.png"), 2);
  EXPECT_EQ(GetWidth(image), 4);
  image.SetWebSprite("");
  EXPECT_EQ(journal.Take(), "not shown ");
  EXPECT_FALSE(image.GetSprite());
}

// Counts its living objects, which shows when sprites are really freed and not just dropped from
// the cache.
struct CountedSprite : Sprite {
  explicit CountedSprite(Texture& texture) : Sprite(&texture, {0, 0, 1, 1}) { ++living; }
  ~CountedSprite() override { --living; }
  static inline int living = 0;
};

TEST_F(WebImageTest, MemoryKeepsLatestAndFreesUnusedImages) {
  WebImageCacheManager& cache = WebImageDownloadManager::Instance().GetCache();
  cache.MaxCacheCount = 2;
  Image& image = MakeImage();
  for (const char* url : {"shown", "2", "3", "4", "5"}) {
    Texture& texture = Texture::Create(1, 1, PixelFormat::Rgba8);
    cache.CacheTexture2D(url, texture);
    cache.CacheSprite(url, *new CountedSprite(texture));
    // Runs for the first address alone, since the image has a sprite from then on.
    if (!image.GetSprite()) image.SetSprite(cache.LoadCacheSprite(url));
    Run(0);
  }
  // The cache holds "4" and "5", and the image keeps "shown" alive although the cache has dropped
  // it, which makes three.
  EXPECT_EQ(CountedSprite::living, 3);
  EXPECT_FALSE(cache.LoadCacheSprite("shown"));
  EXPECT_FALSE(cache.LoadCacheSprite("3"));
  EXPECT_TRUE(cache.LoadCacheSprite("4"));
  ASSERT_TRUE(image.GetSprite());
  EXPECT_TRUE(image.GetSprite()->GetTexture());
}

// The second request replaces the first before either has loaded. After 0.1 of the 0.5 seconds the
// picture is partly faded in, and after 0.6 it is opaque. A name without a picture clears the
// image at once.
TEST_F(WebImageTest, AsyncImageFadesInLastRequestedImage) {
  Image& image = MakeImage();
  AsyncImage& loader = image.GetObject().AddComponent<AsyncImage>();
  loader.SetImage("gems", 0.5f);
  loader.SetImage("coins", 0.5f);
  EXPECT_EQ(image.GetAlpha(), 0);
  WaitFor([&] { return image.GetSprite() != nullptr; });
  Run(0.1);
  EXPECT_GT(image.GetAlpha(), 0);
  EXPECT_LT(image.GetAlpha(), 1);
  Run(0.5);
  EXPECT_EQ(image.GetAlpha(), 1);
  EXPECT_EQ(image.GetSprite(), FindAsset<Sprite>("coins"));
  loader.SetImage("no such picture", 0);
  EXPECT_FALSE(image.GetSprite());
  EXPECT_EQ(image.GetAlpha(), 0);
}

}  // namespace
}  // namespace racer::ui
