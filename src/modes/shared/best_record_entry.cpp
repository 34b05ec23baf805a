/*
 * Shows a record time with the avatar of the athlete that ran it, or the empty view when there is
 * no record.
 */
#include "modes/shared/best_record_entry.h"

#include "core/kits/game_utils.h"
#include "engine/text/icon.h"
#include "engine/text/text.h"
#include "social/profile/avatar_util.h"

namespace racer::modes {

RACER_COMPONENT(BestRecordEntry);

void BestRecordEntry::Setup(const pb::BestRecord& record, const std::string& prefix) {
  if (prefixText && !prefix.empty()) prefixText->SetText(prefix + ": ");
  // A time of 0 counts as no record, and Setup then ends before it reads the time or the athlete.
  const bool isThere = record.mintime() != 0;
  content->SetActive(isThere);
  emptyContent->SetActive(!isThere);
  if (!isThere) return;
  timeText->SetText(core::GameUtils::TimeFormatToSeconds(record.mintime()));
  headView->SetActive(record.modelid() > 0);
  head->SetIcon(social::AvatarUtil::GetAthleteAvatarPath(record.modelid()));
}

}  // namespace racer::modes
