/*
 * Manages the lifetime of contexts: the application context is created at startup, and named ones
 * are kept in a static map. Disposing a context passes on to its container only if the context
 * made that container itself.
 */
#include "core/services/context.h"

#include "engine/base/find_value.h"
#include "engine/loop/engine.h"

namespace racer::core {

static const bool isInitialised = engine::RunAtStartup(&Context::OnInitialize);

// Members are initialized in the order of their declaration, so innerContainer tests usedContainer
// before it is moved from.
Context::Context(std::shared_ptr<ServiceContainer> usedContainer, std::shared_ptr<Context> base)
    : innerContainer(!usedContainer),
      contextBase(std::move(base)),
      container(usedContainer ? std::move(usedContainer) : std::make_shared<ServiceContainer>()) {}

bool Context::Contains(const std::string& name, bool cascade) const {
  if (attributes.contains(name)) return true;
  return cascade && contextBase && contextBase->Contains(name, true);
}

void Context::ThrowNoService(const std::string& name) {
  throw engine::MissingObject(fmt::format(
      "there is no {} now: RACER_PLAYER_SERVICE({}) creates one at each login", name, name));
}

void Context::Dispose() {
  // The flag is set first, so a nested or repeated call returns at once.
  if (std::exchange(disposed, true)) return;
  if (innerContainer) container->Dispose();
}

void Context::OnInitialize() {
  // Old contexts are disposed before they are replaced, each under its own guard, so that one
  // failure does not stop the rest.
  if (context) engine::Guard("application context", [] { context->Dispose(); });
  for (const auto& [key, named] : contexts) {
    engine::Guard(key, [&] { named->Dispose(); });
  }
  context = std::make_shared<ApplicationContext>();
  contexts.clear();
}

std::shared_ptr<Context> Context::GetContext(const std::string& key) {
  return engine::GetValue(contexts, key);
}

void Context::AddContext(const std::string& key, std::shared_ptr<Context> value) {
  if (!contexts.emplace(key, std::move(value)).second) {
    throw std::logic_error("Duplicate context " + key);
  }
}

}  // namespace racer::core
