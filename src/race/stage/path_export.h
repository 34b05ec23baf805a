#pragma once

#include "engine/render/mesh.h"
#include "engine/scene/scene_object.h"
#include "race/track/path_export_data.h"
#include "race/units/game_core_setting.h"

namespace racer::race {

class PathCreator;

// Samples the PathCreator's track at even distances, on the ground.
class PathExport : public engine::Component {
 public:
  float meterBetweenPoints = 1;
  bool fitterOnCal = true;
  int fitterLayerName = GameCoreSetting::TileMapLayer;

  void CalPoints() { CalPoints(meterBetweenPoints); }
  void CalPoints(float spacing);
  // Projects the sampled points onto the ground.
  void PathFitter();
  // For map designers: saves the points as JSON in assets/tracks/points. Does nothing if the name
  // is not a plain file name.
  void SavePoints(const std::string& name);

  // For map designers: a mesh of a line through the points, with a mark at each point in the color
  // of its track type.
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
