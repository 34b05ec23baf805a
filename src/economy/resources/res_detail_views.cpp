/*
 * Fills the details shown with a presented reward: name, trait and stars for an athlete, or name,
 * count and description for an item. Setup() only stores the number of stars, and ShowStar()
 * animates them, so Setup() has to run first. ResDetailDialog does this in FillViews(), and calls
 * ShowStar() when the details become visible.
 */
#include "economy/resources/res_detail_views.h"

#include "core/audio/audio_controller.h"
#include "economy/resources/image_loader.h"
#include "engine/base/find_value.h"
#include "engine/data/localisation.h"
#include "engine/text/text.h"
#include "engine/ui/image.h"
#include "net/config/boot_config_manager.h"
#include "roster/athletes/athlete_info.h"
#include "roster/athletes/trait_util.h"
#include "roster/model/asset_rarity_view.h"
#include "ui/widgets/face.h"

namespace racer::economy {

using core::ResMainType;
using engine::Tween;
using ui::ResDisplayHandler;

RACER_COMPONENT(ResDetailAnimalView);
RACER_COMPONENT(ResDetailItemView);

void ResDetailAnimalView::Setup(const roster::AthleteInfo& athlete) {
  animalName->SetText(athlete.GetDisplayName());
  stars = athlete.BasicInfo.Star;
  const auto& species = net::BootConfigManager::Animal->AnimalBasic;
  const auto* const row = engine::FindValue(species, athlete.BasicInfo.ModelId);
  // If the stars are unknown, shows the stars that new athletes of the species have.
  if (stars == 0 && row) stars = row->InitStar;
  ShowTrait(roster::TraitUtil::GetTrait(athlete));
}

void ResDetailAnimalView::ShowTrait(std::pair<std::int32_t, std::int32_t> traitAndLevel) {
  using roster::TraitUtil;
  const auto [trait, level] = traitAndLevel;
  traitTipsPanel->SetActive(trait != 0);
  // Trait 0 means that there is none; the panel is hidden by now, and the lookups below need a
  // real id.
  if (trait == 0) return;
  ImageLoader::SetResIconSprite(*traitIcon, trait);
  traitName->SetText(ResDisplayHandler::GetNameText(trait));
  traitRarity->SetText(TraitUtil::GetTraitRarityDesc(ResDisplayHandler::GetRarity(trait)));
  ui::ApplyFace(*rarityTag, TraitUtil::GetTraitAsset(trait).Face);
  traitDesc->SetText(TraitUtil::GetTraitDesc(trait, level));
}

void ResDetailAnimalView::ShowStar() {
  constexpr float First = 0.1f, Each = 0.36f;
  // A sequence left from an earlier call would switch on stars that are hidden again below.
  starSequence.Kill();
  starSequence = engine::Sequence(*this);
  const auto& slots = starRow->GetChildren();
  for (int i = 0; i < std::ssize(slots); ++i) {
    // The last child of a slot is the star that lights up, so each slot needs at least one child.
    engine::SceneObject& star = *slots[i]->GetChildren().back();
    // Slots beyond the highest possible number of stars are hidden; the others stay visible even
    // if their star is not earned.
    slots[i]->SetActive(i < net::BootConfigManager::Animal->MaxStar);
    star.SetActive(false);
    if (i >= stars) continue;
    // The stars light up at 0.1, 0.46, 0.82 seconds and so on. Growing takes 0.06 seconds and
    // shrinking back 0.3, together 0.36, so one star settles just as the next appears.
    const float time = First + Each * static_cast<float>(i);
    starSequence
        .InsertCallback(time,
                        [&star] {
                          star.SetActive(true);
                          core::AudioController::PlayShotWithLoad(core::AudioConstant::SFXNewStar);
                        })
        .Insert(time, Tween::Scale(star, 1.4f, 0.06f))
        .Insert(time + 0.06f, Tween::Scale(star, 1, 0.3f));
  }
}

void ResDetailItemView::ShowItemUI(const core::RewardData& reward) {
  const ResMainType type = reward.GetMainType();
  std::string name = ResDisplayHandler::GetNameText(reward.ItemId);
  if (type == ResMainType::GameItem) name += " " + engine::Localise("label_item_1");
  itemNameText->SetText(name);
  const std::string count =
      ResDisplayHandler::GetRewardCountText(reward, ui::CountDisplayMode::MulNoFormat);
  itemNumText->SetText(count);
  // An empty count text means that there is no number to show, so its object is hidden too.
  itemNumText->GetObject().SetActive(!count.empty());
  itemDescText->SetText(ResDisplayHandler::GetDescText(reward.ItemId));
  const bool isFashion = type == ResMainType::Skin || type == ResMainType::Fashion;
  // Skins and clothing show fashionUIObj instead of the description, and digital rewards show
  // neither.
  itemDescText->GetObject().SetActive(!isFashion && type != ResMainType::Digital);
  fashionUIObj->SetActive(isFashion);
  assetRarity->Setup(reward.ItemId);
}

}  // namespace racer::economy
