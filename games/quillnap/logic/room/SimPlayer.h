#pragma once

#include <array>
#include <limits>
#include <optional>
#include <string>

#include "base/Math.h"
#include "games/quillnap/logic/room/CarriedEgg.h"
#include "games/quillnap/logic/farm/FarmState.h"
#include "games/quillnap/logic/map/Spaces.h"
#include "games/quillnap/logic/map/ValleyLayout.h"

namespace Zuvo::Games::Quillnap::Logic
{

/// What a player keeps by leaving the room and coming back.
struct KeptWaits
{
    // Room times
    double LuteReadyAt = 0.0;
    double MushroomRetryAt = 0.0;
    double MountReadyAt = 0.0;
    double BoostUntil = 0.0;      ///< twice as fast before this
    double BoostReadyAt = 0.0;    ///< may boost again from here on

    // Bought effects, in seconds left: they stand still while the player is away
    double CharmLeft = 0.0;
    double SpeedBoostLeft = 0.0;
    double LuckBoostLeft = 0.0;
};

/// Where a player stood in the last steps: reach tests forgive the network's delay with it, and whoever runs past
/// something between two steps still picks it up.
class Trail
{
public:
    struct Entry
    {
        Vec3 Position;
        double At;
    };

    void Remember(const Vec3& position, double now);
    void Restart() { _count = 0; }
    /// 0 is this step's entry, 1 the one before; null when nothing is known that far back.
    const Entry* Past(int i) const { return i >= 0 && i < _count ? &_entries[(_next - 1 - i + Length) % Length] : nullptr; }

private:
    static constexpr int Length = 16;
    std::array<Entry, Length> _entries{};
    int _next = 0;
    int _count = 0;
};

/// One player of a room. The room server writes position, stick and facing before each step, and takes back the moves and
/// knock-backs that the step ordered. Times are room times unless they say otherwise.
struct SimPlayer : KeptWaits
{
    SimPlayer(std::string userId, int plot, FarmState farm, bool isBot, bool isPerson);

    // Who
    const std::string UserId;
    const int Plot;
    const bool IsBot;
    const bool IsPerson;

    // The farm
    FarmState Farm;
    double IncomePerSec = 0.0;    ///< of the equipped pets; see `Recount`
    bool Dirty = false;           ///< changed since it was saved
    bool Loading = false;         ///< a stand-in until the saved farm arrives
    bool Unsaved = false;         ///< cannot be saved at present: no trade with others
    bool Away = false;            ///< disconnected, may come back

    // The body
    Vec3 Position = Zero;
    Vec2 MoveInput{0.0f, 0.0f};
    float Yaw = 0.0f;
    double StunnedUntil = 0.0;
    double HoldUntil = 0.0;     ///< moved by the server: stands still until then
    bool Invulnerable = false;

    // Training
    bool OnTreadmill = false;    ///< on a pad that has a treadmill, anybody's
    bool Training = false;
    double TrainedSeconds = 0.0;

    // Eggs
    std::optional<CarriedEgg> Carry;
    double SnatchImmuneUntil = 0.0;
    double SnatchBlockedUntil = 0.0;
    bool FullTold = false;    ///< about full incubators, once for each visit home

    // Riding and racing
    int RidingId = 0;    ///< id of the mount; 0 on foot
    int RidingSpecies = -1;
    Rarity RidingRarity{};
    double RideChangedAt = 0.0;
    double NitroUntil = 0.0;
    int LastPad = -1;

    // Fights
    double SlingReadyAt = 0.0;
    int BlasterShots = 0;
    int BeamHitId = -1;    ///< the mech's last beam that struck; none strikes twice
    double LungeImmuneUntil = 0.0;

    // The wisp that leads to the forest
    bool WispShown = false;
    int WispStage = 0;
    double WispSince = 0.0;

    // Portals and the train
    int TrainSeat = -1;
    double PortalReadyAt = 0.0;
    double PortalToldAt = -std::numeric_limits<double>::infinity();

    EggSpace Space() const { return Spaces::Of(Position); }
    bool AtHome() const { return ValleyLayout::PlotAt(Position) == Plot; }
    bool Carrying() const { return Carry.has_value(); }
    bool OnTrain() const { return TrainSeat >= 0; }
    bool Riding() const { return RidingId > 0; }
    float MountFactor() const;
    /// The farthest biome of the valley that the farm's speed opens.
    int OpenTo() const;
    int DimensionOpenTo() const;
    double IncomeNow() const { return CharmLeft > 0.0 ? 2.0 * IncomePerSec : IncomePerSec; }
    double Luck() const { return LuckBoostLeft > 0.0 ? 2.0 : 1.0; }

    bool Stunned(double now) const { return !Invulnerable && now < StunnedUntil; }
    bool Held(double now) const { return now < HoldUntil; }
    bool Nitro(double now) const { return now < NitroUntil; }
    bool Boosting(double now) const { return now < BoostUntil; }
    /// Metres a second.
    float RunSpeed(double now) const;

    /// After every change of pets, rebirths or the species index.
    void Recount();
    void Stun(double until) { StunnedUntil = std::max(StunnedUntil, until); }

    Logic::Trail Trail;

    // Orders to the room server's movement
    struct Move
    {
        Vec3 To;
        float Yaw;
    };
    void SetMove(const Vec3& to, float yaw) { _move = {to, yaw}; }
    bool HasMove() const { return _move.has_value(); }
    std::optional<Move> TakeMove() { return std::exchange(_move, std::nullopt); }

    /// A displacement; none at all for a zero one.
    void SetKnock(const Vec3& knock) { _knock = knock == Zero ? std::nullopt : std::optional(knock); }
    std::optional<Vec3> TakeKnock() { return std::exchange(_knock, std::nullopt); }

private:
    std::optional<Move> _move;
    std::optional<Vec3> _knock;
};

}
