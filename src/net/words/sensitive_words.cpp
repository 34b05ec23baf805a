/*
 * Forwards text to the engine's bad word check, and can run that check once early on a worker.
 */
#include "net/words/sensitive_words.h"

#include "engine/data/bad_words.h"
#include "engine/task/worker.h"

namespace racer::net {

void SensitiveWords::Init() {
  engine::StartTask(engine::OnWorker([] { engine::HasBadWord({}); }));
}
bool SensitiveWords::HasSensitiveWords(std::string_view str) { return engine::HasBadWord(str); }

}  // namespace racer::net
