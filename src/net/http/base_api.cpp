#include "net/http/base_api.h"

#include <boost/json.hpp>

#include "core/platform/reg.h"
#include "engine/data/encoding.h"
#include "engine/data/text_form.h"
#include "engine/task/waits.h"
#include "net/http/simple_cache.h"
#include "net/push/resp_code.h"
#include "net/push/ws_client_events.h"

namespace racer::net {
namespace {

namespace json = boost::json;

// The limit for downloaded tables. They are stored as Base64 in JSON files, which can be read up to
// 64 MiB.
constexpr std::size_t LargestFile = 40 << 20;

const json::value* Find(const json::value* object, std::string_view name) {
  return object && object->is_object()
             ? object->get_object().if_contains({name.data(), name.size()})
             : nullptr;
}

// Returns the integer part of a number, or of a string that contains a number; 0 for anything else.
std::int64_t ToInteger(const json::value* value) {
  double number = 0;
  if (value && value->is_number()) number = value->to_number<double>();
  if (value && value->is_string()) {
    engine::ParseText({value->get_string().data(), value->get_string().size()}, number);
  }
  return std::abs(number) < 9e15 ? static_cast<std::int64_t>(number) : 0;
}

}  // namespace

void BaseAPI::SendRequest(HttpClientBuilder builder) {
  httpClientBuilder = std::move(builder);
  const std::optional<std::string> cached = ReadCache(httpClientBuilder);
  if (cached && !cached->empty()) {
    if (OnCacheRestore) OnCacheRestore(*cached);
    if (RequestType == ApiRequestType::Common) return;
  }
  task = engine::StartTask(DoRequest(shared_from_this()));
}

void BaseAPI::Stop() { engine::StopTask(std::exchange(task, 0)); }

std::optional<std::string> BaseAPI::ReadCache(const HttpClientBuilder& builder) const {
  if (!IsSaveCache || ForceRequest) return std::nullopt;
  return SimpleCache::Instance().ReadCache(GetCacheFileName(builder));
}

void BaseAPI::ClearCache(const HttpClientBuilder& builder) const {
  SimpleCache::Instance().ClearCache(GetCacheFileName(builder));
}

engine::Task<> BaseAPI::DoRequest(std::shared_ptr<BaseAPI> self) {
  if (self->httpClientBuilder.GetMethod() == HttpMethod::Post && self->OnPost) self->OnPost();
  engine::WebRequest request = self->httpClientBuilder.MakeRequest();
  const std::string basicInfo = core::Reg::PlatformAPI().GetHttpHeader();
  if (!basicInfo.empty()) request.SetHeader("basic-info", basicInfo);
  request.SetHeader("appid", core::Reg::PlatformAPI().GetAppId());
  request.SetTimeout(std::chrono::seconds(TIME_OUT));
  if (self->RequestContentType == net::RequestContentType::File) request.SetSizeLimit(LargestFile);
  request.Send();
  std::function<bool()> isDone = [&request] { return request.IsDone(); };
  co_await engine::Until(std::move(isDone));

  self->task = 0;
  if (request.GetResult() == engine::WebResult::Success) {
    self->OnHttpSuccess(request.GetBody());
  } else {
    self->Fail(-1, request.GetError());
  }
}

void BaseAPI::OnHttpSuccess(const std::string& bytes) {
  if (bytes.empty()) return Fail(0, "Data is empty!");
  const std::string data = isEncode ? engine::EncodeBase64(bytes) : bytes;
  if (RequestContentType == net::RequestContentType::Content) {
    try {
      if (!ParseHttpResponse(data)) return;
    } catch (const std::exception&) {
      return ReportParseError();
    }
  }
  if (OnSuccess) OnSuccess(data);
  if (OnSuccessBytes) OnSuccessBytes(bytes);
  if (IsSaveCache) HandleCacheOnHttpSuccess(data);
}

bool BaseAPI::ParseHttpResponse(const std::string& data) {
  const std::string text = isEncode ? core::Reg::PlatformAPI().eud(data) : data;
  if (text.empty()) {
    Fail(1, "encode fail");
    return false;
  }
  const json::value reply = json::parse(text);
  const json::value* found = Find(&reply, "code");
  const std::int64_t code = ToInteger(found);
  const bool isAccepted = !found || found->is_null() || code == RespCode::Success1 ||
                          code == RespCode::Success_200 || (isEncode && code == RespCode::Success0);
  if (isAccepted) {
    ExpiredTime = ToInteger(Find(Find(&reply, "data"), "expireTime"));
    return true;
  }
  const json::value* msg = Find(&reply, "msg");
  Fail(static_cast<int>(code),
       msg && msg->is_string() ? std::string(msg->get_string()) : std::string());
  if (OnErrorWithData) OnErrorWithData(text);
  if (isEncode && OnOtherParm) OnOtherParm(static_cast<int>(code));
  return false;
}

void BaseAPI::ReportParseError() const {
  ClearCache();
  core::Reg::PlatformAPI().ReportRealTimeEvent("api", "parse error",
                                               httpClientBuilder.GetFirstPath());
  Fail(-1, "parse error");
}

void BaseAPI::HandleCacheOnHttpSuccess(const std::string& data) const {
  SimpleCache& cache = SimpleCache::Instance();
  const std::string key = GetCacheFileName(httpClientBuilder);
  if (Expired > 0) {
    cache.SaveCache(key, data, Expired);
  } else if (ExpiredTime >= 1) {
    cache.SaveCacheWithExpiredTime(key, data, ExpiredTime);
  } else {
    cache.SaveCache(key, data);
  }
}

std::string BaseAPI::GetCacheFileName(const HttpClientBuilder& builder) const {
  std::string key = builder.Build(true);
  if (!mExtraCacheParam.empty()) key += '&' + mExtraCacheParam;
  return engine::GetMd5(key);
}

void BaseAPI::Fail(int code, const std::string& message) const {
  if (OnError) OnError(code, message);
}

std::string BaseAPI::EncodeString(const std::string& originString) {
  return engine::EncodeBase64(core::Reg::PlatformAPI().eudd(originString));
}

}  // namespace racer::net
