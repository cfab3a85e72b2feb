#pragma once

#include <string_view>
#include <vector>

/// What the audio studio mixes: twenty seconds of each place and moment, as players hear them.
namespace Zuvo::Shell::AudioScenes
{

/// Its song is named after the scene, up to the first hyphen.
struct PlaceScene
{
    std::string_view Name;
    std::string_view Ambience;
    float Dread;                         ///< 0 to 1. Below 0 the world has fallen silent.
};

struct ExtraLoop
{
    std::string_view Id;
    float Gain;
    float From = 0.0f;                   ///< Seconds into the loop at which it begins.
};

/// The egg game's music has layers.
struct EggScene
{
    std::string_view Name;
    std::string_view Song;               ///< Its number.
    std::string_view Ambience;
    float Tension;                       ///< The night's, 0 to 1.
    float Danger;                        ///< 0 to 1: 0.38 is sneaking, 1 a chase.
    float DreadScale;                    ///< 0 to 1.
    float Raid;                          ///< 0 to 1.
    std::vector<ExtraLoop> Extra;
};

const std::vector<PlaceScene>& OfPlaces();
const std::vector<EggScene>& OfEggs();

}
