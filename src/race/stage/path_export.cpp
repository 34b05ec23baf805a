#include "race/stage/path_export.h"

#include "engine/data/asset_files.h"
#include "engine/data/files.h"
#include "engine/data/json.h"
#include "race/stage/path_creator.h"
#include "race/stage/path_fitter_tool.h"

namespace racer::race {

RACER_COMPONENT(PathExport);

PathCreator& PathExport::GetPathCreator() const {
  PathCreator* creator = GetComponent<PathCreator>();
  if (!creator) throw engine::MissingObject();
  return *creator;
}

void PathExport::CalPoints(float spacing) {
  const PathCreator& creator = GetPathCreator();
  IsClosed = creator.GetBezierPath().isClosed;
  PathExportDataSet = ExportPath(creator.GetPath(), IsClosed, spacing);
  const engine::Transform& transform = creator.GetTransform();
  for (PathExportData& point : PathExportDataSet.ExportPoints) {
    point.position = NumberFormat(transform.ToWorld(point.position));
    const auto& [x, y, z, w] = point.quaternion;
    const engine::Quaternion turned = transform.GetRotation() * engine::Quaternion(w, x, y, z);
    point.quaternion = {turned.x, turned.y, turned.z, turned.w};
  }
  if (fitterOnCal) PathFitter();
}

void PathExport::PathFitter() {
  for (PathExportData& point : PathExportDataSet.ExportPoints) {
    point.position = NumberFormat(PathFitterTool::FitterToGround(fitterLayerName, point.position));
  }
}

void PathExport::SavePoints(const std::string& name) {
  const std::filesystem::path file = name + ".json";
  if (name.empty() || file != file.filename()) return;
  engine::WriteFile(engine::GetAssetsFolder() / "tracks" / "points" / file,
                    engine::WriteJson(PathExportDataSet));
}

}  // namespace racer::race
