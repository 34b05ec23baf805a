// Precompiled for everything above the engine: the two large schemas cost a file that includes them
// for itself about two seconds. The other schemas are cheap.
#pragma once

#include <pch.h>

#include "proto/sync.pb.h"
#include "proto/ws.pb.h"
