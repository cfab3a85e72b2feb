#pragma once

#include <functional>
#include <map>
#include <optional>
#include <string>

#include "games/quillnap/logic/room/EggSim.h"
#include "games/quillnap/session/EggRequests.h"
#include "games/quillnap/session/farm/FarmMail.h"

namespace Zuvo::Games::Quillnap
{

class EggRoom;

/// Brings the farms of a room's players and takes them back. A farm that can't be had, or that breaks the rules, is never
/// written over: its player gets a fresh one for this visit, which is not kept.
class FarmKeeper
{
public:
    static constexpr double SaveDebounce = 3.0;     ///< Seconds from a change to its save.
    static constexpr double SaveEvery = 30.0;       ///< Changed or not.
    static constexpr double CloseSeconds = 25.0;    ///< A closing room waits no longer for its last saves.
    static constexpr double LeaveSeconds = 6.0;     ///< Nor does a player who leaves: their next room gives them 8 s to enter.

    /// What a keeper needs of its room.
    struct Surroundings
    {
        FarmBackend Backend;
        std::function<double()> Now;                                            ///< Seconds.
        std::function<void(const std::string& userId, EggMessage message)> Tell;
        std::function<void(const std::string& userId)> Evict;                   ///< Another room has their farm.
        std::function<void(double utc)> TakeClock;                              ///< The backend's, in seconds since 1970.
    };
    FarmKeeper(Logic::EggSim& sim, Surroundings room) : _sim(sim), _room(std::move(room)) {}
    explicit FarmKeeper(EggRoom& room);

    // Players come and go
    /// Somebody has a seat, or is back: loads their farm unless it is here.
    void Expect(const std::string& userId);
    /// The farm to join with; none while it loads.
    std::optional<Logic::FarmState> Ready(const std::string& userId) const;
    /// They have joined with it.
    void Attached(const std::string& userId);
    void Save(const std::string& userId, const char* why);
    /// An egg went from one farm to the other: both are saved at once, or neither.
    void SaveTheft(const std::string& thief, const std::string& owner);
    /// Takes a last look at the farm; null for a player who never joined.
    void Release(const std::string& userId, const Logic::FarmState* farm, const char* why);
    /// From now on nothing of this visit is kept. False when nothing was kept before.
    bool MakeTemporary(const std::string& userId);

    bool IsLoading(const std::string& userId) const;
    bool IsTemporary(const std::string& userId) const;
    bool IsElsewhere(const std::string& userId) const;

    // Each step
    /// Takes what the backend has answered.
    void FinishLoads();
    /// Eggs change hands only between farms that are saved.
    void SyncSaving();
    void ScheduleSaves();

    /// Waits until the farm of somebody who was released is with the backend, at most `LeaveSeconds`.
    Task<> Saved(std::string userId) const;
    /// Saves everybody. Waits until all is through.
    Task<> Close();

    struct Counts
    {
        int Loads = 0, Upgraded = 0, Temporary = 0;
        int Saves = 0, SaveFailures = 0, Conflicts = 0;
        int RefusedSaves = 0;    ///< Farms that broke the rules.
    };
    Counts Totals;

private:
    struct Slot
    {
        FarmMail Mail;
        bool Loaded = false;                      ///< Or given a fresh one.
        bool Kept = false;                        ///< It may be saved.
        bool Cheated = false;
        bool Playing = false;                      ///< The simulation has it.
        std::optional<Logic::FarmState> Farm{};    ///< Until then.
        std::optional<double> DueAt{};             ///< When to save a change.
        double QueuedAt = 0.0;                     ///< The last save.

        void Forget()
        {
            Loaded = Kept = Playing = false;
            Farm.reset();
            DueAt.reset();
        }
    };

    Slot& SlotOf(const std::string& userId);
    const Slot* Find(const std::string& userId) const;
    static bool IsSaving(const Slot* slot) { return slot && slot->Playing && slot->Kept && !slot->Mail.IsElsewhere(); }
    void Take(const std::string& userId, Slot& slot, const FarmMail::Answer& answer);
    std::optional<Logic::FarmState> Read(const std::string& userId, const FarmMail::Answer& answer);
    void TakeResults(const std::string& userId, Slot& slot);
    void Queue(const std::string& userId, Slot& slot, const Logic::FarmState& farm, const char* why);
    void SendThefts();
    void Reload(const std::string& userId, Slot& slot);

    Logic::EggSim& _sim;
    Surroundings _room;
    std::map<std::string, Slot> _slots;    ///< By user id. They stay: a save may still be on its way when its player is gone.
};

}
