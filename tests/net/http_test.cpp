/*
 * Runs the HTTP client, the API layer above it and the reply cache, the first two against a small
 * server on loopback. Serve hands a list of replies to a background thread, which takes one
 * connection for each. The test then starts a call and runs engine frames until its outcome lands
 * in a journal, and compares that and the recorded requests with what it expects. Calls advance
 * only while frames run, so nothing is reported between frames. The cache tests need no server:
 * they plant and read files in the cache's folder.
 */
#include <boost/asio.hpp>
#include <boost/beast.hpp>
#include <thread>

#include "core/platform/reg.h"
#include "engine/data/encoding.h"
#include "engine/data/files.h"
#include "engine/host/device.h"
#include "engine/task/waits.h"
#include "net/http/base_api.h"
#include "net/http/http_client.h"
#include "net/http/simple_cache.h"
#include "support/engine_test.h"

namespace racer::net {
namespace {

namespace asio = boost::asio;
namespace http = boost::beast::http;
using Journal = std::vector<std::string>;

// Answers each request on loopback with the next reply, and records the requests.
class HttpTest : public test::EngineTest {
 protected:
  using Request = http::request<http::string_body>;
  // Left at its defaults, this is a successful answer with an empty body.
  struct Reply {
    std::string body;
    int status = 200;
  };

  // Port 0 lets the system pick a free port, which is then read back for the url. The acceptor
  // listens from here on, so a request sent before the thread is ready waits instead of being
  // refused.
  HttpTest() : acceptor(context, {asio::ip::address_v4::loopback(), 0}) {
    url = fmt::format("http://127.0.0.1:{}", acceptor.local_endpoint().port());
  }
  // Waits until every queued reply has been fetched, so a test must send as many requests as it
  // serves replies.
  ~HttpTest() override {
    if (thread.joinable()) thread.join();
  }

  // Joins the previous thread first. A second call therefore blocks until the earlier replies are
  // sent, and requests from both lists stay in order.
  void Serve(std::vector<Reply> replies) {
    if (thread.joinable()) thread.join();
    thread = std::thread([this, replies = std::move(replies)] {
      for (const Reply& reply : replies) {
        asio::ip::tcp::socket socket = acceptor.accept();
        boost::beast::flat_buffer buffer;
        Request request;
        http::read(socket, buffer, request);
        requests.push_back(std::move(request));
        http::response<http::string_body> response(static_cast<http::status>(reply.status), 11);
        response.body() = reply.body;
        // Each reply gets its own connection. Announcing the close keeps the client from sending
        // its next request on a socket that ends with this round.
        response.keep_alive(false);
        // Sets the Content-Length from the body, so it has to follow the assignment of the body.
        response.prepare_payload();
        http::write(socket, response);
      }
    });
  }
  // Gives other threads a moment and then runs a frame, up to 5000 times. The condition is checked
  // once more at the end, so a call that never finishes fails the test instead of hanging it.
  template <class Condition>
  void WaitFor(Condition condition) {
    for (int i = 0; i < 5000 && !condition(); ++i) {
      test::WaitForOtherThreads(std::chrono::milliseconds(1));
      running->RunFrame(0.001);
    }
    EXPECT_TRUE(condition());
  }

  std::string url;
  std::vector<Request> requests;  // only read this once the replies have arrived

