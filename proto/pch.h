// The precompiled header for everything above the engine. Without it, each file that includes the
// two large schemas takes two seconds more, and the engine headers that most files need take half a
// second. Other headers change too often.
#pragma once

#include <pch.h>

#include "engine/scene/rect_transform.h"
#include "engine/scene/scene_object.h"
#include "engine/tween/tween.h"
#include "proto/sync.pb.h"
#include "proto/ws.pb.h"
