#include "games/scp/views/LampViews.h"

#include <algorithm>

#include "base/Random.h"
#include "engine/world/World.h"
#include "games/scp/views/PieceModel.h"
#include "games/scp/views/SiteView.h"
#include "platform/scenery/Halo.h"
#include "platform/scenery/ZuvoMaterials.h"

namespace Zuvo::Games::Scp
{

using namespace Logic;
using namespace Platform;

LampViews::LampViews(SiteShell& shell)
    : _map(shell.Map()),
      _lights(shell.Site(), "LampLight", 7, SiteLooks::LampsOf(_map.Spec.Zone).Light,
              _map.Cabinet() ? 5.5f : _map.Rural() ? 9.5f : shell.IsFacility() ? shell.Look().Range : 8.0f),
      _redLights(shell.Site(), "EmergencyLight", 3, Color::Hex(0xFF2414), 6.0f),
      _shine(&Halo::Add(shell.Site(), {}, _map.Rural() ? 3.0f : 1.5f, SiteLooks::LampsOf(_map.Spec.Zone).On.WithAlpha(0.34f))),
      _intensity(_map.Cabinet() ? 1.25f : shell.IsFacility() ? shell.Look().Intensity : 1.5f)
{
    const SiteLooks::LampColors colors = SiteLooks::LampsOf(_map.Spec.Zone);
    _glows = {ZuvoMaterials::Lit(Color::Hex(0x2A2D33), 0.3f), ZuvoMaterials::Glow(colors.Dim), ZuvoMaterials::Glow(colors.On)};

    _shine->Settings.Max = _lights.Count();
    for (const SiteLamp& lamp : _map.Lamps)
    {
        if (std::ranges::find(_groups, lamp.Cell, &Group::Cell) != _groups.end())
            continue;
        MeshRenderer& bodies = shell.Show(shell.CellRoot(lamp.Cell), shell.Builder().LampBodies(lamp.Cell));
        bodies.Materials = {_glows[0]};
        _groups.push_back({lamp.Cell, &bodies});
    }
}

LampViews::Glow LampViews::GlowOf(const SiteCell& cell, const std::optional<SiteClockReading>& clock, int darkCell) const
{
    const bool calm = SiteView::Calm();
    const float t = static_cast<float>(Clock::Time());
    if (clock && clock->Blackout)
        return Glow::Off;
    const float own = static_cast<float>(cell.Index);
    if (cell.Dark)    // now and then it still glimmers
        return !calm && !_map.Cabinet() && Zuvo::Noise(3.0f * t, 0.61f * own) > 0.86f ? Glow::Dim : Glow::Off;
    if (cell.Index == darkCell || (clock && clock->Flicker && !calm && Zuvo::Noise(9.0f * t, 0.37f * own) <= 0.45f))
        return Glow::Off;
    if (clock && cell.Flicker && SiteMap::FlickerOff(cell.Index, clock->Elapsed))
        return calm ? Glow::Dim : Glow::Off;
    return clock && clock->Light < 0.99f ? Glow::Dim : Glow::On;
}

void LampViews::Update(const std::optional<SiteClockReading>& clock, int darkCell)
{
    _blackout = clock && clock->Blackout;
    for (Group& group : _groups)
    {
        const SiteCell& cell = _map.Cells[static_cast<size_t>(group.Cell)];
        group.Bodies->SetEnabled(!cell.Glass);
        const Glow glow = cell.Glass ? Glow::Off : GlowOf(cell, clock, darkCell);
        group.Lit = glow != Glow::Off && !cell.Dark;
        Wear(*group.Bodies, _glows[static_cast<size_t>(glow)]);
    }

    _power = clock ? clock->Light : 1.0f;
}

void LampViews::PickLights(const Vec3& eye)
{
    _places.clear();
    _groupOf.clear();
    for (const SiteLamp& lamp : _map.Lamps)
    {
        const auto group = std::ranges::find(_groups, lamp.Cell, &Group::Cell);
        if (!group->Lit)
            continue;
        _places.push_back(lamp.Position - Up * 0.35f);
        _groupOf.push_back(static_cast<int>(group - _groups.begin()));
    }
    _lights.StandAt(_places, eye, 32.0f);

    std::vector<Vec3> doors;
    if (_blackout && !_map.Rural())
        for (const SiteDoor& door : _map.Doors)
            if (!door.Gate)
                doors.push_back({door.Center.x, 2.3f, door.Center.z});
    _redLights.StandAt(doors, eye, 26.0f);
}

void LampViews::Shine()
{
    _shine->Clear();
    for (int i = 0; i < _lights.Count(); ++i)
        if (const int place = _lights.PlaceOf(i); place != LightPool::Nobody)
        {
            const Group& lamps = _groups[static_cast<size_t>(_groupOf[static_cast<size_t>(place)])];
            _lights.SetIntensity(i, lamps.Lit ? _intensity * _power : 0.0f);
            if (lamps.Lit)
                _shine->Emit(TransformPoint(_shine->Owner().LocalToWorld(), _places[static_cast<size_t>(place)] + Up * 0.15f), 1);
        }
    const float t = static_cast<float>(Clock::Time());
    for (int i = 0; i < _redLights.Count(); ++i)
        if (_redLights.PlaceOf(i) != LightPool::Nobody)
        {
            const float pulse = 0.55f + 0.45f * std::abs(std::sin(2.2f * t + static_cast<float>(i)));
            _redLights.SetIntensity(i, SiteView::Calm() ? 0.9f : pulse);
        }
}

}
