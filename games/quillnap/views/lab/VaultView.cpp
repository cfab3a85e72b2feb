/*
 * Shows a player's progress towards the vault: the door's sockets, the door itself, and the lost
 * parts still to be picked up. Progress is read from Farm in each frame, while the door's angle
 * and the time until which it stands open are kept here. A VaultOpened event opens the door for a
 * few seconds; a Farm that has the Blaster holds it open for good and ends the search for parts.
 */
#include "games/quillnap/views/EggViews.h"
#include "platform/logic/Flat.h"

namespace Zuvo::Games::Quillnap
{

using namespace Platform;
using namespace Platform::Logic::Flat;

namespace
{

using namespace SparkColours;

constexpr float Range = 170;
constexpr float DoorOpen = 108, OpenSpeed = 140, CloseSpeed = 70;    // degrees, and degrees a second
constexpr float ShownOpenFor = 6;                                    // after another player has opened it
constexpr float MistFrom = 30, MistEvery = 0.2f;
constexpr float PartRange = 15, PartFade = 3;                        // metres: nobody sees lost parts from farther

/// The stolen drone's vault: its door with five sockets for the parts that this player has found, and the two that lie lost in the valley.
class VaultView final : public EggView
{
public:
    using EggView::EggView;

    void Draw(const Moment& now) override
    {
        const bool open = (now.Farm && now.Farm->Blaster) || now.Time < _openUntil;
        // Runs even when the vault is out of sight, so the door stands right when the player looks
        // again. Opening takes 108 / 140 = 0.77 s, closing about 1.5 s.
        _door = MoveTowards(_door, open ? DoorOpen : 0, (open ? OpenSpeed : CloseSpeed) * now.Delta);
        if (now.InValley() && now.Sees(_vault.At, Range, 3))
            Door(now);
        if (now.InValley() && now.Farm && !now.Farm->Blaster)
            for (int part = 0; part < VaultRules::LostPartCount; ++part)
                if (!now.Farm->HasLostPart(part))
                    LostPart(part, now);
    }

    void OnEvent(const EggEvent& e, const Moment& now) override
    {
        if (e.Kind == EggEventKind::LostPart)
            Stage.Bursts.Throw(e.Point() + Up * 0.4f, {{Star, 20, 2.8f, 1, 0.13f, -2}, {Electric, 10, 2.2f, 0.9f, 0.11f, -1}});
        if (e.Kind != EggEventKind::VaultOpened)
            return;
        // The six seconds include the time the door needs to swing open; another opening in that
        // time starts them anew.
        _openUntil = now.Time + ShownOpenFor;
        Stage.Bursts.Throw(_vault.At + _vault.Rotation * Vec3(0, 0.95f, 0.4f),
                           {{Star, 24, 3.5f, 1.3f, 0.14f, -2}, {Electric, 18, 3, 1.2f, 0.12f, -1}, {Grain::Gear, 6, 2.5f, 1.2f, 0.7f, -9}}, Range);
    }

private:
    void Door(const Moment& now)
    {
        // Turns about the hinge, not the middle of the door. The sockets below are placed through
        // the same matrix and so swing along with it.
        const Mat4 door = Compose(_vault.At + _vault.Rotation * WhiskModels::DoorHinge, _vault.Rotation * Euler(0, -_door, 0), One);
        _doors.Add(door);
        for (int i = 0; i < 5; ++i)
            (now.Farm && Filled(*now.Farm, i) ? _lit : _dim).Add(door * Compose(WhiskModels::Socket(i), NoRotation, One));
        // True in the frame that has just passed a multiple of 0.2 s, so the mist does not depend
        // on the frame rate. With frames of 0.016 s, time 1.01 leaves 0.01 and throws; the next
        // frame leaves 0.026 and does not.
        if (_door > MistFrom && Wrap(now.Time, MistEvery) < now.Delta)
            Stage.Bursts.Throw(_vault.At + _vault.Rotation * Vec3(0, 0.9f, 0.2f), {Electric, 2, 0.6f, 1.2f, 0.06f, 0.6f});
    }

    /// Two lost parts, then three from drones.
    static bool Filled(const FarmNet& farm, int socket)
    {
        // Sockets 2 to 4 fill in order with the number of drone parts: with two, socket 2 asks 2 >
        // 0 and socket 3 asks 2 > 1, but socket 4 asks 2 > 2 and stays dim. The Blaster lights all
        // five, whatever the counts say.
        return farm.Blaster || (socket < VaultRules::LostPartCount ? farm.HasLostPart(socket) : farm.DroneParts > socket - VaultRules::LostPartCount);
    }

    void LostPart(int part, const Moment& now)
    {
        const Vec3 spot = ValleyLayout::Current().LostPartSpots[part], way = now.Me->Feet() - spot;
        // Measured on the ground, so a difference in height does not hide a part. Full size within
        // 12 m, half at 13.5 m, gone at 15 m.
        const float near = Clamp01((PartRange - LengthXZ(way)) / PartFade), t = now.Time;
        if (near <= 0)
            return;
        Stage.Set(Kit.LostPartMesh(part)).Add(spot, Euler(0, 70.0f * part + 20, 0), Vec3(std::max(near, 0.05f)));
        // Shows for a fifth of every 1.7 s, about 0.34 s, and the two parts glint at different
        // times.
        if (const float glint = Wrap(t / 1.7f + 0.4f * part, 1) / 0.2f; glint < 1)
            _glints.Add(spot + Up * 0.3f, now.Eye.Turn * Euler(0, 0, 90 * t), Vec3(0.7f * near * std::sin(glint * Pi)));
        const float rise = Wrap(0.3f * t + 0.5f * part, 1);
        _gold.Add(spot + EggModels::Around(7 * rise, 0.2f, 0.15f + 0.9f * rise), Euler(45, 80 * t, 45), Vec3(0.05f * near * (1 - rise)));
    }

    const WhiskModels::Frame _vault = WhiskModels::VaultFrame(ValleyLayout::Current());
    float _door = 0.0f, _openUntil = -10.0f;
    InstanceSet& _doors = Stage.Set(Kit.VaultDoorMesh(), ShadowCasting::On);
    InstanceSet& _lit = Stage.Set(Kit.SocketLitMesh());
    InstanceSet& _dim = Stage.Set(Kit.SocketDimMesh());
    InstanceSet& _glints = Stage.Set(Kit.GlintMesh());
    InstanceSet& _gold = Stage.Gems(Star);
};

const bool Joined = EggViews::Join<VaultView>();

}

}
