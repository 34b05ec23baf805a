/*
 * Measures task progress from lifetime counters of the player's actions instead of counting for
 * each task. CountAction raises a counter and wakes Follow, which looks at each player every
 * second, restarts expired groups, recomputes unfinished tasks and pushes what changed. A login
 * step does the same work without pushes of its own. For recurring tasks, the counter's value at
 * the start is stored and subtracted. Claims turn finished tasks into rewards and may add
 * follow-up tasks, and a refresh swaps an unfinished task for another from the daily pool.
 */
#include "server/progression/tasks.h"

#include <algorithm>
#include <boost/json.hpp>
#include <limits>
#include <optional>

#include "engine/base/find_value.h"
#include "progression/tasks/task_data.h"
#include "proto/message_json.h"
#include "proto/task.pb.h"
#include "server/athletes.h"
#include "server/items.h"
#include "server/player_data.h"
#include "server/player_state.h"
#include "server/progression/modules.h"
#include "server/route.h"
#include "server/server_data.h"
#include "server/social/friends.h"
#include "server/social/groups.h"
#include "server/table.h"
#include "server/world.h"

// The players' tasks, their progress and their rewards.
namespace racer::server {

namespace json = boost::json;
using namespace server_api_params;
using economy::RewardStatus;
using progression::TaskGroupData;

namespace {

constexpr auto Change = Events::TaskChange;
constexpr std::size_t TasksADay = 6;

struct TaskRules {
  // An action that tasks can require.
  struct Kind {
    net::ModuleType module = net::ModuleType::None;  // must be unlocked; None: no condition
    // Boost.Describe sees only the members listed here, so a new field must be added to this list
    // too.
    BOOST_DESCRIBE_CLASS(Kind, (), (module), (), ())
  };
  struct Rule {
    TaskAction kind = TaskAction::race;
    int after = 0;  // the task that must be claimed first
    BOOST_DESCRIBE_CLASS(Rule, (), (kind, after), (), ())
  };
  // An action without an entry has no module condition, see ChooseDaily.
  std::map<TaskAction, Kind> kind;
  std::map<int, Rule> rule;  // by task
  BOOST_DESCRIBE_CLASS(TaskRules, (), (kind, rule), (), ())

