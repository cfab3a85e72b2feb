#include "games/scp/session/SiteNet.h"

#include <algorithm>

#include "games/scp/logic/match/SiteRules.h"

namespace Zuvo::Games::Scp
{

TurnNet TurnNet::From(float degrees)
{
    return {static_cast<uint8_t>(RoundToInt(Wrap(degrees, 360.0f) * 256.0f / 360.0f))};
}

ItemNet ItemNet::From(const SiteItem& item)
{
    return {static_cast<uint16_t>(item.Id), item.Kind, item.Seen, ScpWire::Cm(item.Position.x), ScpWire::Cm(item.Position.z)};
}

bool AcidNet::Flooding(float elapsed) const
{
    return FloodAt >= 0.0f && elapsed >= FloodAt && elapsed < FloodAt + SiteRules::AcidFloodSeconds;
}

float CameraNet::FacingAt(const SiteCamera& camera, float elapsed) const
{
    return State == CameraState::Idle ? SiteRules::SweepYaw(camera, YawDegrees(), elapsed) : YawDegrees();
}

bool TeslaNet::Firing(float elapsed) const
{
    return FireAt >= 0.0f && elapsed >= FireAt && elapsed < FireAt + SiteRules::TeslaZapSeconds;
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
