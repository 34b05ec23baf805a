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
  ConnectionError,     // no answer: no connection, a time-out, a certificate that does not hold
  ProtocolError,       // the server answered with a status of 400 or more
  DataProcessingError  // the answer was larger than allowed or could not be used
};

// One HTTP request. Set it up, Send it, and look once a frame whether it is done, or await
// Until(IsDone). It can be dropped at any time and then ends without a word. Only https leaves the
// machine; http works on loopback.
class WebRequest {
 public:
  static WebRequest Get(std::string url);
  static WebRequest Post(std::string url, std::string body);
  static WebRequest Put(std::string url, std::string body);

  WebRequest(WebRequest&&) noexcept;
  WebRequest& operator=(WebRequest&&) noexcept;
  ~WebRequest();

  // A second value of a name replaces the first.
  void SetHeader(const std::string& name, std::string value);
  // Makes the request a multipart form.
  void AddPart(std::string name, std::string bytes, std::string fileName = {},
               std::string contentType = {});
  void SetTimeout(std::chrono::seconds value);   // for the whole request; none by default
  void SetPatience(std::chrono::seconds value);  // while next to nothing arrives; 20 s by default
  void SetSizeLimit(std::size_t bytes);          // 4 MiB by default

  void Send();
  bool IsDone() const;
  float GetProgress() const;  // 0 to 1 of what comes in, 0 while its size is not known

  // When it is done:
  WebResult GetResult() const;
  int GetResponseCode() const;  // 0 when there was no answer
  const std::string& GetBody() const;
  std::string TakeBody();
  std::string GetResponseHeader(const std::string& name) const;
  const std::string& GetError() const;  // never holds the URL

 private:
  friend class WebThread;
  struct Transfer;
  WebRequest(std::string method, std::string url, std::string body);
  std::shared_ptr<Transfer> transfer;
};

}  // namespace racer::engine
