#pragma once

#include "engine/net/NetVar.h"

namespace Zuvo
{

/// Where an object stood, as it travels.
struct NetPose
{
    Vec3 Position;
    uint16_t Heading = 0;    ///< 65536 to a full turn.
    uint16_t Moment = 0;     ///< Server time in milliseconds, without its higher digits.

    void Serialize(NetStream& s) { s.Fields(Position, Heading, Moment); }
    /// The moment doesn't count: what stands still sends nothing.
    bool operator==(const NetPose& other) const;
};

/// Shows an object on clients where the server has moved it: position and heading, drawn smoothly a little in the past.
/// For creatures; players have a motor of their own.
class NetTransform final : public NetComponent
{
public:
    void Created() override;
    void Update() override;
    void LateUpdate() override;

private:
    struct Stop
    {
        double Time;
        Vec3 Position;
        float Heading;
    };

    void Take(const NetPose& pose);

    NetVar<NetPose> _pose{*this, "Pose", ReadBy::Everyone, Delivery::Fast};
    double _nextCapture = 0.0;
    std::vector<Stop> _path;
};

}
