#pragma once

#include <chrono>
#include <cstdint>
#include <memory>
#include <string>
#include <vector>

namespace racer::engine {

enum class WebResult {
  InProgress,
  Success,
  ConnectionError,     // no response: no connection, a timeout or an invalid certificate
  ProtocolError,       // the server responded with a status of 400 or more
  DataProcessingError  // the response was larger than allowed
};

// An HTTP request. Set it up and call Send, then check IsDone once per frame, or await
// Until(IsDone). Destroying the object cancels the request. Unencrypted requests are allowed to
// loopback addresses only.
class WebRequest {
 public:
  static WebRequest Get(std::string url);
  static WebRequest Post(std::string url, std::string body);
  static WebRequest Put(std::string url, std::string body);

  WebRequest(WebRequest&&) noexcept;
  WebRequest& operator=(WebRequest&&) noexcept;
  ~WebRequest();

  // Replaces an earlier value of the same header.
  void SetHeader(const std::string& name, std::string value);
  // Adds a part to the body, which makes the request a multipart form.
  void AddPart(std::string name, std::string bytes, std::string fileName = {},
               std::string contentType = {});
  void SetTimeout(std::chrono::seconds value);       // for the whole request; none by default
  void SetStallTimeout(std::chrono::seconds value);  // longest wait for progress; 20 s by default
  void SetSizeLimit(std::size_t bytes);              // of the response; 4 MiB by default

  void Send();
  bool IsDone() const;
  float GetProgress() const;  // of the download, 0 to 1; 0 while its size is unknown

  // Valid when the request is done:
  WebResult GetResult() const;
  int GetResponseCode() const;  // 0 if there was no response
  const std::string& GetBody() const;
  std::string TakeBody();
  std::string GetResponseHeader(const std::string& name) const;
  const std::string& GetError() const;  // never contains the URL

 private:
  friend class WebThread;
  struct Transfer;
  WebRequest(std::string method, std::string url, std::string body);
  std::shared_ptr<Transfer> transfer;
};

}  // namespace racer::engine
