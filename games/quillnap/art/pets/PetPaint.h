#pragma once

#include "games/quillnap/art/PetModels.h"

namespace Zuvo::Games::Quillnap::PetModels
{

// Colours that all pets share
inline constexpr Color32 Eye = Paint(0x16141A), White = Paint(0xFFFFFF), Beak = Paint(0xF39C33), Pink = Paint(0xF2A7B5),
                         Horn = Paint(0xEDE3D0), Brass = Paint(0xD9A441), Copper = Paint(0xC87533), Steel = Paint(0x8C96A3),
                         Rivet = Paint(0xDCE3EA), Bone = Paint(0xF1EAD8), Hollow = Paint(0x1C1816), Gold = Paint(0xE8C547);
inline constexpr std::array<uint32_t, 7> ScrambleHex{0xFFD24D, 0xFF7AC8, 0x6FE8B0, 0x6AC8FF, 0xB57CFF, 0xFF9A4A, 0xFFF3DC};

/// The colours of one pet: its species', changed by its mutation.
class PetPaint
{
public:
    PetPaint(const Species& species, Mutation mutation);

    Color32 Body, Accent, Dark, Light;

    /// The colour of a part that asks for this one. Scrambled and rainbow pets give each part the next of theirs; only eyes
    /// stay dark.
    Color32 Of(Paint colour);

private:
    Mutation _mutation;
    int _part = 0;
};

}
