#include "net/http/http_client_builder.h"

namespace racer::net {
namespace {

void Add(engine::OrderedMap<std::string, std::string>& to, const std::string& key,
         std::string value) {
  if (to.contains(key)) throw std::invalid_argument(key + " is set twice in one request");
  to[key] = std::move(value);
}

}  // namespace

HttpClientBuilder& HttpClientBuilder::SetFullUrl(std::string value) {
  fullUrl = std::move(value);
  return *this;
}

HttpClientBuilder& HttpClientBuilder::Path(std::string path) {
  paths.push_back(std::move(path));
  return *this;
}

HttpClientBuilder& HttpClientBuilder::Param(const std::string& key,
                                            const engine::FormatArgument& value) {
  std::string text;
  value.Append(text, {});
  Add(parameters, key, std::move(text));
  return *this;
}

HttpClientBuilder& HttpClientBuilder::Header(const std::string& field, std::string value) {
  Add(headers, field, std::move(value));
  return *this;
}

HttpClientBuilder& HttpClientBuilder::ContentType(std::string value) {
  contentType = std::move(value);
  return *this;
}

HttpClientBuilder& HttpClientBuilder::Method(HttpMethod value) {
  httpMethod = value;
  return *this;
}

HttpClientBuilder& HttpClientBuilder::Body(std::string value) {
  body = std::move(value);
  return *this;
}

HttpClientBuilder& HttpClientBuilder::MultiPartBody(std::string name, std::string value) {
  multiPartBodyData.emplace_back(std::move(name), std::move(value));
  return *this;
}

HttpClientBuilder& HttpClientBuilder::Bytes(std::string value) {
  uploadBytes = std::move(value);
  return *this;
}

std::string HttpClientBuilder::Build(bool isIgnoreVid) const {
  if (!fullUrl.empty()) return fullUrl;
  std::string url = baseUrl;
  for (const std::string& path : paths) url += '/' + path;
  if (parameters.empty()) return url;
  std::string query;
  for (const auto& [key, value] : parameters) {
    if (isIgnoreVid && key == "vid") continue;
    query += (query.empty() ? "" : "&") + key + '=' + value;
  }
  return url + '?' + query;
}

engine::WebRequest HttpClientBuilder::MakeRequest() const {
  const std::string url = Build(false);
  engine::WebRequest request =
      httpMethod == HttpMethod::Put    ? engine::WebRequest::Put(url, uploadBytes)
      : httpMethod == HttpMethod::Post ? engine::WebRequest::Post(url, body)
                                       : engine::WebRequest::Get(url);
  if (httpMethod == HttpMethod::Post && body.empty()) {
    for (const auto& [name, value] : multiPartBodyData) request.AddPart(name, value);
  }
  for (const auto& [field, value] : headers) request.SetHeader(field, value);
  if (!contentType.empty()) request.SetHeader("Content-Type", contentType);
  return request;
}

}  // namespace racer::net
