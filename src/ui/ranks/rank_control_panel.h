#pragma once

#include <algorithm>
#include <vector>

#include "core/events/event_bus.h"
#include "core/events/launch_events.h"
#include "engine/base/ordered_map.h"
#include "net/ws/pb.h"
#include "ui/ranks/rank_list.h"

namespace racer::ui {

// A ranking that loads page by page: pulling the list beyond its end requests the next page. Each
// ranking derives from this class, implements RequestPage and adds the pages that arrive:
//
//   void OnPage(const pb::PvpRankResp& page) {
//     if (page.list().empty() || !IsExpected(page.page())) return;
//     HandPage(page.page(), page.pagecount(), page.list());
//     ShowRows();
//   }
//
// A page that was lost with the connection is requested again.
template <class T>
class RankControlPanel : public engine::Component {
 public:
  bool CouldGetNext() const { return Page <= MaxPage && IsExpected(Page); }
  // Does nothing if there is no next page.
  void GetNextPage() {
    if (!CouldGetNext()) return;
    if (asked == 0) core::Bus().Subscribe(engine::Bind<&RankControlPanel::OnStateReceived>(this));
    asked = Page;
    RequestPage(Page);
  }
  // Called when the list was pulled beyond its start (1) or end (-1).
  void RefreshSign(int sign) {
    if (sign == -1) GetNextPage();
  }
  void Clear() {
    Page = MaxPage = 1;
    loadedPages.clear();
    RankList.clear();
    ShowRows();
  }

 protected:
  virtual void RequestPage(std::int32_t page) = 0;

  // False for pages that are already listed, and for late answers to an earlier screen, which are
  // beyond the next page.
  bool IsExpected(std::int32_t page) const { return page <= Page && !loadedPages.contains(page); }
  bool HasAnyPage() const { return !loadedPages.empty(); }
  void HandPage(std::int32_t page, std::int32_t pageCount,
                const google::protobuf::RepeatedPtrField<T>& rows) {
    Page = std::max(Page, page) + 1;
    MaxPage = pageCount;
    loadedPages.insert(page);
    RankList.insert(RankList.end(), rows.begin(), rows.end());
  }
  void ShowRows() {
    osaPanel->SetItems(static_cast<int>(RankList.size()), [this](auto& row, int item) {
      row.template Require<RankOSAViewBase<T>>().Setup(RankList[item]);
    });
  }

  std::vector<T> RankList;  // all rows so far

 private:
  void OnStateReceived(const core::EventStateReceived&) {
    if (asked == Page) GetNextPage();
  }

  engine::Ref<RankOSAPanel> osaPanel;
  std::int32_t Page = 1, MaxPage = 1;  // the page to request next, and the last page
  std::int32_t asked = 0;              // the page requested last; 0: none yet
  engine::OrderedSet<std::int32_t> loadedPages;

  BOOST_DESCRIBE_CLASS(RankControlPanel, (Component), (RefreshSign), (), (osaPanel))
};

}  // namespace racer::ui
