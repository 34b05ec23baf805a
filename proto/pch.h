// Precompiled for everything above the engine: the two large schemas cost a file that includes them
// for itself about two seconds, and what most files need of the engine half of one. Other headers
// would be precompiled anew too often.
#pragma once

#include <pch.h>

#include "engine/scene/rect_transform.h"
#include "engine/scene/scene_object.h"
#include "engine/tween/tween.h"
#include "proto/sync.pb.h"
#include "proto/ws.pb.h"
