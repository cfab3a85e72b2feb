#pragma once

#include <optional>

#include "platform/net/player/MovementRecords.h"

namespace Zuvo::Games::Gloamforge
{

/// What a player's steps tell the server besides where they are: whether somebody holds the phone, and when they jump, which the
/// deep dark hears.
class SignsOfLife
{
public:
    /// After each step played. `height` is that of the feet.
    struct Step
    {
        bool Active = false;
        bool Jumped = false;
    };
    Step Observe(const Platform::InputCmd& cmd, float height, uint8_t teleports);

private:
    bool Turned(float yaw);
    bool Jumped(bool pressed, float height, uint8_t teleports);

    std::optional<float> _yaw;
    float _turned = 0.0f;        ///< Degrees since they last counted.

    int _pressedFor = 0;         ///< Steps that a press may still take to lift them.
    std::optional<float> _height;
    float _rise = 0.0f;          ///< How far the last step rose.
    uint8_t _teleports = 0;
};

}
