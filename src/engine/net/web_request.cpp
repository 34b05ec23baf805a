/*
 * Performs HTTP requests with curl on one background thread. A WebRequest collects its settings in
 * a Transfer, and Send shares that Transfer with WebThread, which prepares a curl handle, drives
 * it and lets Finish store the outcome. Setting isDone hands the Transfer back to the caller, so
 * settings must be made before Send and results read after isDone. Destroying a WebRequest only
 * sets isDropped, and the network thread then aborts the transfer by itself.
 */
#include "engine/net/web_request.h"

#include <curl/curl.h>
#include <strings.h>

#include <atomic>
#include <map>
#include <mutex>
#include <thread>

#include "engine/net/url.h"

namespace racer::engine {

// The state of a request. Only the caller uses it before Send and after isDone is set. In between,
// only the network thread does. Both may use the atomic members at any time.
struct WebRequest::Transfer {
  struct Part {
    std::string name, bytes, fileName, contentType;
  };

  std::string method, url, body;
  std::vector<std::pair<std::string, std::string>> headers;
  std::vector<Part> parts;
  long timeoutSeconds = 0;
  std::chrono::seconds stallTimeout{20};
  std::size_t sizeLimit = 4 << 20;

  CURL* curl = nullptr;
  curl_slist* headerList = nullptr;
  curl_mime* form = nullptr;

  std::atomic<bool> isDone = false, isDropped = false;
  std::atomic<float> progress = 0;
  WebResult result = WebResult::InProgress;
  int responseCode = 0;
  bool isTooLarge = false;
  std::string answer, error;
  std::vector<std::pair<std::string, std::string>> answerHeaders;

  // Curl accepts null in these calls, so a Transfer that was never sent can be destroyed, too. The
  // handle goes first because it still refers to the header list and the form. It must have left
  // the multi handle by then, which WebThread ensures.
  ~Transfer() {
    curl_easy_cleanup(curl);
    curl_slist_free_all(headerList);
    curl_mime_free(form);
  }
  void Prepare();
  void Finish(CURLcode code);

