#pragma once

#include <map>

#include "games/survival/hud/HudMoment.h"
#include "platform/ui/HudColumn.h"

namespace Zuvo::Games::Survival
{

/// The box in the corner: time, fire, the player's own body, what to do next, and friends who need help. What finds no room
/// there gives way, the least urgent first.
class InfoLines
{
public:
    explicit InfoLines(Platform::HudColumn& column, Element& hud, const SurvivalWords& say);

    /// `objective` and `hint` are shown as they are; empty ones take no room.
    struct Texts
    {
        std::string Objective, CampChip, WayHome, WayToClue;
    };
    void Refresh(const HudMoment& m, const Texts& texts);

private:
    /// Lines in the order in which they give way; the others stay.
    enum Line : size_t { Stamina, Pelts, Stock, Clue, Chips, Objective, Warmth, Team, Clock, Fire, Body, Effort, Home, LineCount };

    Label& Text(Line line) const { return static_cast<Label&>(*_lines[line]); }
    void SetText(Line line, std::string_view text);
    void Want(Line line, bool wanted) { _wanted[line] = wanted; }

    void ShowClock(const HudMoment& m);
    void ShowFire(const HudMoment& m);
    void ShowBody(const HudMoment& m);
    void ShowChips(const HudMoment& m, const std::string& camp);
    void ShowStock(const HudMoment& m);
    void ShowTeam(const HudMoment& m);
    void Fit();
    float Tall(Line line);

    Platform::HudColumn& _column;
    const SurvivalWords& _say;
    std::array<Ref<Element>, LineCount> _lines;
    std::array<bool, LineCount> _wanted{};
    std::array<float, LineCount> _tall{};    ///< As laid out last.

    Ref<Label> _fireText;
    Ref<Element> _fuel, _health, _hunger, _stamina, _warmth;
    Ref<Label> _camp, _weather, _difficulty, _gems;
    double _tiredAt = -100;
};

}
