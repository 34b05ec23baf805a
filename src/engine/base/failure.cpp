/*
 * Logs the exception being handled and then passes its text to the installed handler, if there is
 * one.
 */
#include "engine/base/failure.h"

#include <fmt/core.h>

#include "engine/base/log.h"

namespace racer::engine {
namespace {

FailureHandler& Handler() {
  static FailureHandler handler;
  return handler;
}

std::string CurrentExceptionText() {
  try {
    // Rethrows the current exception to learn its type; outside a catch block this would end the
    // program.
    throw;
  } catch (const std::exception& e) {
    return e.what();
  } catch (...) {
    return "unknown exception";
  }
}

}  // namespace

FailureHandler SetFailureHandler(FailureHandler handler) {
  return std::exchange(Handler(), std::move(handler));
}

void ReportFailure(std::string_view place) {
  const std::string what = CurrentExceptionText();
  LogError(fmt::format("{}: {}", place, what));
  if (Handler()) Handler()(place, what);
}

}  // namespace racer::engine
