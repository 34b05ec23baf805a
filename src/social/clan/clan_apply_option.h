#pragma once

#include "engine/text/text.h"
#include "ui/widgets/editor_option.h"

namespace racer::social {

// A rule for joining a clan, in a list of options. Not used yet. Template: "clan/apply_option".
class ClanApplyOption : public ui::InternalEditorOption {
 public:
  void Setup(int id) override;

 private:
  engine::Ref<engine::Text> sortTypeText;

  BOOST_DESCRIBE_CLASS(ClanApplyOption, (InternalEditorOption), (), (), (sortTypeText))
};

}  // namespace racer::social
