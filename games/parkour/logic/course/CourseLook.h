#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "base/Color.h"

namespace Zuvo::Games::Parkour::Logic
{

/// What a course is dressed as.
enum class DecorKind : uint8_t
{
    Carnival,
    Harbor,
    Clockwork,
    Frost,
    Jungle
};

struct CourseLook
{
    DecorKind Decor = DecorKind::Carnival;
    Color Deck, Trim, Mover, Blink;
    Color Scythe;    ///< The turning arms.
    Color Cloud;
    Color Arch;      ///< Over the finish.

    Color Fog;       ///< The sky as well.
    float FogStart = 0.0f, FogEnd = 0.0f;
    Color Ambient;
    Color Moon;
    float MoonIntensity = 0.0f;
    float MoonPitch = 0.0f, MoonYaw = 0.0f;

    std::string_view MusicStyle;    ///< Empty keeps the game's own music and ambience.
    int MusicSeed = 0;
    std::string_view Ambience;

    /// Its sound id; empty without a style.
    std::string Song() const { return MusicStyle.empty() ? "" : "song." + std::string(MusicStyle) + "." + std::to_string(MusicSeed); }
    /// How far a camera needs to see.
    float FarClip() const { return FogEnd + 20.0f; }
};

}