  static std::size_t OnBody(char* data, std::size_t, std::size_t size, void* self);
  static std::size_t OnHeader(char* data, std::size_t, std::size_t size, void* self);
  static int OnProgress(void* self, curl_off_t total, curl_off_t now, curl_off_t, curl_off_t);
};

// Returning less than size makes curl abort the transfer with a write error. isTooLarge tells
// Finish the real reason. The limit counts decompressed bytes, so it also stops a small compressed
// answer that grows beyond sizeLimit.
std::size_t WebRequest::Transfer::OnBody(char* data, std::size_t, std::size_t size, void* self) {
  Transfer& t = *static_cast<Transfer*>(self);
  if (t.answer.size() + size > t.sizeLimit) {
    t.isTooLarge = true;
    return 0;
  }
  t.answer.append(data, size);
  return size;
}

std::size_t WebRequest::Transfer::OnHeader(char* data, std::size_t, std::size_t size, void* self) {
  const std::string_view line(data, size);
  const std::size_t colon = line.find(':');
  // The status line and the empty line after the headers have no colon and are skipped. "ETag:
  // abc" is stored as "ETag" and "abc", without the line break that curl passes along.
  if (colon != std::string_view::npos) {
    std::string_view value = line.substr(colon + 1);
    while (!value.empty() && std::isspace(static_cast<unsigned char>(value.front())))
      value.remove_prefix(1);
    while (!value.empty() && std::isspace(static_cast<unsigned char>(value.back())))
      value.remove_suffix(1);
    static_cast<Transfer*>(self)->answerHeaders.emplace_back(line.substr(0, colon), value);
  }
  return size;
}

// Curl also calls this about once per second while nothing arrives, so a dropped request ends soon
// even if the server is silent. Any result other than 0 aborts the transfer. The total is 0 while
// the size is unknown, which leaves progress unchanged.
int WebRequest::Transfer::OnProgress(void* self, curl_off_t total, curl_off_t received, curl_off_t,
                                     curl_off_t) {
  Transfer& t = *static_cast<Transfer*>(self);
  if (total > 0) t.progress = static_cast<float>(received) / static_cast<float>(total);
  return t.isDropped;
}

// Runs on the network thread, just before the handle joins the multi handle. CURLOPT_NOSIGNAL
// keeps curl from using signals for timeouts, which do not work reliably in a program with several
// threads.
void WebRequest::Transfer::Prepare() {
  constexpr long Slowest = 100;  // bytes per second; slower transfers count as stalled
  curl = curl_easy_init();
  // curl_easy_setopt is variadic and converts nothing, so each value must already have the type
  // that curl expects for the option. That is why numbers are written as 1L or cast to long or
  // curl_off_t.
  const auto set = [this](CURLoption option, auto value) { curl_easy_setopt(curl, option, value); };
  set(CURLOPT_URL, url.c_str());
  set(CURLOPT_NOSIGNAL, 1L);
  set(CURLOPT_FOLLOWLOCATION, 1L);
  set(CURLOPT_MAXREDIRS, 5L);
  // Follows redirects only to encrypted servers.
  const std::optional<Url> parsed = ParseUrl(url);
  set(CURLOPT_PROTOCOLS_STR, parsed && !parsed->isSecure ? "http,https" : "https");
  set(CURLOPT_REDIR_PROTOCOLS_STR, "https");
  set(CURLOPT_ACCEPT_ENCODING, "");
  set(CURLOPT_TIMEOUT, timeoutSeconds);
  set(CURLOPT_CONNECTTIMEOUT, static_cast<long>(stallTimeout.count()));
  set(CURLOPT_LOW_SPEED_LIMIT, Slowest);
  set(CURLOPT_LOW_SPEED_TIME, static_cast<long>(stallTimeout.count()));
  set(CURLOPT_MAXFILESIZE_LARGE, static_cast<curl_off_t>(sizeLimit));
  set(CURLOPT_WRITEFUNCTION, &OnBody);
  set(CURLOPT_WRITEDATA, this);
  set(CURLOPT_HEADERFUNCTION, &OnHeader);
  set(CURLOPT_HEADERDATA, this);
  set(CURLOPT_NOPROGRESS, 0L);
  set(CURLOPT_XFERINFOFUNCTION, &OnProgress);
  set(CURLOPT_XFERINFODATA, this);
  set(CURLOPT_PRIVATE, this);
  // Parts take precedence over body, which is not sent if there are any. Curl does not copy
  // CURLOPT_POSTFIELDS, so body must stay unchanged until the transfer ends. A PUT also takes the
  // POST path, and CURLOPT_CUSTOMREQUEST then replaces the method name.
  if (!parts.empty()) {
    form = curl_mime_init(curl);
    for (const Part& part : parts) {
      curl_mimepart* item = curl_mime_addpart(form);
      curl_mime_name(item, part.name.c_str());
      curl_mime_data(item, part.bytes.data(), part.bytes.size());
      if (!part.fileName.empty()) curl_mime_filename(item, part.fileName.c_str());
      if (!part.contentType.empty()) curl_mime_type(item, part.contentType.c_str());
    }
    set(CURLOPT_MIMEPOST, form);
  } else if (method != "GET") {
    set(CURLOPT_POSTFIELDSIZE_LARGE, static_cast<curl_off_t>(body.size()));
    set(CURLOPT_POSTFIELDS, body.data());
  }
  set(CURLOPT_CUSTOMREQUEST, method.c_str());
  // Curl copies the line, so the temporary string may go, but the list itself must live as long as
  // the handle uses it.
  for (const auto& [name, value] : headers) {
    headerList = curl_slist_append(headerList, (name + ": " + value).c_str());
  }
  set(CURLOPT_HTTPHEADER, headerList);
}

// The size is tested first, because the abort by OnBody arrives as a write error and would
// otherwise count as a connection error. A status such as 404 is no error for curl: code is
// CURLE_OK, and the status test turns it into ProtocolError.
void WebRequest::Transfer::Finish(CURLcode code) {
  long status = 0;
  curl_easy_getinfo(curl, CURLINFO_RESPONSE_CODE, &status);
  responseCode = static_cast<int>(status);
  if (isTooLarge || code == CURLE_FILESIZE_EXCEEDED) {
    result = WebResult::DataProcessingError;
    error = "the answer is larger than allowed";
  } else if (code != CURLE_OK) {
    result = WebResult::ConnectionError;
    error = curl_easy_strerror(code);
  } else if (status >= 400) {
    result = WebResult::ProtocolError;
    error = "HTTP status " + std::to_string(status);
  } else {
    result = WebResult::Success;
  }
  // This must stay last. The caller may read the results as soon as it sees isDone, and those
  // fields have no lock.
  isDone = true;
}

// Runs all transfers concurrently on one thread.
class WebThread {
 public:
  using Transfer = WebRequest::Transfer;

  static WebThread& Instance() {
    static WebThread thread;
    return thread;
  }
  void Add(std::shared_ptr<Transfer> transfer) {
    {
      const std::lock_guard lock(mutex);
      waiting.push_back(std::move(transfer));
    }
    // Ends the wait in Run, which could otherwise last up to a second. This curl function may be
    // called from any thread.
    curl_multi_wakeup(multi);
  }

 private:
  WebThread() {
    curl_global_init(CURL_GLOBAL_DEFAULT);
    multi = curl_multi_init();
    thread = std::thread([this] { Run(); });
  }
  // Joining first leaves multi and running to this thread alone. The handles must leave multi
  // before their transfers destroy them, and multi goes last.
  ~WebThread() {
    isStopping = true;
    curl_multi_wakeup(multi);
    thread.join();
    for (const auto& [curl, transfer] : running) curl_multi_remove_handle(multi, curl);
    running.clear();
    curl_multi_cleanup(multi);
  }

