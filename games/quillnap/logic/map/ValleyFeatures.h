#pragma once

#include <string>

#include "games/quillnap/logic/map/ValleyGround.h"

// The valley's single places: what stands in the enchanted forest, the spots of quests, the wisps' trail, the race course.
namespace Zuvo::Games::Quillnap::Logic
{

struct ForestPieces
{
    struct Piece
    {
        PropKind Kind;
        Cm Place;
        float Yaw;
    };

    Cm Tree, Shrine, Ring, Lute;
    std::vector<Piece> Fixed;
    std::vector<Cm> PropKeep;     ///< circles that other props stay out of
    std::vector<Cm> ArenaKeep;    ///< circles that the middle of the rift's arena stays out of
};
ForestPieces PlaceForest(const std::string& mapId, const std::vector<Cm>& nests);

/// A free spot in a biome, for one thing to find.
Cm PlaceSpot(const std::string& mapId, const std::string& key, int biome, const BiomeGround& ground);

std::array<Cm, 7> PlaceWisp(const std::string& mapId, const ValleyGround& ground);

struct RacePieces
{
    Cm Start;
    std::array<Cm, 10> Rings;    ///< the last is the start
    std::array<Cm, 6> Pads;
};
/// The race runs through the meadow and past the farms.
RacePieces PlaceRace(const std::string& mapId, const BiomeGround& meadow);

}
