/*
 * Works out a pet's four main colours from its species and mutation, then answers for each part
 * which colour it really gets. The constructor fixes the four; Of keeps a running part count, so
 * for scrambled and rainbow pets the order of calls decides the look.
 */
#include "games/quillnap/art/pets/PetPaint.h"

namespace Zuvo::Games::Quillnap::PetModels
{

namespace
{

/// How far a mutation draws both colours of a species toward its own.
struct Tint
{
    uint32_t Body = 0;
    float BodyShare = 0;
    uint32_t Accent = 0;
    float AccentShare = 0;
    float Darken = 1;
};

// Looked up by the mutation's number, so the rows must keep the order of the enum. An empty row
// has shares of 0, which leaves the species' colours alone.
constexpr std::array<Tint, Mutations::Count> Tints{{
    {},
    {0xF2C14E, 0.78f, 0xFFE9A0, 0.7f},            // gold
    {0xCFF4FF, 0.8f, 0xFFFFFF, 0.75f},              // diamond
    {},                                           // rainbow
    {0xF7C9D8, 0.2f},                             // bloom
    {0xFBE6F0, 0.45f, 0xFF9AD0, 0.6f},            // spirit bloom
    {0xA9B4C0, 0.72f, 0x56616E, 0.7f},            // mecha
    {0x3A3150, 0.35f, 0xC77DFF, 0.5f, 0.72f},     // fractured
    {0xFFF4D6, 0.55f, 0xFFD54A, 0.6f},            // luminous
    {0xFFE7A0, 0.4f, 0xFF7AC8, 0.5f},             // scrambled
    {0xEDE6D6, 1, 0xCFC5B0, 1},                   // skeletal
    {0xC8FFF0, 0.42f, 0xE6B8FF, 0.55f},           // enchanted
    {0xD6E2FF, 1, 0xB8A8FF, 0.55f},               // spectral
    {0x8FBF6A, 0.62f, 0x5E8A4A, 0.45f},           // zombified
}};

}

PetPaint::PetPaint(const Species& species, Mutation mutation) : _mutation(mutation)
{
    const size_t known = static_cast<size_t>(mutation);
    const Tint tint = known < Tints.size() ? Tints[known] : Tint();
    Body = Palette::Mix(Palette::Shade(species.Colour, tint.Darken), tint.Body, tint.BodyShare);
    Accent = Palette::Mix(species.Accent, tint.Accent, tint.AccentShare);
    Dark = Palette::Shade(Body, 0.68f);
    Light = Palette::Mix(Body, White, 0.35f);
}

Color32 PetPaint::Of(Paint colour)
{
    if (colour.Texel == Eye)
        return colour;
    switch (_mutation)
    {
    // Steps of 3 through 7 colours give 1, 4, 0, 3, 6, 2, 5, so all seven appear before one
    // repeats.
    case Mutation::Scrambled: return Palette::Hex(ScrambleHex[(3 * _part++ + 1) % ScrambleHex.size()]);
    // Hues run 0, 0.13 and so on to 0.91, then wrap to 0.04.
    case Mutation::Rainbow: return Color::Hsv(Wrap(0.13f * _part++, 1), 0.62f, 0.98f);
    default: return colour;
    }
}

}