  void Run() {
    while (!isStopping) {
      TakeWaiting();
      int active = 0;
      curl_multi_perform(multi, &active);
      TakeFinished();
      // Sleeps until a socket is ready, a curl timer expires, a wakeup comes or a second has
      // passed. A wakeup sent before this call makes it return at once, so a request added
      // meanwhile does not wait.
      curl_multi_poll(multi, nullptr, 0, 1000, nullptr);
    }
  }
  void TakeWaiting() {
    std::vector<std::shared_ptr<Transfer>> arrived;
    {
      // Only the swap needs the lock, so Prepare does not hold up callers of Add.
      const std::lock_guard lock(mutex);
      arrived.swap(waiting);
    }
    for (auto& transfer : arrived) {
      transfer->Prepare();
      curl_multi_add_handle(multi, transfer->curl);
      // The map shares ownership, which keeps the Transfer valid for the callbacks after its
      // WebRequest is gone.
      running[transfer->curl] = std::move(transfer);
    }
  }
  void TakeFinished() {
    int left = 0;
    while (const CURLMsg* message = curl_multi_info_read(multi, &left)) {
      if (message->msg != CURLMSG_DONE) continue;
      // Removing the handle invalidates message, so its contents are copied first. Finish still
      // needs the handle, and erase may destroy it along with the Transfer, so the order of these
      // steps matters.
      CURL* curl = message->easy_handle;
      const CURLcode code = message->data.result;
      curl_multi_remove_handle(multi, curl);
      running[curl]->Finish(code);
      running.erase(curl);
    }
  }

  CURLM* multi = nullptr;
  std::atomic<bool> isStopping = false;
  std::mutex mutex;
  std::vector<std::shared_ptr<Transfer>> waiting;
  std::map<CURL*, std::shared_ptr<Transfer>> running;
  std::thread thread;
};

WebRequest::WebRequest(std::string method, std::string url, std::string body)
    : transfer(std::make_shared<Transfer>()) {
  transfer->method = std::move(method);
  transfer->url = std::move(url);
  transfer->body = std::move(body);
}

WebRequest WebRequest::Get(std::string url) { return {"GET", std::move(url), {}}; }
WebRequest WebRequest::Post(std::string url, std::string body) {
  return {"POST", std::move(url), std::move(body)};
}
WebRequest WebRequest::Put(std::string url, std::string body) {
  return {"PUT", std::move(url), std::move(body)};
}

WebRequest::WebRequest(WebRequest&&) noexcept = default;
WebRequest& WebRequest::operator=(WebRequest&& other) noexcept {
  // The old transfer moves into other and is cancelled when other is destroyed.
  std::swap(transfer, other.transfer);
  return *this;
}
WebRequest::~WebRequest() {
  // A moved-from request has no transfer.
  if (transfer) transfer->isDropped = true;
}

void WebRequest::SetHeader(const std::string& name, std::string value) {
  // Header names ignore case, so "content-type" replaces "Content-Type".
  std::erase_if(transfer->headers, [&](const auto& header) {
    return strcasecmp(header.first.c_str(), name.c_str()) == 0;
  });
  transfer->headers.emplace_back(name, std::move(value));
}

void WebRequest::AddPart(std::string name, std::string bytes, std::string fileName,
                         std::string contentType) {
  transfer->parts.push_back(
      {std::move(name), std::move(bytes), std::move(fileName), std::move(contentType)});
}

void WebRequest::SetTimeout(std::chrono::seconds value) {
  transfer->timeoutSeconds = value.count();
}
void WebRequest::SetStallTimeout(std::chrono::seconds value) { transfer->stallTimeout = value; }
void WebRequest::SetSizeLimit(std::size_t bytes) { transfer->sizeLimit = bytes; }

void WebRequest::Send() {
  const std::optional<Url> url = ParseUrl(transfer->url);
  if (url && IsAllowed(*url)) {
    WebThread::Instance().Add(transfer);
    return;
  }
  // A refused URL ends the request at once, without the network thread, and callers see it like
  // any other failed request.
  transfer->result = WebResult::ConnectionError;
  transfer->error = "not an allowed URL";
  transfer->isDone = true;
}

bool WebRequest::IsDone() const { return transfer->isDone; }
float WebRequest::GetProgress() const { return transfer->isDone ? 1 : transfer->progress.load(); }
WebResult WebRequest::GetResult() const {
  // result is not atomic, so it is read only after isDone is set.
  return transfer->isDone ? transfer->result : WebResult::InProgress;
}
int WebRequest::GetResponseCode() const { return transfer->responseCode; }
const std::string& WebRequest::GetBody() const { return transfer->answer; }
std::string WebRequest::TakeBody() { return std::move(transfer->answer); }
const std::string& WebRequest::GetError() const { return transfer->error; }

std::string WebRequest::GetResponseHeader(const std::string& name) const {
  for (const auto& [key, value] : transfer->answerHeaders) {
    if (strcasecmp(key.c_str(), name.c_str()) == 0) return value;
  }
  return {};
}

}  // namespace racer::engine
