#pragma once

#include "engine/render/mesh.h"
#include "engine/scene/scene_object.h"
#include "race/track/path_export_data.h"
#include "race/units/game_core_setting.h"

namespace racer::race {

class PathCreator;

// Stands beside a PathCreator and measures its track in even steps, on the ground.
class PathExport : public engine::Component {
 public:
  float meterBetweenPoints = 1;
  bool fitterOnCal = true;
  int fitterLayerName = GameCoreSetting::TileMapLayer;

  void CalPoints() { CalPoints(meterBetweenPoints); }
  void CalPoints(float spacing);
  // Drops the measured points onto the ground.
  void PathFitter();
  // For those who draw maps: the points as JSON beside the tracks. Nothing is written for a name
  // that is no plain file name.
  void SavePoints(const std::string& name);

  // The same for their eyes: a line through the points, and a mark at each in the colour of its
  // stretch.
  engine::MeshData DrawExportPoints() const;
  engine::Color drawExportLineColor{1, 0, 0, 1};
  float drawExportPointRadius = 1;

  bool IsClosed = false;
  race::PathExportDataSet PathExportDataSet;
  const std::vector<PathExportData>& GetExportPoints() const {
    return PathExportDataSet.ExportPoints;
  }
  PathCreator& GetPathCreator() const;

 private:
  BOOST_DESCRIBE_CLASS(PathExport, (Component),
                       (meterBetweenPoints, fitterOnCal, fitterLayerName, drawExportLineColor,
                        drawExportPointRadius),
                       (), ())
};

}  // namespace racer::race
