#pragma once

namespace racer::race {

class SoldierRunBase;

// Dresses a model as its BigAnimalData says: skin and fashion items.
class DressUpHandler {
 public:
  explicit DressUpHandler(SoldierRunBase& runBase) : RunBase(runBase) {}

  // After the data was changed.
  void RefreshDressUp();
  void ClearDressUp();

 private:
  SoldierRunBase& RunBase;
};

}  // namespace racer::race
