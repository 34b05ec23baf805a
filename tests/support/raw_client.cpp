/*
 * Talks to a server over HTTP and a WebSocket without the game's socket client, so a test controls
 * each frame. Operations start asynchronously, but Finish runs them to their end, so every call
 * blocks and reports network failures as exceptions. SignIn yields the token that the constructor
 * needs, and Enter completes the launch before a test uses Send and AwaitPush.
 */
#include "support/raw_client.h"

#include <poll.h>

#include <boost/asio/io_context.hpp>
#include <boost/asio/ip/tcp.hpp>
#include <boost/beast/core.hpp>
#include <boost/beast/http.hpp>
#include <boost/beast/websocket.hpp>
#include <boost/json.hpp>

#include "engine/net/url.h"
#include "net/http/http_encoder.h"
#include "proto/config.pb.h"
#include "proto/launch.pb.h"

namespace racer::test {

namespace asio = boost::asio;
namespace beast = boost::beast;
namespace http = beast::http;
using namespace server_api_params;

namespace {

constexpr auto Timeout = std::chrono::seconds(60);  // long enough for a busy machine

// Calls `start` with a completion handler, and waits until the operation that it starts has ended.
// Throws if the operation fails or takes too long.
template <class Start>
void Finish(asio::io_context& context, beast::tcp_stream& stream, Start start) {
  beast::error_code result;
  stream.expires_after(Timeout);
  start([&result](beast::error_code error, auto&&...) { result = error; });
  // A context whose run() has ended stays stopped. Without the restart, the next run() would
  // return at once and `result` would still say success, although nothing was sent or read.
  context.restart();
  context.run();
  if (result) throw beast::system_error(result);
}

void Connect(asio::io_context& context, beast::tcp_stream& stream, const std::string& url) {
  // Only the port of the URL matters; the connection always goes to the loopback address.
  const auto port = static_cast<std::uint16_t>(std::stoi(engine::ParseUrl(url)->port));
  Finish(context, stream, [&](auto done) {
    stream.async_connect(asio::ip::tcp::endpoint(asio::ip::address_v4::loopback(), port), done);
  });
  // Sends small frames at once instead of holding them back to combine them.
  stream.socket().set_option(asio::ip::tcp::no_delay(true));
}

}  // namespace

struct RawClient::Connection {
  // Declared before the stream, which is built on it and must be destroyed first.
  asio::io_context context;
  beast::websocket::stream<beast::tcp_stream> stream{context};

  template <class Start>
  void Finish(Start start) {
    test::Finish(context, stream.next_layer(), start);
  }
};

RawClient::RawClient(const std::string& serverUrl, const std::string& token)
    : connection(std::make_unique<Connection>()) {
  Connect(connection->context, connection->stream.next_layer(), serverUrl);
  // Frames carry serialized protobuf, which needn't be valid UTF-8 as text frames must be.
  connection->stream.binary(true);
  connection->Finish([&](auto done) {
    connection->stream.async_handshake("127.0.0.1", "/?token=" + token, done);
  });
}
// Defined here because the unique_ptr can only delete Connection where its type is complete.
RawClient::~RawClient() = default;

std::string RawClient::Post(const std::string& serverUrl, const std::string& path,
                            const std::string& body) {
  asio::io_context context;
  beast::tcp_stream stream(context);
  Connect(context, stream, serverUrl);
  const net::HttpEncoder encoder;
  http::request<http::string_body> request(http::verb::post, path, 11, *encoder.Encode(body));
  // Sets the Content-Length from the encoded body.
  request.prepare_payload();
  Finish(context, stream, [&](auto done) { http::async_write(stream, request, done); });
  beast::flat_buffer buffer;
  http::response<http::string_body> response;
  Finish(context, stream, [&](auto done) { http::async_read(stream, buffer, response, done); });
  return encoder.Decode(response.body()).value_or("");
}

// Returns an empty token if "data" is null; a reply without "data" throws.
std::string RawClient::SignIn(const std::string& serverUrl, const std::string& device) {
  const boost::json::value reply =
      boost::json::parse(Post(serverUrl, "/passport/guest/register", device));
  const boost::json::value& account = reply.at("data");
  return account.is_null() ? "" : std::string(account.at("token").as_string());
}

void RawClient::SendFrame(const std::string& frame) {
  connection->Finish([&](auto done) { connection->stream.async_write(asio::buffer(frame), done); });
}

void RawClient::Send(const std::string& event, const google::protobuf::Message& message) {
  Req request;
  request.mutable_sendmsgreq()->set_event(event);
  request.mutable_sendmsgreq()->set_data(message.SerializeAsString());
  SendFrame(request.SerializeAsString());
}

Resp RawClient::Read() {
  beast::flat_buffer buffer;
  connection->Finish([&](auto done) { connection->stream.async_read(buffer, done); });
  Resp response;
  if (!response.ParseFromArray(buffer.data().data(), static_cast<int>(buffer.size()))) {
    throw std::runtime_error("received an invalid frame");
  }
  return response;
}

bool RawClient::IsOpen() const {
  // A timeout of 0 makes poll return immediately. Unread data doesn't count as an event here, but
  // a hangup or socket error does.
  pollfd state{.fd = connection->stream.next_layer().socket().native_handle(), .events = POLLRDHUP};
  return poll(&state, 1, 0) == 0;
}

// Drops every other push on the way, so await pushes in their order of arrival. The timeout
// applies to each read, not to the whole wait.
GeneralMsgData RawClient::AwaitPush(const std::string& event) {
  while (true) {
    const Resp response = Read();
    if (response.pushdata().event() == event) return response.pushdata();
  }
}

// Confirms exactly the table names that the server announced, then discards pushes until the
// launch is done.
void RawClient::Enter() {
  const auto tables = Await<ConfigControllerPush>("game.config.controller");
  LaunchConfigConfirmReq confirm;
  for (const auto& table : tables.configmetas()) {
    confirm.add_modelname(table.key());
  }
  Send("launch.config.confirm", confirm);
  AwaitPush("launch.done");
}

}  // namespace racer::test
