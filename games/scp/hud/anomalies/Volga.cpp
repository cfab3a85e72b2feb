#include "games/scp/hud/AnomalyHud.h"
#include "games/scp/hud/Fear.h"
#include "games/scp/logic/anomalies/AnomalyTraits.h"

namespace Zuvo::Games::Scp
{

namespace
{

bool IsAtHouse(const ScpMoment& m, int house)
{
    const VillageHouse* here = m.Map.Village->HouseIn(m.Floor);
    if (!here)
        here = m.Map.Village->PlotOf(m.Floor);
    return here && here->Id == house;
}

/// The front door of the nearest; none for players who are in one.
std::optional<Vec3> HouseToEnter(const ScpMoment& m)
{
    if (m.Map.Village->HouseIn(m.Floor))
        return {};
    return m.Nearest(m.Map.Village->Houses, [&](const VillageHouse& house)
    { return house.Front >= 0 ? std::optional(m.Map.Doors[static_cast<size_t>(house.Front)].Center) : std::nullopt; });
}

std::string OfCar(const ScpMoment& m, const AnomalyNet& car, float away)
{
    const bool isMine = m.Memory.IsCarsPrey;
    if (car.State == VolgaTraits::Away)
        return {};
    if (car.State == VolgaTraits::Charging && away < 45)
        return m.Say.T(isMine ? "scp265.prompt.charge" : "scp265.prompt.other");
    if (car.State == VolgaTraits::Following && isMine && !m.VolgaSilent())
        return m.Say.T("scp265.prompt.follow", {m.Towards(HouseToEnter(m))});
    if (away < 15 && (car.Param & VolgaTraits::DoorBit) != 0)
        return m.Say.T(m.Body.UrgeLevel() > 0 ? "scp265.prompt.look_away" : "scp265.prompt.door");
    if (away < 35 && m.Body.Light() && m.OnRoad())
        return m.Say.T("scp265.prompt.light_off");
    if (car.State == VolgaTraits::Idling && away < 30 && m.Memory.CarsHouse >= 0 && IsAtHouse(m, m.Memory.CarsHouse))
        return m.Say.T("scp265.prompt.idle");    // the way on would lead over the road, where it strikes
    if (away < 35 && !m.VolgaSilent() && m.AloneOnRoad())
        return VolgaTraits::HuntsPairs(m.Spec) ? m.Say.T("scp265.prompt.pair") : m.Say.T("scp265.prompt.alone", {m.Towards(m.NearestMate())});
    return {};
}

std::string Prompt(const ScpMoment& m) { return m.Map.Village ? m.FirstOf(AnomalyKind::Volga, OfCar) : ""; }

float Threat(const ScpMoment& m)
{
    float fear = static_cast<float>(m.Body.UrgeLevel()) / 100;
    for (const AnomalyNet& car : m.All(AnomalyKind::Volga))
    {
        if (!m.Memory.IsCarsPrey)
            continue;
        const float away = m.DistanceTo(car.Position());
        if (car.State == VolgaTraits::Charging)
            fear = std::max(fear, Fear::Closeness(away, 4, 34));
        else if (car.State == VolgaTraits::Following && !m.VolgaSilent())
            fear = std::max(fear, away < 6 ? 0.75f : 0.35f + 0.4f * Fear::Closeness(away, 6, 20));
    }
    return fear;
}

void Face(Element& on)
{
    const ScareSheet s(on, ScareSheet::Pitch);
    s.Stroke(40, 120, 520, 330, 0, {0.05f, 0.05f, 0.06f});
    s.Stroke(150, 20, 300, 110, 0, {0.08f, 0.09f, 0.11f});
    s.Stroke(190, 34, 220, 80, 0, {0.86f, 0.84f, 0.79f});
    s.Stroke(200, 260, 200, 100, 0, {0.55f, 0.58f, 0.62f});
    s.Row(7, 212, 27, 268, 8, 84, {0.16f, 0.17f, 0.19f});
    s.Stroke(20, 400, 560, 26, 0, {0.62f, 0.65f, 0.7f});
    for (const float left : {60.0f, 430.0f})
    {
        s.Dot(left - 30, 200, 170, {1, 0.95f, 0.8f, 0.22f});
        s.Dot(left, 230, 110, {1, 0.97f, 0.86f});
    }
}

const bool Known = AnomalyHud::Add(AnomalyKind::Volga, {
    .Prompt = Prompt,
    .Status = [](const ScpMoment& m) { return m.AloneOnRoad() ? m.Say.T("scp265.status.exposed") : ""; },
    .PowerOff = "scp265.status.dark", .Threat = Threat, .IsScary = AnomalyHud::Never, .ScareSound = "scp265.rev", .Face = Face});

}

}
