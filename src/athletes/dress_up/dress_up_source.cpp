#include "athletes/dress_up/dress_up_source.h"

namespace racer::athletes {

DressUpSource::DressUpSource(std::int32_t itemId) : itemId(itemId) {}

bool DressUpSource::IsDisplayed() const { return itemId != 0; }
DressUpSource::Kind DressUpSource::GetKind() const { return Kind::None; }
DressUpSource::Progress DressUpSource::GetProgress() const { return {}; }
core::RewardData DressUpSource::GetPrice() const { return {}; }
int DressUpSource::GetDiscount() const { return 0; }
int DressUpSource::GetRedirectType() const { return 0; }
void DressUpSource::Go() const {}

}  // namespace racer::athletes
