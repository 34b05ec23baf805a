/*
 * Builds request addresses and sends bodies to the account service by POST. Send encodes the body
 * if the settings have an encoder, waits without blocking until the request is done, and decodes
 * the reply the same way. A request that does not succeed, for example after the timeout of 20
 * seconds, ends in an exception.
 */
#include "launch/account/http_client.h"

#include "engine/net/web_request.h"
#include "engine/task/waits.h"

namespace racer::launch {

Req& Req::AddParam(const std::string& key, const std::string& value) {
  // The first parameter follows "?" and later ones "&": adding a=1 and b=2 to "login" gives
  // "login?a=1&b=2".
  url += (hasParams ? "&" : "?") + key + "=" + value;
  hasParams = true;
  return *this;
}

engine::Task<std::string> HttpClient::Send(launch::Req req, std::string body) const {
  if (settings.encoder) body = settings.encoder->Encode(body).value_or(body);
  engine::WebRequest request = engine::WebRequest::Post(req.Uri(), std::move(body));
  for (const auto& [name, value] : settings.headers) request.SetHeader(name, value);
  request.SetHeader("Content-Type", "application/json");
  request.SetTimeout(std::chrono::seconds(20));
  request.Send();
  // May refer to `request`, because the coroutine keeps its local variables alive while it waits.
  std::function<bool()> isDone = [&request] { return request.IsDone(); };
  co_await engine::Until(std::move(isDone));
  if (request.GetResult() != engine::WebResult::Success) {
    throw std::runtime_error("the account service: " + request.GetError());
  }
  const std::string& reply = request.GetBody();
  co_return settings.encoder ? settings.encoder->Decode(reply).value_or(reply) : reply;
}

}  // namespace racer::launch
