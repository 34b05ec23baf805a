#pragma once

#include <string>
#include <vector>

#include "engine/base/ordered_map.h"
#include "engine/data/format.h"
#include "engine/net/web_request.h"

namespace racer::net {

enum class HttpMethod { Get = 0, Post = 1, Put = 2 };

// Builds an HTTP request. Values must already be escaped. Param and Header throw if the name is
// already set.
//   HttpClientBuilder(domain).Path("popularity").Path("rank").Param("page", 2)
class HttpClientBuilder {
 public:
  explicit HttpClientBuilder(std::string baseUrl = {}) : baseUrl(std::move(baseUrl)) {}

  // Replaces the base URL, the paths and the parameters.
  HttpClientBuilder& SetFullUrl(std::string value);
  HttpClientBuilder& Path(std::string path);
  HttpClientBuilder& Param(const std::string& key, const engine::FormatArgument& value);
  HttpClientBuilder& Header(const std::string& field, std::string value);
  HttpClientBuilder& ContentType(std::string value);
  HttpClientBuilder& Method(HttpMethod value);
  // A POST sends its Body or, if there is none, its MultiPartBody parts. A PUT sends its Bytes.
  HttpClientBuilder& Body(std::string value);
  HttpClientBuilder& MultiPartBody(std::string name, std::string value);
  HttpClientBuilder& Bytes(std::string value);

  // Returns the URL. `isIgnoreVid` leaves out the version parameter "vid", for cache keys.
  std::string Build(bool isIgnoreVid) const;
  engine::WebRequest MakeRequest() const;
  HttpMethod GetMethod() const { return httpMethod; }
  std::string GetFirstPath() const { return paths.empty() ? std::string() : paths.front(); }

 private:
  std::string baseUrl, fullUrl;
  std::vector<std::string> paths;
  engine::OrderedMap<std::string, std::string> parameters, headers;
  std::string body, uploadBytes, contentType;
  std::vector<std::pair<std::string, std::string>> multiPartBodyData;
  HttpMethod httpMethod = HttpMethod::Get;
};

}  // namespace racer::net
