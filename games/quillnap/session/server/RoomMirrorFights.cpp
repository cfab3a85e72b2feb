// The rift and the drone raid, as clients see them.

#include "games/quillnap/session/EggRunner.h"
#include "games/quillnap/session/server/EggRoom.h"
#include "games/quillnap/session/server/RoomMirror.h"
#include "games/quillnap/session/server/ShowList.h"

namespace Zuvo::Games::Quillnap
{

using Wire::Dm;
using Wire::Fit;
using Wire::Round;

namespace
{

constexpr int MaxDrones = 16;

TelegraphNet TelegraphOf(const Telegraph& t, const Wire::AgentOf& agentOf)
{
    return {.On = 1,
            .Kind = static_cast<uint8_t>(t.Kind),
            .X = Dm(t.Middle.x),
            .Z = Dm(t.Middle.z),
            .RadiusDm = Round<uint8_t>(t.Radius * 10.0f),
            .HitAt = t.HitAt,
            .Target = agentOf(t.Target)};
}

BeamNet BeamOf(const Telegraph& t, const Wire::AgentOf& agentOf)
{
    return {.On = 1,
            .Turn = static_cast<int8_t>(std::clamp(std::nearbyint(t.Turn), -127.0f, 127.0f)),
            .X = Dm(t.Middle.x),
            .Z = Dm(t.Middle.z),
            .YawDeci = static_cast<int16_t>(Round<int16_t>(Wrap(t.Yaw, 360.0f) * 10.0f) % 3600),
            .LengthDm = Round<uint16_t>(t.Radius * 10.0f),
            .WidthCm = Round<uint8_t>(t.Width * 100.0f),
            .HitAt = t.HitAt,
            .Until = t.Until,
            .Target = agentOf(t.Target)};
}

/// Those that strike next: a beam, and three others.
void AddTelegraphs(RiftNet& net, const RiftFight& rift, const Wire::AgentOf& agentOf)
{
    std::vector<const Telegraph*> next;
    for (const Telegraph& t : rift.Telegraphs)
        next.push_back(&t);
    std::ranges::stable_sort(next, {}, [](const Telegraph* t) { return t->HitAt; });
    int slot = 0;
    for (const Telegraph* t : next)
        if (t->Kind != TelegraphKind::Beam)
        {
            if (slot < 3)
                (slot == 0 ? net.T0 : slot == 1 ? net.T1 : net.T2) = TelegraphOf(*t, agentOf);
            ++slot;
        }
        else if (!net.Beam.Active())
            net.Beam = BeamOf(*t, agentOf);
}

RiftNet RiftOf(const RiftFight& rift, const Wire::AgentOf& agentOf)
{
    if (!rift.Open() || rift.Biome < 0 || rift.Biome >= ValleyLayout::BiomeCount)
        return {};
    const bool closed = rift.Stage == RiftStage::Won || rift.Stage == RiftStage::Failed;
    RiftNet net{.Arena = static_cast<uint8_t>(rift.Biome),
                .Stage = static_cast<uint8_t>(rift.Stage),
                .Phase = Fit<uint8_t>(rift.Phase),
                .Fighters = Fit<uint8_t>(rift.Fighters),
                .Number = Fit<uint16_t>(rift.Number),
                .X = Dm(rift.Position.x),
                .Z = Dm(rift.Position.z),
                .YawDeg = Wire::Heading(rift.Yaw),
                .Quarry = agentOf(rift.QuarryUserId),
                .WarnedAt = rift.WarnedAt,
                .RisesAt = rift.RisesAt,
                .FightFrom = rift.FightFrom,
                .EndsBy = rift.EndsBy,
                .ClosedAt = closed ? rift.ClosedAt : 0.0,
                .Boss = static_cast<uint8_t>(rift.Boss)};
    for (int part = 0; part < RiftFight::PartCount; ++part)
        net.SetHp(part, rift.HpByte(part));
    AddTelegraphs(net, rift, agentOf);
    return net;
}

RaidNet RaidOf(const DroneRaid& raid)
{
    if (!raid.Active())
        return {};
    return {.Stage = static_cast<uint8_t>(raid.Stage),
            .Count = raid.On() ? Fit<uint8_t>(static_cast<int64_t>(raid.Drones.size())) : uint8_t(0),
            .Downed = Fit<uint8_t>(raid.Downed),
            .Number = Fit<uint16_t>(raid.Number),
            .WarnedAt = raid.WarnedAt,
            .StartsAt = raid.StartsAt,
            .EndsAt = raid.EndsAt};
}

}

void RoomMirror::Rift()
{
    if (_room.Runner.IsSpawned())
        _room.Runner.Rift = RiftOf(_room.Sim.Rift, _agentOf);
}

void RoomMirror::Raid()
{
    if (!_room.Runner.IsSpawned())
        return;
    const DroneRaid& raid = _room.Sim.Raid;
    const double now = _room.Sim.Now;
    _room.Runner.Raid = RaidOf(raid);
    Show(_room.Runner.Drones, raid.Drones, raid.On() ? MaxDrones : 0,
         [&](const Drone& drone) { return DroneNet::Of(drone, raid.HpByte(drone.Index), now); },
         [now](const DroneNet& old, const DroneNet& fresh) { return DroneNet::Keeps(old, fresh, now); });
}

}
