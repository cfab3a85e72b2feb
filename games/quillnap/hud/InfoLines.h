#pragma once

#include "games/quillnap/hud/HudText.h"
#include "games/quillnap/hud/TrainNews.h"
#include "platform/ui/Ui.h"

namespace Zuvo::Games::Quillnap
{

/// The lines at the top left: what the player has, where they are, and what they carry. Where the screen is too short for all, the
/// less urgent ones give way.
class InfoLines
{
public:
    InfoLines(Element& section, bool touch);

    void Refresh(const HudMoment& m, const TrainNews& train);
    /// There is no room to speak of yet.
    void ShowLoading(const EggWords& words);
    /// News has come or gone since the last time: other lines fit now.
    bool HasOtherRoom() const { return std::abs(Room() - _room) > 0.5f; }

private:
    /// From top to bottom.
    enum Part { Money, Boss, Speed, Place, Carry, Rare, Farm, Candy, Train, Echo, Items, Rift, Whisk, Lab, Tree, Wing, Charm, Count };

    struct Line
    {
        Ref<Element> Box;           ///< The label, or what holds it.
        Ref<Label> Words;           ///< Nothing to say: no line.
        HudText Text;
        float Height = 26.0f;       ///< As it was last seen; a guess before.
    };

    Label& Add(Part part, std::string_view look, Element* into = nullptr);
    void Add(Part part, const Color& color);
    void AddBoss();

    template <typename Make>
    void Show(Part part, const HudText::Values& values, const Make& make)
    {
        _lines[part].Words->SetText(_lines[part].Text.Of(values, make));
    }
    void Hide(Part part) { _lines[part].Words->SetText(_lines[part].Text.None()); }

    void RefreshMoney(const HudMoment& m);
    void RefreshBoss(const HudMoment& m);
    void RefreshSpeed(const HudMoment& m);
    void RefreshPlace(const HudMoment& m);
    void RefreshDimensionPlace(const HudMoment& m);
    void RefreshCarry(const HudMoment& m);
    void ShowRare(const HudMoment& m, Part part);
    void ShowPause(const HudMoment& m);
    void RefreshFarm(const HudMoment& m);
    void RefreshPurses(const HudMoment& m);
    void FitInfo(bool inValley);
    float Room() const;

    Element& _section;
    std::array<Line, Count> _lines;
    float _room = 0.0f;
    Ref<Element> _bossFill;
};

}
