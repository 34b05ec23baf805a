#pragma once

#include "ui/redirect/redirect_manager.h"

// Data that is passed along with redirects.
namespace racer::progression {

struct RdActivity : ui::IRedirectData {
  std::int32_t ActivityId = 0;

  BOOST_DESCRIBE_CLASS(RdActivity, (), (ActivityId), (), ())
};

}  // namespace racer::progression
