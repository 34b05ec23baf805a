#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
#include <string>

#include "engine/task/task.h"
#include "net/http/http_client_builder.h"

namespace racer::net {

// What a cached reply is for.
enum class ApiRequestType {
  Common = 0,            // it is the answer, and no request goes out
  RestoreCacheFirst = 1  // it is handed over until the new one is there
};

enum class RequestContentType {
  Content = 0,  // a JSON envelope whose code is checked
  File = 1      // anything, unchecked
};

// One request to the game's HTTP service, or for a file. Make it with std::make_shared, set what
// you need and send it: it lives until it is answered.
//
//   const auto api = std::make_shared<BaseAPI>();
//   api->OnSuccess = [](const std::string& text) { … };
//   api->OnError = [](int code, const std::string& message) { … };
//   api->SendRequest(HttpClientBuilder(domain).Path("popularity/rank"));
//
// All callbacks come on the main thread; each may be left out.
class BaseAPI : public std::enable_shared_from_this<BaseAPI> {
 public:
  static constexpr int TIME_OUT = 15;  // seconds

  std::function<void(const std::string&text)> OnSuccess, OnCacheRestore;
  std::function<void(const std::string& bytes)> OnSuccessBytes;
  // -1: no answer, an HTTP error or a reply that is no JSON; 0: an empty one; 1: one that could not
  // be unscrambled; else the code of the envelope. A code of 0 fails unless the reply is scrambled.
  std::function<void(int code, const std::string& message)> OnError;
  std::function<void(const std::string& reply)> OnErrorWithData;  // an envelope that was refused
  std::function<void(int code)> OnOtherParm;                      // the same, when it was scrambled
  std::function<void()> OnPost;                                   // a post is about to go out

  net::RequestContentType RequestContentType = net::RequestContentType::Content;
  ApiRequestType RequestType = ApiRequestType::Common;
  bool IsSaveCache = false;      // use and fill the cache of replies
  bool ForceRequest = false;     // fill it only
  bool isEncode = false;         // the reply is scrambled
  std::int32_t Expired = 0;      // seconds that the reply stays in the cache; else it tells itself
  std::string mExtraCacheParam;  // tells apart what the address does not

  void SendRequest(HttpClientBuilder builder);
  // No callback comes any more.
  void Stop();
  void ClearCache() const;

  static std::string EncodeString(const std::string& originString);

 private:
  static engine::Task<> DoRequest(std::shared_ptr<BaseAPI> self);
  void OnHttpSuccess(const std::string& bytes);
  // False when it was refused, which has been reported then. Throws when it is no JSON.
  bool ParseHttpResponse(const std::string& data);
  void ReportParseError() const;
  void HandleCacheOnHttpSuccess(const std::string& data) const;
  std::string GetCacheFileName() const;
  void Fail(int code, const std::string& message) const;

  HttpClientBuilder httpClientBuilder;
  std::int64_t ExpiredTime = 0;  // Unix seconds, as the reply told
  engine::TaskId task = 0;
};

}  // namespace racer::net
