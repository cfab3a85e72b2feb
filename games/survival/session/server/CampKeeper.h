#pragma once

#include <functional>
#include <optional>
#include <string>

#include "engine/web/Json.h"
#include "engine/world/Tasks.h"
#include "games/survival/logic/camp/CampSave.h"
#include "games/survival/session/Feedback.h"

namespace Zuvo::Platform
{
class BackendWorkerClient;
}

namespace Zuvo::Games::Survival
{

/// Brings a camp from the backend and back. Saves go one after the other, each with the camp as it was when it was asked for.
class CampKeeper
{
public:
    /// Told of how a save went, at any later moment: it must know by itself whether its session still exists.
    using Teller = std::function<void(FeedbackKind, int)>;

    /// Without a backend it is a new camp, and nothing is kept.
    CampKeeper(Platform::BackendWorkerClient* backend, std::string sessionId, Teller tell);

    Task<> Load();
    /// As it was loaded; none outside of camps.
    const Logic::CampSave* Camp() const { return _camp ? &*_camp : nullptr; }
    const std::string& OwnerName() const { return _ownerName; }

    void Queue(const Logic::CampSave& camp, std::string why);
    /// Somebody cheated: the camp stays as the backend has it.
    void Taint() { _isTainted = true; }
    bool IsTainted() const { return _isTainted; }
    /// For all saves so far.
    Task<> Wait() const { return _saves.Wait(); }

private:
    static Task<> Save(SharedTask<> before, Platform::BackendWorkerClient* backend, std::string sessionId, JsonObject state, std::string why,
                       Teller tell);
    static Task<> Nothing() { co_return; }

    Platform::BackendWorkerClient* _backend;
    std::string _sessionId;
    Teller _tell;
    std::optional<Logic::CampSave> _camp;
    std::string _ownerName;
    SharedTask<> _saves{Nothing()};
    bool _isTainted = false;
};

}
