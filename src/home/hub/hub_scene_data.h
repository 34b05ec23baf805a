#pragma once

#include <vector>

#include "home/hub/hub_data.h"

namespace racer::home {

// What the room asks about the home that it shows, whosever it is.
class HubSceneDataFetcher {
 public:
  explicit HubSceneDataFetcher(std::shared_ptr<home::HubData> hubData)
      : HubData(std::move(hubData)) {}
  virtual ~HubSceneDataFetcher() = default;

  const std::shared_ptr<home::HubData> HubData;

  // Null when the home's owner has no such athlete.
  virtual std::shared_ptr<roster::AthleteInfo> GetAthleteInfo(std::int32_t athId) const = 0;
  virtual bool InteractUnlocked(std::int32_t interactId) const = 0;

  // It can be shown.
  bool AthleteValid(std::int32_t athId) const;
  std::vector<std::shared_ptr<roster::AthleteInfo>> GetAllAthleteInfo() const;
  std::int32_t GetRandomAthlete() const;  // 0 when nobody lives there
  // Forgets who cannot be shown, and what they played on; the server is not told.
  void ClearInvalidData();
};

// The player's own home.
class HubSceneDataFetcherUser : public HubSceneDataFetcher {
 public:
  using HubSceneDataFetcher::HubSceneDataFetcher;
  std::shared_ptr<roster::AthleteInfo> GetAthleteInfo(std::int32_t athId) const override;
  bool InteractUnlocked(std::int32_t interactId) const override;
};

// Another player's. The box with his gifts does not show.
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

// Hears what the player has changed in the home's record. In a home that he visits, nobody else
// does.
class HubSceneDataWriter {
 public:
  virtual ~HubSceneDataWriter() = default;
  virtual void RecordAthletePlayState(std::int32_t) {}
  virtual void RecordInteractState(std::int32_t) {}
  virtual void RecordInteractPos(std::int32_t) {}
};

// Tells the server about the player's own home.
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
