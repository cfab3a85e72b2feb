#include "games/scp/session/server/ScpMirror.h"

#include <algorithm>

#include "games/scp/logic/anomalies/Anomaly.h"
#include "games/scp/logic/match/SiteMatch.h"
#include "games/scp/session/ScpRunner.h"

namespace Zuvo::Games::Scp
{

namespace
{

/// Makes the list hold these entries, told apart by their keys. Those that stay keep their order; new ones go to the end.
template <typename T, typename Key>
void Match(NetList<T>& list, const std::vector<T>& entries, Key key)
{
    const auto keyOf = [&](const T& entry) { return std::invoke(key, entry); };
    for (int i = list.Count() - 1; i >= 0; --i)
        if (std::ranges::find(entries, keyOf(list[i]), keyOf) == entries.end())
            list.RemoveAt(i);
    for (const T& entry : entries)
        if (const auto held = std::ranges::find(list, keyOf(entry), keyOf); held != list.end())
            list.Set(static_cast<int>(held - list.begin()), entry);
        else
            list.Add(entry);
}

/// Entry by entry, as many as there are.
template <typename T, typename Make>
void Refresh(NetList<T>& list, const Make& make)
{
    for (int i = 0; i < list.Count(); ++i)
        list.Set(i, make(static_cast<size_t>(i)));
}

uint8_t Byte(int value) { return static_cast<uint8_t>(std::clamp(value, 0, 255)); }

AnomalyNet Shown(const Anomaly& anomaly)
{
    return {.Id = static_cast<uint16_t>(anomaly.Id),
            .Kind = anomaly.Shown(),
            .State = anomaly.State,
            .X = ScpWire::Cm(anomaly.Position.x),
            .Y = ScpWire::Cm(anomaly.Position.y),
            .Z = ScpWire::Cm(anomaly.Position.z),
            .Yaw = TurnNet::From(anomaly.Yaw),
            .Param = anomaly.Param,
            .Ref = anomaly.Ref};
}

CameraNet CameraOf(const SiteMatch& match, size_t camera)
{
    const CameraState state = match.Cameras[camera];
    return {state, TurnNet::From(state == CameraState::Idle ? match.CameraBase[camera] : match.CameraYaw[camera])};
}

/// Anybody sees whether there is fog at all, and that it is full.
bool IsNewFog(int before, int now)
{
    return now != before && (now == 255 || now == 0 || before == 0 || std::abs(now - before) > ScpMirror::FogSlack);
}

}

void ScpMirror::Begin()
{
    for (const DoorState door : _match.Doors)
        _runner.Doors.Add(door);
    for (size_t i = 0; i < _match.Map.AcidRooms.size(); ++i)
        _runner.Acid.Add({});
    for (size_t i = 0; i < _match.Map.Cameras.size(); ++i)
        _runner.Cameras.Add(CameraOf(_match, i));
    for (size_t i = 0; i < _match.Map.Teslas.size(); ++i)
        _runner.Teslas.Add({});
    if (_match.Spec.Kind() == AnomalyKind::Jar)
        for (size_t i = 0; i < _match.Map.Cells.size(); ++i)
            _runner.Fog.Add(0);
    Copy(0.0);
}

void ScpMirror::Copy(double startedAt)
{
    CopyState(startedAt);
    CopyFixtures();
    CopyFog();

    _items.clear();
    for (const SiteItem& item : _match.Items)
        _items.push_back(ItemNet::From(item));
    Match(_runner.Items, _items, &ItemNet::Id);

    _anomalies.clear();
    for (const auto& anomaly : _match.Anomalies)
        if (!anomaly->Absent())
            _anomalies.push_back(Shown(*anomaly));
    Match(_runner.Anomalies, _anomalies, &AnomalyNet::Id);
}

uint8_t ScpMirror::EntranceNow() const
{
    if (!_match.Map.Cabinet())
        return 0;
    return _match.EntranceShut() ? SiteStateNet::EntranceShut : static_cast<uint8_t>(_match.Map.ActiveEntrance);
}

void ScpMirror::CopyState(double startedAt)
{
    _runner.State = SiteStateNet{.Game = static_cast<uint8_t>(_match.Spec.Game->Index),
                                 .Stage = static_cast<uint8_t>(_match.Spec.Stage),
                                 .Outcome = _match.Outcome,
                                 .Started = _match.Started,
                                 .Needed = Byte(_match.Needed),
                                 .Delivered = Byte(_match.Delivered),
                                 .Lives = Byte(_match.Lives),
                                 .GateOpen = _match.GateOpen,
                                 .GateChargeAt = _match.GateChargeAt,
                                 .StartedAt = startedAt,
                                 .Entrance = EntranceNow()};
}

void ScpMirror::CopyFixtures()
{
    const auto tiles = [this](NetList<uint16_t>& list, const auto& from, const auto& idOf)
    {
        _tiles.clear();
        for (const auto& each : from)
            _tiles.push_back(static_cast<uint16_t>(idOf(each)));
        Match(list, _tiles, std::identity());
    };
    const auto key = [](const auto& entry) { return entry.first; };

    Refresh(_runner.Doors, [&](size_t i) { return _match.Doors[i]; });
    Refresh(_runner.Acid, [&](size_t i) { return AcidNet{_match.AcidFloodAt[i], _match.AcidReadyAt[i]}; });
    Refresh(_runner.Cameras, [&](size_t i) { return CameraOf(_match, i); });
    Refresh(_runner.Teslas, [&](size_t i) { return TeslaNet{_match.TeslaFireAt[i], _match.TeslaReadyAt[i]}; });
    tiles(_runner.Fires, _match.Fires, key);
    tiles(_runner.Leds, _match.LitLandings, key);
    tiles(_runner.Smashed, _match.SmashedCells, std::identity());

    // Both only grow
    while (_runner.Chalk.Count() < std::ssize(_match.Marks))
        _runner.Chalk.Add(ChalkNet::Pack(_match.Marks[static_cast<size_t>(_runner.Chalk.Count())]));
    for (size_t i = 0; i < _match.MirrorBroken.size(); ++i)
        if (_match.MirrorBroken[i] && !_runner.MirrorBroken(static_cast<int>(i)))
            _runner.BrokenMirrors.Add(static_cast<uint16_t>(i));
}

void ScpMirror::CopyFog()
{
    for (int i = 0; i < _runner.Fog.Count(); ++i)
        if (const int now = std::clamp(RoundToInt(_match.Fog[static_cast<size_t>(i)] * 255.0f), 0, 255); IsNewFog(_runner.Fog[i], now))
            _runner.Fog.Set(i, static_cast<uint8_t>(now));

    const int burning = static_cast<int>(_match.Flares.size());
    while (_runner.Flares.Count() > burning)
        _runner.Flares.RemoveAt(_runner.Flares.Count() - 1);
    Refresh(_runner.Flares, [&](size_t i) { return FlareNet::From(_match.Flares[i]); });
    while (_runner.Flares.Count() < burning)
        _runner.Flares.Add(FlareNet::From(_match.Flares[static_cast<size_t>(_runner.Flares.Count())]));
}

}