 private:
  asio::io_context context;
  asio::ip::tcp::acceptor acceptor;
  std::thread thread;
};

struct Guest {
  std::string device;
  int age = 0;
};
BOOST_DESCRIBE_STRUCT(Guest, (), (device, age))

// Records how a call ended.
template <class T>
engine::Task<> Note(engine::Task<std::optional<Resp<T>>> call, Journal* journal) {
  // Each way to end leaves one line, which is also the sign that the call is over. The general
  // handler comes last so that it cannot take the more specific errors.
  try {
    const std::optional<Resp<T>> reply = co_await call;
    if (!reply) {
      journal->push_back("empty");
    } else {
      journal->push_back(fmt::format("{} {} {} {}", reply->code, reply->msg, reply->data.device,
                                     reply->IsSuccessful()));
    }
  } catch (const WebRequestError& error) {
    journal->push_back(fmt::format("status {}", error.responseCode));
  } catch (const engine::TaskCanceled&) {
    journal->push_back("cancelled");
  } catch (const std::runtime_error&) {
    journal->push_back("unreadable");
  }
}

class HttpClientTest : public HttpTest {
 protected:
  // Takes a function rather than a task, so the request is created only once the journal exists.
  // The task writes to this local journal and must end before the return.
  template <class Call>
  std::string Get(Call call) {
    Journal journal;
    engine::StartTask(Note<Guest>(call(), &journal));
    WaitFor([&] { return !journal.empty(); });
    return journal.empty() ? "" : journal.front();
  }
};

TEST_F(HttpClientTest, PostsEncodedRecords) {
  const auto encoder = std::make_shared<HttpEncoder>();
  const HttpClient client({url, {{"appid", "1"}, {"Content-Type", "text/plain"}}, encoder});
  const std::string reply = R"({"code": 200, "msg": "ok", "data": {"device": "b"}})";
  // The second reply is not encoded, and the client must read it all the same.
  Serve({{*encoder->Encode(reply)}, {"{\"code\": 7}"}});
  Req req = client.Req("passport/guest/register");
  // Adding "a" again replaces its value but keeps its place, which gives "a=3&b=2". The header
  // given here wins over the client's own appid.
  req.AddParam("a", "1").AddParam("b", "2").AddParam("a", "3").AddHeader("appid", "2");
  EXPECT_EQ(Get([&] { return client.Post<Guest>(req, Guest{"a", 3}); }), "200 ok b true");
  // Code 7 is no success although the HTTP status is 200. The missing msg and device are empty,
  // hence three spaces in a row.
  EXPECT_EQ(Get([&] { return client.Post<Guest>(req, std::string("x")); }), "7   false");
  EXPECT_EQ(requests[0].target(), "/passport/guest/register?a=3&b=2");
  EXPECT_EQ(requests[0]["appid"], "2");
  EXPECT_EQ(requests[0]["Content-Type"], "application/json");
  const std::string body = *encoder->Decode(requests[0].body());
  // Only the two ends of the type name are compared; between them stands the part for the unnamed
  // namespace.
  EXPECT_TRUE(body.starts_with(R"({"device":"a","age":3,"$type":"racer.net.)")) << body;
  EXPECT_TRUE(body.ends_with(R"(.Guest"})")) << body;
}

TEST_F(HttpClientTest, DistinguishesFailures) {
  const HttpClient client({url, {}, nullptr});
  const auto get = [&] { return client.Get<Guest>(client.Req("x")); };
  // An empty body gives no reply at all, while "{}" gives one with code 0. With status 500 the
  // body does not count, even though its code is 200.
  Serve({{""}, {"{}"}, {"<html>"}, {R"({"code": 200})", 500}});
  for (const char* expected : {"empty", "0   false", "unreadable", "status 500"}) {
    EXPECT_EQ(Get(get), expected);
  }
  // No server is expected on this port. A failed connection is reported like a bad status, with 0
  // in its place.
  const HttpClient nowhere({"http://127.0.0.1:1", {}, nullptr});
  EXPECT_EQ(Get([&] { return nowhere.Get<Guest>(nowhere.Req("x")); }), "status 0");
  std::stop_source stop;
  // The stop is requested before the call starts, so no reply needs to be served for it.
  stop.request_stop();
  EXPECT_EQ(Get([&] { return client.Get<Guest>(client.Req("x"), stop.get_token()); }), "cancelled");
}

class BaseApiTest : public HttpTest {
 protected:
  BaseApiTest() {
    core::Reg::PlatformAPI().Initialize();
    // The cache is shared by the whole process, so replies saved by an earlier test could
    // otherwise answer here.
    SimpleCache::Instance().ClearAllCache();
  }

  // All callbacks write to one list, which makes their order visible. Only restored replies and
  // errors with a code are marked; the other two leave the bare text.
  std::shared_ptr<BaseAPI> Make(bool isEncode = false) {
    const auto api = std::make_shared<BaseAPI>();
    api->isEncode = isEncode;
    api->OnSuccess = [this](const std::string& text) { received.push_back(text); };
    api->OnCacheRestore = [this](const std::string& text) { received.push_back("cached " + text); };
    api->OnError = [this](int code, const std::string& message) {
      received.push_back(fmt::format("{}: {}", code, message));
    };
    api->OnErrorWithData = [this](const std::string& reply) { received.push_back(reply); };
    return api;
  }
  HttpClientBuilder Rank() { return HttpClientBuilder(url).Path("rank").Param("page", 2); }
  // Waits for at least this many entries but returns all of them, so a surplus callback makes the
  // comparison fail. The list is empty afterwards.
  Journal Take(std::size_t count) {
    WaitFor([&] { return received.size() >= count; });
    return std::exchange(received, {});
  }

  Journal received;
};

TEST_F(BaseApiTest, ChecksCodeInReply) {
  struct Case {
    Reply reply;
    Journal received;
    bool isEncode = false;
  };
  const std::string refused = R"({"code":0,"msg":"full"})";
  const std::string scrambled = *engine::DecodeBase64(BaseAPI::EncodeString(refused));
  // A code of "200" as text or of null passes as success. A refusal calls OnError and then
  // OnErrorWithData, so it leaves two entries. An encoded reply is handed on as Base64 without a
  // look at its code, which is why the last case has no "0: full".
  const std::vector<Case> cases = {
      {{R"({"code":"200"})"}, {R"({"code":"200"})"}},
      {{R"({"code":null})"}, {R"({"code":null})"}},
      {{refused}, {"0: full", refused}},
      {{"<html>"}, {"-1: parse error"}},
      {Reply(), Journal{"0: Data is empty!"}},
      {{scrambled}, {BaseAPI::EncodeString(refused)}, true},
  };
  for (const Case& c : cases) {
    Serve({c.reply});
    // The test drops its pointer at once, yet the callbacks still come, so a running request must
    // keep its BaseAPI alive.
    Make(c.isEncode)->SendRequest(Rank());
    EXPECT_EQ(Take(c.received.size()), c.received);
  }
  Serve({{refused}, {refused, 404}});
  const auto file = Make();
  // For a file the code in the reply is not checked: the same text that was refused above now
  // arrives as a success.
  file->RequestContentType = RequestContentType::File;
  // The full url replaces both "x" and the path "y".
  file->SendRequest(HttpClientBuilder("x").Path("y").SetFullUrl(url + "/table"));
  EXPECT_EQ(Take(1), Journal{refused});
  Make()->SendRequest(Rank());
  EXPECT_TRUE(Take(1).front().starts_with("-1: "));
  EXPECT_EQ(requests[0].target(), "/rank?page=2");
  EXPECT_FALSE(requests[0]["appid"].empty());
  // The six cases made requests 0 to 5, so this is the first one after them.
  EXPECT_EQ(requests[cases.size()].target(), "/table");
}

TEST_F(BaseApiTest, AnswersFromItsCache) {
  const auto send = [&](ApiRequestType type, int expired = 0, bool isForced = false) {
    const auto api = Make();
    api->IsSaveCache = true;
    api->RequestType = type;
    api->Expired = expired;
    api->ForceRequest = isForced;
    // Gives each call a different "vid". The cache answers regardless, because that parameter is
    // left out of its key.
    api->SendRequest(Rank().Param("vid", static_cast<int>(requests.size())));
  };
  const std::int64_t now = engine::Time::UtcMilliseconds() / 1000;
  // Carries its own expiry, 100 seconds ahead, which lets the reply be cached although Expired is
  // 0. The doubled braces are fmt's escape for single ones.
  const std::string first = fmt::format(R"({{"data":{{"expireTime":{}}}}})", now + 100);
  Serve({{first}, {"[2]"}, {"[3]"}, {"[4]"}});
  send(ApiRequestType::Common);
  EXPECT_EQ(Take(1), Journal{first});
  send(ApiRequestType::Common);
  EXPECT_EQ(Take(1), Journal{"cached " + first});
  // Reports the cached text first and then asks the server anyway. "[2]" replaces the entry and is
  // kept for 300 seconds: it still answers after exactly 300 and no longer after 301.
  send(ApiRequestType::RestoreCacheFirst, 300);
  EXPECT_EQ(Take(2), (Journal{"cached " + first, "[2]"}));
  engine::Time::AdvanceManualClock(300);
  send(ApiRequestType::Common);
  EXPECT_EQ(Take(1), Journal{"cached [2]"});
  engine::Time::AdvanceManualClock(1);
  send(ApiRequestType::Common);
  EXPECT_EQ(Take(1), Journal{"[3]"});
  // A forced request skips reading the cache but still saves its reply, as ReadCache shows below.
  send(ApiRequestType::Common, 0, true);
  EXPECT_EQ(Take(1), Journal{"[4]"});
  const auto api = Make();
  api->IsSaveCache = true;
  EXPECT_EQ(api->ReadCache(Rank()), "[4]");
  api->ClearCache(Rank());
  EXPECT_EQ(api->ReadCache(Rank()), std::nullopt);
}

TEST_F(BaseApiTest, ReportsNothingOnceStopped) {
  Serve({{"[1]"}});
  const auto api = Make();
  api->SendRequest(Rank());
  Serve({{"[2]"}});  // waits until the first reply is sent
  // No frame has run since the request was sent, so its reply is still undelivered and Stop can
  // suppress it.
  api->Stop();
  Make()->SendRequest(Rank());
  EXPECT_EQ(Take(1), Journal{"[2]"});
  // Unlike AddParam of Req, the builder refuses a name that was already given.
  EXPECT_THROW(Rank().Param("page", 1), std::invalid_argument);
  EXPECT_EQ(HttpClientBuilder("b").Param("vid", 1).Build(true), "b?");
}

class SimpleCacheTest : public test::EngineTest {
 protected:
  // Ends the engine before the caches, because it waits for their unfinished clean-ups.
  ~SimpleCacheTest() override { running.reset(); }

  // Stands for a new start of the program: the new cache knows only what is on disk. A deque does
  // not move its elements when it grows, so earlier references stay valid.
  SimpleCache& Start() { return starts.emplace_back(); }

  const std::filesystem::path index = engine::Device::GetDataFolder() / "HttpFileCache" / "dic";

 private:
  std::deque<SimpleCache> starts;
};

TEST_F(SimpleCacheTest, KeepsTextsAcrossRestarts) {
  Start().SaveCacheWithExpiredTime("a", "text", 2'000'000'000);
  // Compares the index byte for byte, so any change to its layout or the order of its fields fails
  // here.
  EXPECT_EQ(engine::EncodeBase64(*engine::ReadFile(index)),
            "AgIAAAAGY2FjaGVzAgEAAAABYQQAAAAAZc3dQQlsb2FkQ291bnQEAAAAAAAAAAA=");
  EXPECT_EQ(Start().ReadCache("a"), "text");
  // An index that is cut short, filled with one byte or empty must count as having no entries,
  // without an exception.
  for (const std::string& damage : {std::string("\2\2"), std::string(1000, '\2'), std::string()}) {
    engine::WriteFile(index, damage);
    EXPECT_FALSE(Start().ReadCache("a"));
  }
}

TEST_F(SimpleCacheTest, RemovesOldAndExpiredEntries) {
  const auto put = [](std::string& to, auto value) {
    to.append(reinterpret_cast<const char*>(&value), sizeof(value));
  };
  constexpr int count = 1001;
  const std::int64_t now = engine::Time::UtcMilliseconds() / 1000;
  // The length is needed because the literal contains zero bytes; without it the string would end
  // after two characters.
  std::string bytes("\2\1\0\0\0\6caches\2", 13);
  put(bytes, count);
  for (int i = 0; i < count; ++i) {
    bytes += '\4' + std::to_string(1000 + i) + '\4';
    // Entries 1000 and 1001 expired a second ago. 1700 has one second left and all others at least
    // four, so it is the next to go.
    put(bytes, static_cast<double>(now + (i < 2 ? -1 : i == 700 ? 1 : 2 + i)));
  }
  engine::WriteFile(index, bytes);
  const auto expired = index.parent_path() / engine::EncodeBase64("1001");
  engine::WriteFile(expired, "old");

  SimpleCache& cache = Start();
  // The clean-up runs in the background after the start, so the test polls for the file to vanish.
  for (int i = 0; i < 1000 && std::filesystem::exists(expired); ++i) {
    test::WaitForOtherThreads(std::chrono::milliseconds(2));
    RunFrames(1);
  }
  EXPECT_FALSE(std::filesystem::exists(expired));
  engine::WriteFile(index.parent_path() / engine::EncodeBase64("1700"), "next to go");
  // Without the two expired entries 999 are left, so "a" and "b" make 1001 and 1700 is still
  // there. The next two saves push it out, while "a", saved without an expiry, stays.
  for (const char* key : {"a", "b"}) cache.SaveCache(key, key);
  EXPECT_TRUE(cache.ReadCache("1700"));
  for (const char* key : {"c", "d"}) cache.SaveCache(key, key);
  EXPECT_FALSE(cache.ReadCache("1700"));
  EXPECT_TRUE(cache.ReadCache("a"));
}

}  // namespace
}  // namespace racer::net
