#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <stop_token>
#include <string>

#include "engine/base/ordered_map.h"
#include "engine/data/json.h"
#include "engine/net/web_request.h"
#include "engine/task/task.h"
#include "net/http/http_encoder.h"

// Sends JSON requests to the account service:
//
//   const HttpClient client(settings);
//   const auto resp = co_await client.Post<Account>(client.Req("passport/guest/register"), body);
//   if (resp && resp->IsSuccessful()) Use(resp->data);
//
// Main thread only. Bodies and replies are never logged.
namespace racer::net {

struct HttpSettings {
  std::string baseUrl;
  engine::OrderedMap<std::string, std::string> headers;  // for every request
  std::shared_ptr<const IEncoder> encoder;               // for POST bodies and their replies
};

// The URL of a request with its parameters, and headers that override those of the settings. Values
// must already be escaped.
class Req {
 public:
  static Req Gen(std::string url);
  Req& AddParam(const std::string& key, std::string value);
  Req& AddHeader(const std::string& key, std::string value);
  std::string Uri() const;

 private:
  friend class HttpClient;
  std::string url;
  engine::OrderedMap<std::string, std::string> param, headers;
};

// The envelope of a reply. Members that the reply lacks keep their defaults.
template <class T = void>
struct Resp;

template <>
struct Resp<void> {
  std::int32_t code = 0;
  std::string msg;

  bool IsSuccessful() const { return code == 200; }
  BOOST_DESCRIBE_CLASS(Resp, (), (code, msg), (), ())
};

template <class T>
struct Resp : Resp<void> {
  T data{};
  BOOST_DESCRIBE_CLASS(Resp, (Resp<void>), (data), (), ())
};

// Thrown if there is no answer, or one with an HTTP status of 400 or more.
class WebRequestError : public std::runtime_error {
 public:
  explicit WebRequestError(const engine::WebRequest& request);
  const engine::WebResult result;
  const int responseCode;  // 0 when there was no answer
};

class HttpClient {
 public:
  template <class T>
  using Reply = engine::Task<std::optional<Resp<T>>>;

  explicit HttpClient(HttpSettings settings) : settings(std::move(settings)) {}

  // Begins a request for a path below the base URL.
  net::Req Req(const std::string& url) const { return net::Req::Gen(settings.baseUrl + "/" + url); }

  // Get and Post return nothing for an empty reply. They throw WebRequestError if the request
  // fails, TaskCanceled if the token requests it, or std::runtime_error if the reply cannot be
  // parsed.
  template <class T>
  Reply<T> Get(const net::Req& req, std::stop_token ct = {}) const {
    return Read<T>(Exchange(BuildupRequest(engine::WebRequest::Get(req.Uri()), req), nullptr, ct));
  }
  template <class T>
  Reply<T> Post(const net::Req& req, const std::string& body, std::stop_token ct = {}) const {
    return Read<T>(Exchange(BuildupPost(req, body), settings.encoder, ct));
  }
  // The body is a record with BOOST_DESCRIBE, which is sent as JSON.
  template <class T, engine::detail::DescribedRecord Body>
  Reply<T> Post(const net::Req& req, const Body& body, std::stop_token ct = {}) const {
    return Post<T>(req, WriteBody(engine::TypeOf<Body>(), &body), ct);
  }
  // Downloads any file: `data` has its bytes, `code` the HTTP status.
  engine::Task<Resp<std::string>> GetFile(const net::Req& req, std::stop_token ct = {}) const;

 private:
  using Encoder = std::shared_ptr<const IEncoder>;

  engine::WebRequest BuildupRequest(engine::WebRequest request, const net::Req& req) const;
  engine::WebRequest BuildupPost(const net::Req& req, const std::string& body) const;
  static std::string WriteBody(const engine::TypeDescription& type, const void* body);
  static engine::Task<Resp<std::string>> Send(engine::WebRequest request, std::stop_token ct);
  static engine::Task<std::string> Exchange(engine::WebRequest request, Encoder encoder,
                                            std::stop_token ct);
  static void ReadReply(const std::string& text, const engine::TypeDescription& type, void* reply);

  template <class T>
  static Reply<T> Read(engine::Task<std::string> exchange) {
    const std::string text = co_await exchange;
    if (text.empty()) co_return std::nullopt;
    Resp<T> reply;
    ReadReply(text, engine::TypeOf<Resp<T>>(), &reply);
    co_return reply;
  }

  HttpSettings settings;
};

}  // namespace racer::net
