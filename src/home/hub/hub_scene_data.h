#pragma once

#include <vector>

#include "home/hub/hub_data.h"

namespace racer::home {

// Read access to the home that the room shows, the player's own home or another player's.
class HubSceneDataFetcher {
 public:
  explicit HubSceneDataFetcher(std::shared_ptr<home::HubData> hubData)
      : HubData(std::move(hubData)) {}
  virtual ~HubSceneDataFetcher() = default;

  const std::shared_ptr<home::HubData> HubData;

  // Returns null if the home's owner has no such athlete.
  virtual std::shared_ptr<roster::AthleteInfo> GetAthleteInfo(std::int32_t athId) const = 0;
  virtual bool InteractUnlocked(std::int32_t interactId) const = 0;

  // Whether the athlete exists and can be shown.
  bool AthleteValid(std::int32_t athId) const;
  std::vector<std::shared_ptr<roster::AthleteInfo>> GetAllAthleteInfo() const;
  std::int32_t GetRandomAthlete() const;  // 0 if no athlete lives there
  // Removes athletes that cannot be shown, also from the furniture that they play on. The server is
  // not notified.
  void ClearInvalidData();
};

// The player's own home.
class HubSceneDataFetcherUser : public HubSceneDataFetcher {
 public:
  using HubSceneDataFetcher::HubSceneDataFetcher;
  std::shared_ptr<roster::AthleteInfo> GetAthleteInfo(std::int32_t athId) const override;
  bool InteractUnlocked(std::int32_t interactId) const override;
};

// Another player's home. Its gift boxes are hidden.
class HubSceneDataFetcherGuest : public HubSceneDataFetcher {
 public:
  explicit HubSceneDataFetcherGuest(const std::shared_ptr<home::HubData>& hubData)
      : HubSceneDataFetcher(hubData),
        HubDataGuest(std::dynamic_pointer_cast<home::HubDataGuest>(hubData)) {}
  std::shared_ptr<roster::AthleteInfo> GetAthleteInfo(std::int32_t athId) const override;
  bool InteractUnlocked(std::int32_t interactId) const override;

 private:
  const std::shared_ptr<home::HubDataGuest> HubDataGuest;
};

// Receives the player's changes to the home that the room shows. This base class ignores them. It
// is used for visits to other players' homes.
class HubSceneDataWriter {
 public:
  virtual ~HubSceneDataWriter() = default;
  virtual void RecordAthletePlayState(std::int32_t) {}
  virtual void RecordInteractState(std::int32_t) {}
  virtual void RecordInteractPos(std::int32_t) {}
};

// Saves the changes to the player's own home.
class HubSceneDataWriterUser : public HubSceneDataWriter {
 public:
  explicit HubSceneDataWriterUser(std::shared_ptr<home::HubData> hubData)
      : HubData(std::move(hubData)) {}
  void RecordAthletePlayState(std::int32_t athId) override;
  void RecordInteractState(std::int32_t interactId) override;
  void RecordInteractPos(std::int32_t interactId) override;

 private:
  const std::shared_ptr<home::HubData> HubData;
};

}  // namespace racer::home
