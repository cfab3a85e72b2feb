#pragma once

#include "games/survival/logic/items/ItemId.h"

namespace Zuvo::Games::Survival::Logic
{

enum class FoeTap : uint8_t { Closer, Strike, Shoot, NoArrows };

/// What a tap on a foe means, for phones and bots alike.
namespace SurvivalTaps
{

FoeTap ForFoe(float distance, float strikeReach, ItemId weapon, int arrows, bool inSight);
/// The heading of a direction in degrees: 0 along +z, 90 along +x.
float Bearing(float dx, float dz);
/// Degrees between two headings, 0 to 180.
float Off(float a, float b);

}

enum class TapAgain : uint8_t { New, Same, Cancel };
enum class TapHoldStep : uint8_t { Keep, End, Gone };

/// Work that goes on by itself after a tap, until it is done, tapped again, or the player moves. Kinds and ids are the
/// caller's; "held" is what the server says the player works on. Seconds on the caller's clock.
class TapHold
{
public:
    static constexpr float RepeatGrace = 0.5f;      ///< A second tap this soon is a slip of the finger.
    static constexpr float ConfirmWithin = 1.5f;    ///< for the server

    int Kind = 0;    ///< 0: none
    int Id = 0;

    bool Active() const { return Kind != 0; }
    void Start(int kind, int id, float now, bool stickPushed);
    void Clear() { *this = {}; }
    TapAgain Again(int kind, int id, int heldKind, int heldId, bool buttonDown, float now);
    /// Every frame. The stick ends the work only when it is pushed after the tap.
    TapHoldStep Tick(int heldKind, int heldId, bool stickPushed, float now);

private:
    float _at = 0;              ///< of the last tap
    bool _seen = false;         ///< The server has confirmed it.
    bool _stickBusy = false;    ///< pushed since before the tap
};

}
