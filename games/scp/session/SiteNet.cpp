#include "games/scp/session/SiteNet.h"

#include <algorithm>

namespace Zuvo::Games::Scp
{

TurnNet TurnNet::From(float degrees)
{
    return {static_cast<uint8_t>(RoundToInt(Wrap(degrees, 360.0f) * 256.0f / 360.0f))};
}

AnomalyNet AnomalyNet::From(const Anomaly& anomaly)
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

ItemNet ItemNet::From(const SiteItem& item)
{
    return {static_cast<uint16_t>(item.Id), item.Kind, item.Seen, ScpWire::Cm(item.Position.x), ScpWire::Cm(item.Position.z)};
}

CameraNet CameraNet::From(const SiteMatch& match, int camera)
{
    const size_t i = static_cast<size_t>(camera);
    const uint8_t state = match.CameraState[i];
    return {state, TurnNet::From(state == SiteMatch::CameraIdle ? match.CameraBase[i] : match.CameraYaw[i])};
}

FlareNet FlareNet::From(const BurningFlare& flare)
{
    return {ScpWire::Cm(flare.At.x), ScpWire::Cm(flare.At.z), flare.Until, static_cast<uint8_t>(std::clamp(flare.Player, 0, 255))};
}

uint32_t ChalkNet::Pack(const ChalkMark& mark)
{
    return static_cast<uint32_t>(mark.Tile) << 8 | (mark.Dir & 3u) << 4 | (static_cast<uint32_t>(mark.Player) & 15u);
}

}