  static const TaskRules& Get() { return GetServerRules<TaskRules, "tasks.json">(); }
};
// Throws std::out_of_range for a task without a rule, so each task that a player can hold needs an
// entry in the rules.
TaskAction GetKind(int taskId) { return TaskRules::Get().rule.at(taskId).kind; }

// The data holds a bare list, so this wraps it in an object whose field has the name that the
// message expects.
TaskGroupSync ReadTasks(const json::value& list) {
  TaskGroupSync tasks;
  ReadMessage("server/tasks.json", json::object{{"details", list}}, tasks);
  return tasks;
}

TaskSync& GetTasks(Player& player) { return GetPush(player, Events::TaskSync); }

// Copies the task, so the recorded change keeps its values when the caller modifies or replaces
// the task afterwards.
void AddChange(TaskChangeSync& changes, OpType type, const TaskItem& task) {
  TaskChangeDetail& detail = *changes.add_details();
  detail.set_optype(type);
  *detail.mutable_details() = task;
}

// Only Claim asks this. Tasks of a closed group still make progress and can be claimed once the
// module opens.
bool IsOpen(Player& player, int groupId) {
  switch (groupId) {
    case TaskGroupData::Daily:
      return IsModuleOpen(player, net::ModuleType::DailyTask);
    case TaskGroupData::Season:
      return IsModuleOpen(player, net::ModuleType::SeasonTask);
    default:
      return true;
  }
}

// The name is the key of the counter in "deeds", so renaming an action would separate players from
// their stored counts.
std::string GetName(TaskAction action) { return boost::describe::enum_to_string(action, ""); }

// Returns a value that is derived from the player's state, or nothing for actions that CountAction
// counts.
std::optional<std::int64_t> Measure(Player& player, TaskAction action) {
  // Has no default case, so compilers that check switches over enums can report a new action that
  // is missing here.
  switch (action) {
    case TaskAction::trophy:
      return GetPush(player, Events::PvPInfoSync).seasonmaxtrophy();
    case TaskAction::level:
      return GetPlayerLevel(player);
    case TaskAction::own:
      return std::ssize(GetModels(player));
    case TaskAction::friends:
      return std::ssize(GetFriends(player));
    case TaskAction::clan:
      return Group::FindOf(player, social::GroupType::Clan) ? 1 : 0;
    case TaskAction::race:
    case TaskAction::top3:
    case TaskAction::win:
    case TaskAction::levelup:
    case TaskAction::capture:
    case TaskAction::idle:
    case TaskAction::game:
    case TaskAction::visit:
    case TaskAction::like:
    case TaskAction::whistle:
    case TaskAction::item:
    case TaskAction::star:
    case TaskAction::dress:
    case TaskAction::arena:
    case TaskAction::event:
    case TaskAction::beat:
    case TaskAction::daily:
      return std::nullopt;
  }
  return std::nullopt;
}

// Returns how often the player has ever done this action. For values that are derived from the
// player's state, returns the highest value so far.
std::int64_t& GetActionCount(Player& player, TaskAction action) {
  std::int64_t& done = GetState<NumbersById>(player, "deeds")[GetName(action)];
  // Counted actions measure nothing, so their count stays as it is. Measured values never fall:
  // with 300 stored and 250 measured now, the result stays 300, and a player who leaves a clan
  // keeps the 1.
  done = std::max(Measure(player, action).value_or(0), done);
  return done;
}

// Returns, by task, how often the player had done the task's action when the task started. Only for
// recurring tasks. The others count everything since the player's first day.
std::map<int, std::int64_t>& GetStarts(Player& player) {
  return GetState<std::map<int, std::int64_t>>(player, "taskStarts");
}

// Makes the task count from now on. If the player has 40 wins at this moment, 40 is stored, and 43
// wins later mean a progress of 3.
void SetStart(Player& player, const TaskItem& task) {
  GetStarts(player)[task.taskid()] = GetActionCount(player, GetKind(task.taskid()));
}

// Returns whether the progress has changed.
bool UpdateProgress(Player& player, TaskItem& task) {
  const auto& starts = GetStarts(player);
  const std::int64_t done =
      GetActionCount(player, GetKind(task.taskid())) - engine::GetValue(starts, task.taskid());
  const std::int64_t before = task.curprog();
  // Stops at the target: 7 deeds for a task that wants 5 give 5, which also makes the comparison
  // below work.
  task.set_curprog(std::min(done, task.prog()));
  const bool isDone = task.curprog() == task.prog();
  // Overwrites any status, so this must not run on a claimed task, which would become claimable
  // again.
  task.set_status(static_cast<int>(isDone ? RewardStatus::CanClaim : RewardStatus::Locked));
  return task.curprog() != before;
}

// Returns the daily tasks that the player can do and that are not in the group yet, in random
// order.
std::vector<TaskItem> ChooseDaily(Player& player, const TaskGroupSync& group) {
  // Parsed on first use and then shared by all players, so tasks are copied out of it.
  static const TaskGroupSync pool = ReadTasks(GetServerData<"tasks.json", "dailyPool">());
  std::vector<TaskItem> choice;
  for (const TaskItem& task : pool.details()) {
    const auto& kinds = TaskRules::Get().kind;
    const auto* const kind = engine::FindValue(kinds, GetKind(task.taskid()));
    const auto module = kind ? kind->module : net::ModuleType::None;
    // Claimed tasks count as listed too, so a refresh can't bring back one that the player has
    // already done in this period.
    const bool isListed = std::ranges::count(group.details(), task.taskid(), &TaskItem::taskid) > 0;
    if (!isListed && (module == net::ModuleType::None || IsModuleOpen(player, module)))
      choice.push_back(task);
  }
  auto& random = player.GetWorld().random;
  // Shuffles from the back: of 4 tasks, slot 3 swaps with one of 0 to 3, then slot 2 with one of 0
  // to 2, and so on. Range must leave out its upper bound here, because choice[n] is past the end
  // in the first round.
  for (int n = static_cast<int>(choice.size()); n > 1; --n) {
    std::swap(choice[n - 1], choice[random.Range(0, n)]);
  }
  return choice;
}

// Restarts groups that have expired, or that are in the future because the clock was set back.
// Returns their ids.
std::vector<int> Renew(Player& player, TaskSync& tasks, bool isFirst) {
  std::vector<int> renewed;
  for (TaskGroupSync& group : *tasks.mutable_items()) {
    const std::int64_t now = Timers::Now();
    // An end time of 0 marks a group that never expires.
    const bool isOver = group.endtime() > 0 && (group.endtime() <= now || group.starttime() > now);
    if (!isOver && !isFirst) continue;
    for (const TaskGroupSync& beginning : GetInitialPush(Events::TaskSync).items()) {
      if (beginning.taskgroupid() == group.taskgroupid()) group = TaskGroupSync(beginning);
    }
    if (group.taskgroupid() == TaskGroupData::Daily) {
      // Must come before ChooseDaily, which leaves out the tasks that are still in the group.
      group.clear_details();
      for (const TaskItem& task : ChooseDaily(player, group)) {
        // The group gets fewer tasks if the pool offers fewer that the player can do.
        if (group.details().size() < static_cast<int>(TasksADay)) *group.add_details() = task;
      }
    }
    // With isFirst alone, no starts are stored, so the tasks count everything the player has done
    // so far.
    if (isOver) {
      for (const TaskItem& task : group.details()) SetStart(player, task);
    }
    renewed.push_back(group.taskgroupid());
  }
  return renewed;
}

// Updates the progress of all tasks and returns the changes.
TaskChangeSync UpdateAll(Player& player, TaskSync& tasks) {
  TaskChangeSync changes;
  for (TaskGroupSync& group : *tasks.mutable_items()) {
    for (TaskItem& task : *group.mutable_details()) {
      // Finished and claimed tasks are skipped, so they keep their status until their group
      // restarts.
      if (task.status() == 0 && UpdateProgress(player, task)) AddChange(changes, Update, task);
    }
  }
  return changes;
}

// Runs before the tasks are pushed.
const LoginStep arrive(
    -1, +[](Player& player) {
      const bool isFirst = StoreInitialState(player, Events::TaskSync);
      TaskSync& tasks = GetTasks(player);
      // The results of both calls are dropped, because the full task list is pushed after this
      // step.
      Renew(player, tasks, isFirst);
      UpdateAll(player, tasks);
    });

void Follow(Player& player) {
  if (Timers::Now() < player.tasksRestUntil) return;
  TaskSync& tasks = GetTasks(player);
  // A restarted group is sent whole, since its list of tasks may be entirely different. The
  // progress changes follow separately.
  for (const int groupId : Renew(player, tasks, false)) {
    for (const TaskGroupSync& group : tasks.items()) {
      if (group.taskgroupid() == groupId) player.Push(Events::TaskGroupRefresh, group);
    }
  }
  const TaskChangeSync changes = UpdateAll(player, tasks);
  if (!changes.details().empty()) player.Push(Change, changes);
  // Rests until the earliest end of a group: with ends at 500 and 900, until 500. Without timed
  // groups it rests indefinitely. CountAction sets the field back to 0 when there is something to
  // check.
  player.tasksRestUntil = std::numeric_limits<std::int64_t>::max();
  for (const TaskGroupSync& group : tasks.items()) {
    if (group.endtime() > 0)
      player.tasksRestUntil = std::min(player.tasksRestUntil, group.endtime());
  }
}
const StartStep follow(+[](World& world) { world.players.Every(1, &Follow); });

// Adds the tasks that become available when this task is claimed. Their progress includes what the
// player has done before.
void AddSuccessors(Player& player, TaskGroupSync& group, int taskId) {
  static const TaskGroupSync all = ReadTasks(GetServerData<"tasks.json", "more">());
  // Iterates over copies, because UpdateProgress writes to the task and the list is shared by all
  // players.
  for (TaskItem task : all.details()) {
    if (TaskRules::Get().rule.at(task.taskid()).after != taskId) continue;
    // May finish the task at once if the player's earlier deeds suffice. Claim can then take it in
    // the same pass.
    UpdateProgress(player, task);
    *group.add_details() = task;
  }
}

// Claims the task with this id, or all tasks of the group for 0.
void Claim(Player& player, EventName event, int groupId, int taskId) {
  TaskSync& tasks = GetTasks(player);
  TaskChangeSync changes;
  Rewards rewards;
  int claimed = 0;
  for (TaskGroupSync& group : *tasks.mutable_items()) {
    if (group.taskgroupid() != groupId || !IsOpen(player, groupId)) continue;
    // Separates the tasks that the player's game already has from those that this claim adds.
    const int known = group.details_size();
    for (int i = 0; i < group.details_size(); ++i) {  // includes the tasks that the loop adds
      TaskItem& task = *group.mutable_details(i);
      if (task.status() != static_cast<int>(RewardStatus::CanClaim)) continue;
      if (taskId && task.taskid() != taskId) continue;
      task.set_status(static_cast<int>(RewardStatus::Claimed));
      // Added tasks are left out here and reported once below, in their final state. With 3 known
      // tasks, a successor at index 3 that is claimed right away goes out as a single Add with the
      // status Claimed.
      if (i < known) AddChange(changes, Update, task);
      for (const Reward& reward : task.rewards()) {
        AddReward(rewards, reward.itemid(), reward.itemcnt());
      }
      ++claimed;
      // Comes last in the loop, because it appends to the list that task refers into.
      AddSuccessors(player, group, task.taskid());
    }
    for (int i = known; i < group.details_size(); ++i) AddChange(changes, Add, group.details(i));
  }
  // Nothing has been changed at this point if no task matched, was claimable and belonged to an
  // open group.
  if (claimed == 0) return player.Refuse(event, NotPossible);
  player.Push(Change, changes);
  Grant(player, rewards, net::ItemChangeType::TaskClaim);
  // Claimed daily tasks are themselves a deed that other tasks can require.
  if (groupId == TaskGroupData::Daily) CountAction(player, TaskAction::daily, claimed);
}

const Route claim(
    Events::TaskClaim, +[](Player& player, const TaskClaimReq& request) {
      // Claim takes 0 as all tasks, so a request for a single task must not pass it on.
      if (request.taskid() == 0) return player.Refuse(Events::TaskClaim, NotPossible);
      Claim(player, Events::TaskClaim, request.taskgroupid(), request.taskid());
    });
const Route claimAll(
    Events::TaskClaimAll, +[](Player& player, const TaskMultiClaimReq& request) {
      Claim(player, Events::TaskClaimAll, request.taskgroupid(), 0);
    });

// Replaces an unfinished daily task with another one.
void Refresh(Player& player, const TaskRefreshReq& request) {
  TaskSync& tasks = GetTasks(player);
  for (TaskGroupSync& group : *tasks.mutable_items()) {
    if (group.taskgroupid() != request.taskgroupid() || group.leftrefreshcnt() <= 0) continue;
    auto& list = *group.mutable_details();
    const auto old = std::ranges::find_if(list, [&](const TaskItem& task) {
      // Finished or claimed tasks can't be swapped, which keeps their rewards from being lost or
      // earned anew.
      return task.taskid() == request.taskid() && task.status() == 0;
    });
    const std::vector<TaskItem> choice = ChooseDaily(player, group);
    // Leads to the refusal below without using up a refresh.
    if (old == list.end() || choice.empty()) break;
    TaskChangeSync changes;
    // Recorded before the old task is overwritten in place.
    AddChange(changes, Delete, *old);
    *old = choice.front();
    // Earlier deeds don't count for the replacement, unlike for the tasks from AddSuccessors.
    SetStart(player, *old);
    AddChange(changes, Add, *old);
    group.set_leftrefreshcnt(group.leftrefreshcnt() - 1);
    TaskRefreshResp left;
    left.set_taskgroupid(group.taskgroupid());
    left.set_leftrefreshcnt(group.leftrefreshcnt());
    player.Push(Change, changes);
    return player.Push(Events::TaskRefresh, left);
  }
  player.Refuse(Events::TaskRefresh, NotPossible);
}
const Route refresh(Events::TaskRefresh, &Refresh);

}  // namespace

void CountAction(Player& player, TaskAction action, std::int64_t count) {
  if (count <= 0 || player.IsScripted()) return;
  // Fits counted actions only. For a measured one such as level, the addition would remain on top
  // of the real value, because GetActionCount keeps the maximum.
  GetActionCount(player, action) += count;
  // Makes the next Follow do a full check. Many counts within a second thus cost one update.
  player.tasksRestUntil = 0;
}

void CountActionTo(Player& player, TaskAction action, const Player& other) {
  // Integer division gives one number for the whole day.
  const std::int64_t today = Timers::Now() / Day;
  NumbersById& days = GetState<NumbersById>(player, GetName(action) + "s");
  // Entries of other days go first, so the same player counts again today and the stored map stays
  // small.
  std::erase_if(days, [&](const auto& entry) { return entry.second != today; });
  // The insertion fails if the other player is already in the map. Visiting A twice and B once in
  // a day counts 2.
  if (days.emplace(other.GetUserId(), today).second) CountAction(player, action);
}

}  // namespace racer::server
