/*
 * Fixes the names that GetPortrait returns: an avatar by species or skin without clothes, a path
 * that lists the clothes otherwise, and one common icon for an unknown species.
 */
#include "roster/model/portrait.h"

#include "support/engine_test.h"

namespace racer::roster {
namespace {

using PortraitTest = test::EngineTest;

TEST_F(PortraitTest, NamesTheSkinAndTheClothesOnHeadAndChest) {
  using Clothes = engine::OrderedMap<FashionPartType, std::int32_t>;
  constexpr int RedPanda = 802, Golden = 8020232, HatCap = 3320, TieBow = 103020, Guitar = 23420;
  EXPECT_EQ(GetPortrait(RedPanda, 0, {}), "avatar_animal_802");
  EXPECT_EQ(GetPortrait(RedPanda, Golden, {}), "avatar_animal_8020232");
  const Clothes dressed{{FashionPartType::Tie, TieBow},
                        {FashionPartType::Backpack, Guitar},
                        {FashionPartType::Hat, HatCap}};
  // The guitar on the back is left out, and the hat comes first although the tie was given first.
  EXPECT_EQ(GetPortrait(RedPanda, Golden, dressed), "portrait/RedPanda/8020232/HatCap,TieBow");
  EXPECT_EQ(GetPortrait(999902, 0, dressed), "res_icon_unknown");
}

}  // namespace
}  // namespace racer::roster
