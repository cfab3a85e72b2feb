#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <set>
#include <string>
#include <vector>

#include "base/Task.h"
#include "engine/web/Json.h"

namespace Zuvo::Games::Quillnap
{

/// How farms reach the backend. All are empty in a room without one.
struct FarmBackend
{
    std::function<Task<JsonObject>(std::string userId)> Load;
    std::function<Task<JsonObject>(std::string userId, JsonObject farm)> Save;
    /// By user id: all of them are saved, or none.
    std::function<Task<JsonObject>(JsonObject farms)> SaveTogether;
};

/// One player's farm on its way between its room and the backend. One thing goes at a time, and what is to be saved goes out
/// before anything is loaded: so a player who comes back never gets a farm older than the one they left.
class FarmMail
{
public:
    enum class SaveResult
    {
        Saved,
        Failed,       ///< Kept and sent again, unless the backend refused it for good.
        Elsewhere,    ///< Another room has the farm now. Nothing more goes out until it is loaded again.
        Undone        ///< The farm at the other end of a theft is elsewhere. The backend's must be loaded again: there was no theft.
    };
    /// What a load has brought; nothing when it failed.
    using Answer = std::optional<JsonObject>;

    FarmMail(const std::string& userId, const FarmBackend& backend);

    /// Replaces one that still waits. `why` is for the log.
    void Save(JsonObject farm, const char* why);
    /// Tries again what could not be sent.
    void SendWaiting();
    /// An egg has gone between these farms: what is saved of them from now on waits for `SendTogether`.
    static void Bind(FarmMail& one, FarmMail& other);
    bool IsBound() const { return !_state->Bound.empty(); }
    /// Sends what the bound ones hold as one, once nothing of theirs is under way. They are free again then.
    static void SendTogether(const std::vector<FarmMail*>& bound);
    void Load();
    /// The player is gone. Asking on would take the farm away from the room that they play in now.
    void StopLoading();

    /// Until its answer has been taken.
    bool IsLoading() const { return _state->Wanted || _state->Loading || _state->Arrived; }
    bool IsSaving() const { return _state->Busy && !_state->Loading; }
    /// The backend lacks something.
    bool HasUnsaved() const { return _state->Next || IsSaving(); }
    bool IsElsewhere() const { return _state->Elsewhere; }

    /// Once for each load.
    std::optional<Answer> TakeAnswer() { return std::exchange(_state->Arrived, std::nullopt); }
    /// Results of the saves since the last call.
    std::vector<SaveResult> TakeResults() { return std::exchange(_state->Results, {}); }

private:
    struct Letter
    {
        JsonObject Farm;
        const char* Why;
    };
    /// Shared with the task, which may outlive the room.
    struct State
    {
        std::string UserId;
        FarmBackend Backend;
        std::optional<Letter> Next;
        bool Wanted = false;     ///< A load waits for what goes before it.
        bool Loading = false;    ///< Somebody waits for the answer to one.
        bool Busy = false;
        std::vector<std::weak_ptr<State>> Bound;    ///< To whom, since the last letter went out.
        bool Elsewhere = false;
        std::optional<Answer> Arrived;
        std::vector<SaveResult> Results;
    };

    static void Wake(const std::shared_ptr<State>& state);
    static Task<> Carry(std::shared_ptr<State> state);
    static Task<> CarryTogether(std::vector<std::shared_ptr<State>> states);
    /// There was no theft, nor any that has followed from it.
    static void Undo(const std::vector<std::shared_ptr<State>>& states, const std::set<std::string>& elsewhere);
    /// False when the backend can't be reached.
    static Task<bool> SendNext(std::shared_ptr<State> state);
    static Task<Answer> Fetch(std::shared_ptr<State> state);

    std::shared_ptr<State> _state;
};

}
