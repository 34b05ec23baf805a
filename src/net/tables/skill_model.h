#pragma once

#include "net/tables/table.h"

namespace racer::net {

// The texts and icon of a skill. Bind Table<SkillModel> before its first use.
struct SkillModel {
  std::int32_t id = 0;
  std::string nameTerm, desTerm;  // keys of the texts
  std::int32_t icon = 0;

  std::int32_t Key() const { return id; }
};
BOOST_DESCRIBE_STRUCT(SkillModel, (), (id, nameTerm, desTerm, icon))

}  // namespace racer::net
