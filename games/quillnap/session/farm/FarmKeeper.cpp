/*
 * Keeps one slot for each user, through which a farm is loaded, handed to the simulation, and
 * saved again. `Expect` starts a load and `FinishLoads` takes its answer; the farm then goes
 * straight to a player who is already in the simulation, or waits in the slot for `Ready` and
 * `Attached`. Changes mark a player dirty, `ScheduleSaves` gathers them into saves, and the
 * results of those come back through `FinishLoads`. A farm that couldn't be read is replaced by a
 * fresh one for the visit, with `Kept` false.
 */
#include "games/quillnap/session/farm/FarmKeeper.h"

#include <fmt/format.h>

#include "engine/world/Tasks.h"
#include "games/quillnap/logic/farm/FarmJson.h"
#include "games/quillnap/logic/farm/FarmRules.h"
#include "games/quillnap/session/farm/FarmLine.h"
#include "platform/core/Log.h"

namespace Zuvo::Games::Quillnap
{

using namespace Platform;
using namespace Logic;

namespace
{

/// Eggs laid while the backend's clock ran ahead would block their incubators until that day. None waits longer than the slowest kind.
void LimitWaits(FarmState& farm, double utc)
{
    // Only ever brings a moment forward: an egg due a year after `utc` becomes due
    // `SecretHatchSeconds` after it, and one due sooner stays as it is.
    for (EggRecord& egg : farm.Eggs)
        egg.Ready = std::min(egg.Ready, static_cast<int64_t>(utc + Economy::SecretHatchSeconds));
}

}

FarmKeeper::Slot& FarmKeeper::SlotOf(const std::string& userId)
{
    // An existing slot is left untouched; the new one passed in is then simply dropped.
    return _slots.try_emplace(userId, Slot{FarmMail(userId, _room.Backend)}).first->second;
}

const FarmKeeper::Slot* FarmKeeper::Find(const std::string& userId) const
{
    const auto slot = _slots.find(userId);
    return slot == _slots.end() ? nullptr : &slot->second;
}

bool FarmKeeper::IsLoading(const std::string& userId) const
{
    const Slot* slot = Find(userId);
    return slot && slot->Mail.IsLoading();
}
bool FarmKeeper::IsTemporary(const std::string& userId) const
{
    const Slot* slot = Find(userId);
    // False while nothing is loaded yet, since until then it isn't known whether the visit will be
    // kept.
    return slot && slot->Loaded && !slot->Kept;
}
bool FarmKeeper::IsElsewhere(const std::string& userId) const
{
    const Slot* slot = Find(userId);
    return slot && slot->Mail.IsElsewhere();
}

// Players come and go

void FarmKeeper::Expect(const std::string& userId)
{
    Slot& slot = SlotOf(userId);
    if (slot.Mail.IsLoading())
        return;
    // Asked before `Loaded`, because a slot whose farm moved to another room may still count as
    // loaded and would then keep its outdated copy.
    if (slot.Mail.IsElsewhere())
        Reload(userId, slot);
    else if (!slot.Loaded)
        slot.Mail.Load();
}

void FarmKeeper::Reload(const std::string& userId, Slot& slot)
{
    slot.Forget();
    if (SimPlayer* p = _sim.Find(userId))
        _sim.BeginReload(*p);
    Log::Info("[quillnap] farm of " + Log::Short(userId) + " is out of date here: loading it afresh.");
    slot.Mail.Load();
}

std::optional<FarmState> FarmKeeper::Ready(const std::string& userId) const
{
    const Slot* slot = Find(userId);
    return slot ? slot->Farm : std::nullopt;
}

void FarmKeeper::Attached(const std::string& userId)
{
    Slot& slot = SlotOf(userId);
    // Somebody who enters before the load is through is not `Playing`, so `Save` and `Release`
    // can't write a farm over the saved one that has yet to arrive. `Take` calls this again once
    // it is there.
    slot.Playing = slot.Loaded;
    // The simulation has its own copy from here on, and saves are written from that one.
    slot.Farm.reset();
    slot.QueuedAt = _room.Now();
}

void FarmKeeper::Release(const std::string& userId, const FarmState* farm, const char* why)
{
    Slot& slot = SlotOf(userId);
    // Queued before `Forget`, as the save depends on what the slot still holds. The slot itself
    // stays in the map, so `Saved` can go on asking its mail.
    if (farm && slot.Playing)
        Queue(userId, slot, *farm, why);
    slot.Mail.StopLoading();
    slot.Forget();
    slot.Cheated = false;
}

bool FarmKeeper::MakeTemporary(const std::string& userId)
{
    Slot& slot = SlotOf(userId);
    if (slot.Cheated || IsTemporary(userId))
        return false;
    // Remembered apart from `Kept`, so that a load still under way ends as temporary as well.
    slot.Cheated = true;
    slot.Kept = false;
    SyncSaving();
    return true;
}

// Loading

void FarmKeeper::FinishLoads()
{
    for (auto& [userId, slot] : _slots)
    {
        TakeResults(userId, slot);
        if (const auto answer = slot.Mail.TakeAnswer())
            Take(userId, slot, *answer);
    }
}

void FarmKeeper::Take(const std::string& userId, Slot& slot, const FarmMail::Answer& answer)
{
    std::optional<FarmState> saved = Read(userId, answer);
    slot.Loaded = true;
    // Must be worked out before the next line moves the farm away. After cheating the saved farm
    // is still played, but not kept; without a readable one a fresh farm takes its place.
    slot.Kept = saved && !slot.Cheated;
    slot.Farm = saved ? *std::move(saved) : FarmState::Fresh();
    ++(slot.Kept ? Totals.Loads : Totals.Temporary);
    Log::Info(FarmLine(userId, *slot.Farm, slot.Kept));
    if (SimPlayer* p = _sim.Find(userId))
    {
        // Attached first, since `Attached` empties `slot.Farm`.
        _sim.AttachFarm(*p, *slot.Farm);
        Attached(userId);
    }
    _room.Tell(userId, slot.Kept ? EggMessage::FarmLoaded : EggMessage::FarmTemporary);
}

std::optional<FarmState> FarmKeeper::Read(const std::string& userId, const FarmMail::Answer& answer)
{
    if (!answer)
        return std::nullopt;
    const Json* const state = answer->if_contains("state");
    const Json save = state ? *state : Json();
    FarmJson::Reading reading = FarmJson::Read(save);
    if (const Json* clock = answer->if_contains("readyBase"); clock && clock->is_number())
    {
        const double utc = clock->to_number<double>();
        _room.TakeClock(utc);
        // Judged by the backend's clock that came with this answer, not by the room's.
        if (reading.Farm)
            LimitWaits(*reading.Farm, utc);
    }
    if (!reading.Farm)
        Log::Error(fmt::format("[quillnap] the saved farm of {} breaks the rules ({}): this visit plays a fresh farm that is never saved.",
                               Log::Short(userId), reading.Fault));
    else if (FarmJson::VersionOf(save) < FarmRules::Version)
        ++Totals.Upgraded;
    return std::move(reading.Farm);
}

// Saving

void FarmKeeper::Save(const std::string& userId, const char* why)
{
    SimPlayer* const p = _sim.Find(userId);
    Slot& slot = SlotOf(userId);
    if (!p || !slot.Playing)
        return;
    // Cleared because this save carries the change; otherwise `ScheduleSaves` would set a second
    // one for it.
    p->Dirty = false;
    Queue(userId, slot, p->Farm, why);
}

void FarmKeeper::SaveTheft(const std::string& thief, const std::string& owner)
{
    // Bound before either save is queued, as `SendThefts` picks out only bound mails. Both slots
    // are referred to at once while the second may still be inserted, so `_slots` must be a
    // container whose references survive that.
    FarmMail::Bind(SlotOf(thief).Mail, SlotOf(owner).Mail);
    for (const std::string& userId : {thief, owner})
        Save(userId, "theft");
}

void FarmKeeper::SendThefts()
{
    std::vector<FarmMail*> bound;
    for (auto& [userId, slot] : _slots)
        if (slot.Mail.IsBound())
            bound.push_back(&slot.Mail);
    FarmMail::SendTogether(bound);
}

void FarmKeeper::Queue(const std::string& userId, Slot& slot, const FarmState& farm, const char* why)
{
    // Cleared even if the save is then refused or not wanted. A refused farm is tried again after
    // its next change or at the regular turn, not at every step.
    slot.DueAt.reset();
    slot.QueuedAt = _room.Now();
    if (!IsSaving(&slot))
        return;
    // The last check before the mail: a farm that breaks the rules is not handed over, whoever
    // asked for the save.
    if (const std::string_view fault = FarmRules::Validate(farm); !fault.empty())
    {
        ++Totals.RefusedSaves;
        return Log::Error(fmt::format("[quillnap] farm of {} not saved ({}): its {} is out of bounds.", Log::Short(userId), why, fault));
    }
    slot.Mail.Save(FarmJson::Write(farm), why);
}

void FarmKeeper::TakeResults(const std::string& userId, Slot& slot)
{
    for (const FarmMail::SaveResult result : slot.Mail.TakeResults())
        switch (result)
        {
        case FarmMail::SaveResult::Saved:
            ++Totals.Saves;
            break;
        case FarmMail::SaveResult::Failed:
            ++Totals.SaveFailures;
            _room.Tell(userId, EggMessage::SaveFailed);
            break;
        case FarmMail::SaveResult::Elsewhere:
            ++Totals.Conflicts;
            _room.Tell(userId, EggMessage::FarmElsewhere);
            _room.Evict(userId);
            break;
        case FarmMail::SaveResult::Undone:
            ++Totals.Conflicts;
            // Only somebody still playing has a farm here that needs to be replaced by the saved
            // one.
            if (slot.Playing)
                Reload(userId, slot);
            break;
        }
}

void FarmKeeper::SyncSaving()
{
    for (SimPlayer& p : _sim.Players)
        p.Unsaved = !IsSaving(Find(p.UserId));
}

void FarmKeeper::ScheduleSaves()
{
    const double now = _room.Now();
    for (SimPlayer& p : _sim.Players)
        if (std::exchange(p.Dirty, false))
            if (Slot& slot = SlotOf(p.UserId); !slot.DueAt)
                slot.DueAt = now + SaveDebounce;

    // `Save` looks its slot up again with `SlotOf`; as the entry exists, nothing is inserted while
    // the map is being walked.
    for (auto& [userId, slot] : _slots)
    {
        if (slot.Playing && slot.DueAt && now >= *slot.DueAt)
            Save(userId, "change");
        else if (now - slot.QueuedAt >= SaveEvery)
        {
            // Set here as well as in `Queue`, because `Save` returns early for those who aren't
            // playing, and their turn would otherwise come at every step.
            slot.QueuedAt = now;
            Save(userId, "every 30 s");
            slot.Mail.SendWaiting();
        }
    }
    SendThefts();
}

// Takes the id by value: the coroutine may outlast the caller's string, and the condition below
// refers to it. It also ends when `LeaveSeconds` are over, so its end doesn't prove that the farm
// was saved.
Task<> FarmKeeper::Saved(std::string userId) const
{
    const std::function<bool()> isThrough = [this, &userId]
    {
        const Slot* slot = Find(userId);
        return !slot || !slot->Mail.HasUnsaved();
    };
    co_await WaitUntil(isThrough, std::chrono::duration<double>(LeaveSeconds));
}

Task<> FarmKeeper::Close()
{
    for (auto& [userId, slot] : _slots)
    {
        Save(userId, "close");
        slot.Mail.SendWaiting();
    }
    const auto out = [this] { return std::ranges::count_if(_slots, [](const auto& entry) { return entry.second.Mail.IsSaving(); }); };
    const auto saving = out();
    // Thefts are offered again at each check, not just once, since bound saves go out through
    // `SendThefts`.
    const std::function<bool()> allThrough = [this, out] {
        SendThefts();
        return out() == 0;
    };
    if (!co_await WaitUntil(allThrough, std::chrono::duration<double>(CloseSeconds)))
        Log::Warn(fmt::format("[quillnap] {} farm save(s) still out after 25 s at close.", saving));
    // Takes in what came back during the wait, so that the totals and the players' messages
    // include the closing saves.
    for (auto& [userId, slot] : _slots)
        TakeResults(userId, slot);
}

}
