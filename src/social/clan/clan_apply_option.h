#pragma once

#include "engine/text/text.h"
#include "ui/widgets/editor_option.h"

namespace racer::social {

// Who may join a clan, as one option among others; the template is "clan/apply_option".
class ClanApplyOption : public ui::InternalEditorOption {
 public:
  void Setup(int id) override;

 private:
  engine::Ref<engine::Text> sortTypeText;

  BOOST_DESCRIBE_CLASS(ClanApplyOption, (InternalEditorOption), (), (), (sortTypeText))
};

}  // namespace racer::social
