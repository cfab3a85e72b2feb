#include "engine/net/NetTransform.h"

namespace Zuvo
{

namespace
{

constexpr double CaptureSeconds = 1.0 / 15.0;
/// Drawn this far in the past, so that the next pose has arrived: two captures and some unevenness of the network.
constexpr double DelaySeconds = 0.16;
/// Nothing walks that far between two poses: it was put there.
constexpr float JumpMetres = 4.0f;
constexpr float NearEnough = 0.001f;

double TimeOf(uint16_t moment, double now)
{
    const auto nowMoment = static_cast<uint16_t>(static_cast<uint64_t>(now * 1000.0));
    return now + static_cast<int16_t>(moment - nowMoment) * 0.001;
}

}

bool NetPose::operator==(const NetPose& other) const
{
    return Heading == other.Heading && glm::distance(Position, other.Position) < NearEnough;
}

void NetTransform::Created()
{
    _pose.Changed.Always([this](const NetPose&, const NetPose& now) { Take(now); });
}

/// The server's part: behind everything that moves it in this frame.
void NetTransform::LateUpdate()
{
    if (!IsSpawned() || !IsServer() || ServerTime() < _nextCapture)
        return;
    _nextCapture = ServerTime() + CaptureSeconds * 0.9;
    const float turns = EulerAngles(Owner().Rotation()).y / 360.0f;
    _pose = {Owner().Position(), static_cast<uint16_t>(RoundToInt(turns * 65536.0f)),
             static_cast<uint16_t>(static_cast<uint64_t>(ServerTime() * 1000.0))};
}

void NetTransform::Take(const NetPose& pose)
{
    if (IsServer())
        return;
    const double time = TimeOf(pose.Moment, ServerTime());
    const Vec3 from = _path.empty() ? Owner().Position() : _path.back().Position;
    const float heading = _path.empty() ? EulerAngles(Owner().Rotation()).y : _path.back().Heading;
    if (glm::distance(from, pose.Position) > JumpMetres)
        _path.clear();
    // It stood until now: it sets off from there one capture ago, not when it last moved.
    else if (_path.empty() || _path.back().Time < time - 2.0 * CaptureSeconds)
        _path.push_back({time - CaptureSeconds, from, heading});
    _path.push_back({time, pose.Position, static_cast<float>(pose.Heading) * (360.0f / 65536.0f)});
}

/// A client's part.
void NetTransform::Update()
{
    if (_path.empty() || !IsSpawned() || IsServer())
        return;
    const double time = ServerTime() - DelaySeconds;
    while (_path.size() > 1 && _path[1].Time <= time)
        _path.erase(_path.begin());
    const Stop& from = _path.front();
    const Stop& to = _path.size() > 1 ? _path[1] : from;
    const float part = to.Time > from.Time ? Clamp01(static_cast<float>((time - from.Time) / (to.Time - from.Time))) : 1.0f;
    Owner().SetPose(Lerp(from.Position, to.Position, part), Euler(0, from.Heading + DeltaAngle(from.Heading, to.Heading) * part, 0));
}

}
