#pragma once

#include <array>
#include <string>
#include <vector>

#include <boost/describe/enum.hpp>

#include "base/Allowance.h"
#include "engine/net/NetCall.h"
#include "engine/net/NetVar.h"
#include "games/townlife/logic/TownWork.h"
#include "platform/net/player/PlayerComponent.h"
#include "platform/net/session/WorldList.h"

namespace Zuvo::Games::TownLife
{

using namespace Logic;

/// What the server tells one player. The value that comes with it stands behind each.
enum class TownMessage : uint8_t
{
    Paid,           ///< Coins.
    NotPaid,
    Capped,         ///< Coins, perhaps none: today's are used up.
    JobTaken,       ///< A parcel's house from 1 on, or the recipe.
    WrongHouse,     ///< The right one from 1 on; 0 for a drink's wrong station.
    TooLate,
    TooFast,
    Spoiled,
    StepDone,       ///< Stations of the drink that are done.
    Busy,           ///< With the other kind of job.
    NoJob,
    Carrying,       ///< A parcel already.
    NeedLantern,
    NoFestival,
    HookTaken,
    Hung,           ///< Lanterns that hang now.
    FestivalLit,
    TooFar,
    Cooldown
};
BOOST_DESCRIBE_ENUM(TownMessage, Paid, NotPaid, Capped, JobTaken, WrongHouse, TooLate, TooFast, Spoiled, StepDone, Busy, NoJob,
                    Carrying, NeedLantern, NoFestival, HookTaken, Hung, FestivalLit, TooFar, Cooldown)

/// What makes a visitor a neighbour: a job, a lantern, and what they have earned. Everybody sees what they carry.
class TownAgent final : public Platform::PlayerComponent
{
public:
    /// Every townsperson in the game, in the order of their spawn.
    static const std::vector<TownAgent*>& All() { return Platform::WorldList<TownAgent>::Here(); }
    /// The agent of the player at this device, or none.
    static TownAgent* Local() { return OfLocalPlayer<TownAgent>(); }

    // Written by the server. The order is part of the protocol
    NetVar<JobKind> Job{*this, "Job"};
    NetVar<int8_t> Door{*this, "Door", -1};        ///< The parcel's door, 0 to 5.
    NetVar<int8_t> Recipe{*this, "Recipe", -1};    ///< Which drink, of Drinks().
    NetVar<uint8_t> Step{*this, "Step"};           ///< Its stations that are done.
    NetVar<double> JobEndsAt{*this, "JobEndsAt"};
    NetVar<bool> CarryingLantern{*this, "CarryingLantern"};
    NetVar<int> Earned{*this, "Earned"};           ///< Coins in this session.
    NetVar<int> JobsDone{*this, "JobsDone"};

    /// The player uses a station of TownLayout.
    ServerCall<int> UseRpc{*this, "UseRpc", &TownAgent::OnUse};
    ClientCall<TownMessage, int> MessageRpc{*this, "MessageRpc", &TownAgent::OnMessage};

    // On the player's own device
    Event<TownMessage, int> MessageReceived;
    /// How often it came.
    int CountOf(TownMessage message) const { return _counts[static_cast<size_t>(message)]; }

    // On the server
    struct NewJob
    {
        JobKind Kind = JobKind::None;
        int Door = -1;
        int Recipe = -1;
        double EndsAt = 0.0;
    };
    void ServerSetJob(const NewJob& job);
    void ServerMessage(TownMessage message, int value = 0);

    void Spawned() override;
    void Despawned() override;
    void Update() override;
    void LateUpdate() override;

private:
    void OnUse(int station);
    void OnMessage(TownMessage message, int value);
    void ShowHeld();

    std::array<int, static_cast<size_t>(TownMessage::Cooldown) + 1> _counts{};
    Allowance _requests{20.0, 10.0};    ///< On the server. More than fingers can press.

    Ref<Object> _held;
    JobKind _heldFor = JobKind::None;
    bool _heldLantern = false;
};

}
