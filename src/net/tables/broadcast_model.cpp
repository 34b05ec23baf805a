/*
 * Binds the broadcast table at startup as a single shared object, created on first request.
 */
#include "net/tables/broadcast_model.h"

#include "engine/loop/engine.h"

namespace racer::net {
namespace {

void BindTable() { Binder::Bind<Table<BroadcastModel>>().ToSingle(); }
const bool registered = engine::RunAtStartup(&BindTable);

}  // namespace
}  // namespace racer::net
