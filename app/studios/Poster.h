#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <span>
#include <string_view>

#include "app/Names.h"
#include "app/studios/PosterImage.h"
#include "engine/world/Object.h"

namespace Zuvo::Shell
{

/// How a staged scene is photographed.
struct Shot
{
    Vec3 Eye{0.0f};
    Vec3 Target{0.0f, 0.0f, 1.0f};
    float Fov = 50.0f;                          ///< Degrees from the lower to the upper edge.
    std::optional<Color> Background = {};       ///< None: what the world wants.
    std::optional<PosterSky> Sky = {};
    float Glow = 0.0f;                          ///< Bloom; 0 for none.
    float Vignette = 0.0f;
    std::function<bool()> Ready = {};           ///< Worlds that take time to build say when they are done.
    std::function<void()> Before = {};          ///< The last word, just before the picture is taken.
    // In place of what the world has at that moment
    std::optional<Color> Ambient = {};
    std::optional<Color> FogTint = {};
    std::optional<float> FogDensity = {};
    std::shared_ptr<const void> Keeps = {};     ///< What the scene needs for as long as it stands.
};

/// A scene that stands for a game. It is built below an object at the origin, which is destroyed afterwards.
struct Poster
{
    std::string_view Id;                        ///< The game's id, and the file's name.
    std::function<Shot(Object& root)> Stage;
};

/// The games, and the places where people meet.
std::span<const Poster> GamePosters();
/// One for each anomaly, and one for all of them.
std::span<const Poster> AnomalyPosters();
/// Each kind of place where anomalies are met, lit and dark: for whoever furnishes them.
std::span<const Poster> ZonePosters(bool facilities);

}
