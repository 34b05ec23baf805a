#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
#include <string>

#include "engine/task/task.h"
#include "net/http/http_client_builder.h"

namespace racer::net {

// What SendRequest does after it has passed a cached reply to OnCacheRestore.
enum class ApiRequestType {
  Common = 0,            // sends no request
  RestoreCacheFirst = 1  // also sends the request, to get the latest reply
};

enum class RequestContentType {
  Content = 0,  // JSON with an error code, which is checked
  File = 1      // any data, unchecked
};

// A request to the game's HTTP service, or for a file. Create it with std::make_shared, set what
// you need and send it. It lives until it has been answered.
//
//   const auto api = std::make_shared<BaseAPI>();
//   api->OnSuccess = [](const std::string& text) { … };
//   api->OnError = [](int code, const std::string& message) { … };
//   api->SendRequest(HttpClientBuilder(domain).Path("popularity/rank"));
//
// All callbacks are optional, and are called on the main thread.
class BaseAPI : public std::enable_shared_from_this<BaseAPI> {
 public:
  static constexpr int TIME_OUT = 15;  // seconds

  std::function<void(const std::string&text)> OnSuccess, OnCacheRestore;
  std::function<void(const std::string& bytes)> OnSuccessBytes;
  // The code is -1 for no answer, an HTTP error or invalid JSON. It is 0 for an empty reply, and 1
  // for a reply that cannot be unscrambled. For all other errors, it is the code in the reply's
  // envelope. Unless isEncode is set, an envelope with code 0 also counts as an error.
  std::function<void(int code, const std::string& message)> OnError;
  // Called after OnError if the reply reports an error, with the whole reply.
  std::function<void(const std::string& reply)> OnErrorWithData;
  // Only if isEncode is set: called after OnError with the same code, if the reply reports an
  // error.
  std::function<void(int code)> OnOtherParm;
  std::function<void()> OnPost;  // called before a POST is sent

  net::RequestContentType RequestContentType = net::RequestContentType::Content;
  ApiRequestType RequestType = ApiRequestType::Common;
  bool IsSaveCache = false;      // read and write the cache of replies
  bool ForceRequest = false;     // send the request even if a reply is cached
  bool isEncode = false;         // the reply is scrambled
  std::int32_t Expired = 0;      // seconds to cache the reply; 0: as long as the reply says
  std::string mExtraCacheParam;  // distinguishes cached replies with the same URL

  void SendRequest(HttpClientBuilder builder);
  // No callback is called after this.
  void Stop();

  // Returns the cached reply that SendRequest would use for this request, if there is one.
  std::optional<std::string> ReadCache(const HttpClientBuilder& builder) const;
  void ClearCache(const HttpClientBuilder& builder) const;
  void ClearCache() const { ClearCache(httpClientBuilder); }  // of the request that was sent last

  static std::string EncodeString(const std::string& originString);

 private:
  static engine::Task<> DoRequest(std::shared_ptr<BaseAPI> self);
  void OnHttpSuccess(const std::string& bytes);
  // Returns false if the reply is an error, which has then been reported. Throws if it is not JSON.
  bool ParseHttpResponse(const std::string& data);
  void ReportParseError() const;
  void HandleCacheOnHttpSuccess(const std::string& data) const;
  std::string GetCacheFileName(const HttpClientBuilder& builder) const;
  void Fail(int code, const std::string& message) const;

  HttpClientBuilder httpClientBuilder;
  std::int64_t ExpiredTime = 0;  // Unix seconds, from the reply
  engine::TaskId task = 0;
};

}  // namespace racer::net
