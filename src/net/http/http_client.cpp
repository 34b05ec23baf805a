#include "net/http/http_client.h"

#include <boost/core/demangle.hpp>

#include "engine/task/waits.h"

namespace racer::net {
namespace {

constexpr std::chrono::seconds Timeout(20);

// "racer::launch::Guest" -> "racer.launch.Guest"
std::string GetFullName(const std::type_info& type) {
  std::string name = boost::core::demangle(type.name());
  for (std::size_t at; (at = name.find("::")) != name.npos;) name.replace(at, 2, ".");
  return name;
}

}  // namespace

Req Req::Gen(std::string url) {
  Req req;
  req.url = std::move(url);
  return req;
}

Req& Req::AddParam(const std::string& key, std::string value) {
  param[key] = std::move(value);
  return *this;
}

Req& Req::AddHeader(const std::string& key, std::string value) {
  headers[key] = std::move(value);
  return *this;
}

std::string Req::Uri() const {
  std::string uri = url;
  char mark = '?';
  for (const auto& [key, value] : param) {
    uri += std::exchange(mark, '&') + key + '=' + value;
  }
  return uri;
}

WebRequestError::WebRequestError(const engine::WebRequest& request)
    : std::runtime_error(request.GetError()),
      result(request.GetResult()),
      responseCode(request.GetResponseCode()) {}

engine::WebRequest HttpClient::BuildupRequest(engine::WebRequest request,
                                              const net::Req& req) const {
  for (const auto& [key, value] : settings.headers) request.SetHeader(key, value);
  for (const auto& [key, value] : req.headers) request.SetHeader(key, value);
  request.SetTimeout(Timeout);
  return request;
}

engine::WebRequest HttpClient::BuildupPost(const net::Req& req, const std::string& body) const {
  const std::optional<std::string> encoded =
      settings.encoder ? settings.encoder->Encode(body) : std::nullopt;
  engine::WebRequest request =
      BuildupRequest(engine::WebRequest::Post(req.Uri(), encoded.value_or(body)), req);
  request.SetHeader("Content-Type", "application/json");
  return request;
}

// The service expects the name of the record's class after its members.
std::string HttpClient::WriteBody(const engine::TypeDescription& type, const void* body) {
  std::string text = engine::WriteJson(type, body, engine::JsonEnums::Numbers);
  text.pop_back();
  const std::string_view comma = text.size() > 1 ? "," : "";
  return text + fmt::format("{}\"$type\":\"{}\"}}", comma, GetFullName(*type.type));
}

engine::Task<Resp<std::string>> HttpClient::GetFile(const net::Req& req, std::stop_token ct) const {
  return Send(BuildupRequest(engine::WebRequest::Get(req.Uri()), req), std::move(ct));
}

engine::Task<Resp<std::string>> HttpClient::Send(engine::WebRequest request, std::stop_token ct) {
  request.Send();
  std::function<bool()> isDone = [&request] { return request.IsDone(); };
  co_await engine::Until(std::move(isDone), std::move(ct));
  if (request.GetResult() != engine::WebResult::Success) throw WebRequestError(request);
  Resp<std::string> reply;
  reply.code = request.GetResponseCode();
  reply.data = request.TakeBody();
  co_return reply;
}

engine::Task<std::string> HttpClient::Exchange(engine::WebRequest request, Encoder encoder,
                                               std::stop_token ct) {
  engine::Task<Resp<std::string>> sending = Send(std::move(request), std::move(ct));
  const Resp<std::string> reply = co_await sending;
  const std::optional<std::string> decoded = encoder ? encoder->Decode(reply.data) : std::nullopt;
  co_return decoded.value_or(reply.data);
}

void HttpClient::ReadReply(const std::string& text, const engine::TypeDescription& type,
                           void* reply) {
  std::string problem;
  if (!engine::ReadJson(text, type, reply, problem)) {
    throw std::runtime_error("unreadable reply: " + problem);
  }
}

}  // namespace racer::net
