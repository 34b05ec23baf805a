#pragma once

#include "ui/redirect/redirect_manager.h"

// What jumps to other places bring along.
namespace racer::progression {

struct RdActivity : ui::IRedirectData {
  std::int32_t ActivityId = 0;

  BOOST_DESCRIBE_CLASS(RdActivity, (), (ActivityId), (), ())
};

}  // namespace racer::progression
