/*
 * Sends JSON to a service and reads its replies into typed records. A caller gets a Req for a
 * path, adds parameters and passes it with a body to Post, which uses Send for the transfer and
 * parses the text into a Resp. Failed transfers and unreadable replies throw, while a refusal by
 * the service arrives as a normal Resp with another code.
 */
#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>

#include "engine/base/ordered_map.h"
#include "engine/data/json.h"
#include "engine/task/task.h"
#include "net/http/http_encoder.h"

namespace racer::launch {

struct HttpSettings {
  std::string baseUrl;
  engine::OrderedMap<std::string, std::string> headers;
  // May be null. Bodies and replies are then plain text.
  std::shared_ptr<const net::IEncoder> encoder;
};

class Req {
 public:
  explicit Req(std::string url) : url(std::move(url)) {}
  Req& AddParam(const std::string& key, const std::string& value);
  std::string Uri() const { return url; }

 private:
  std::string url;
  bool hasParams = false;
};

template <class T = void>
struct Resp;

template <>
struct Resp<void> {
  std::int32_t code = 0;
  std::string msg;
  // Tests the code inside the JSON reply. A default Resp has code 0 and so does not count as
  // successful.
  bool IsSuccessful() const { return code == 200; }
  BOOST_DESCRIBE_CLASS(Resp, (), (code, msg), (), ())
};

template <class T>
struct Resp : Resp<void> {
  T data{};
  BOOST_DESCRIBE_CLASS(Resp, (Resp<void>), (data), (), ())
};

class HttpClient {
 public:
  explicit HttpClient(HttpSettings settings) : settings(std::move(settings)) {}
  // Adds the slash itself, so `path` starts without one.
  launch::Req Req(const std::string& path) const {
    return launch::Req(settings.baseUrl + "/" + path);
  }

  template <class T>
  engine::Task<std::optional<Resp<T>>> Post(launch::Req req, std::string body) const {
    const std::string text = co_await Send(std::move(req), std::move(body));
    // An empty reply is not an error here; the caller gets nothing and decides what it means.
    if (text.empty()) co_return std::nullopt;
    Resp<T> reply;
    if (!engine::ReadJson(text, reply, "a reply")) throw std::runtime_error("an unreadable reply");
    co_return reply;
  }
  template <class T, engine::detail::DescribedRecord Body>
  engine::Task<std::optional<Resp<T>>> Post(launch::Req req, const Body& body) const {
    // Writes the JSON before the task is returned, so the task holds its own text and `body` need
    // not outlive this call.
    return Post<T>(std::move(req), engine::WriteJson(body));
  }

 private:
  engine::Task<std::string> Send(launch::Req req, std::string body) const;
  HttpSettings settings;
};

}  // namespace racer::launch
