#pragma once

#include "games/survival/hud/HudMoment.h"
#include "platform/ui/Ui.h"

namespace Zuvo::Games::Survival
{

/// What can be made, bought and burnt where the player stands: one panel for each, open while they are near.
class CampPanels
{
public:
    CampPanels(Element& hud, const SurvivalWords& say);

    /// `atFire`: the fire is what the player would use now.
    void Refresh(const HudMoment& m, bool atFire);
    bool IsOpen() const;
    void Close();

private:
    struct Choice
    {
        int Id;
        Ref<Button> Press;
    };

    Element& AddPanel(Element& hud);
    std::shared_ptr<Button> MakeButton(std::function<void(SurvivorAgent&)> ask) const;
    void Place();
    void BuildBench(Element& hud);
    void BuildTrade(Element& hud);
    void BuildFire(Element& hud);
    void ShowBench(const HudMoment& m);
    void ShowWanted(const HudMoment& m);
    void ShowTrade(const HudMoment& m);
    void ShowFire(const HudMoment& m);

    const SurvivalWords& _say;
    Ref<Element> _bench, _trade, _fire;
    Ref<Label> _benchTitle, _pelts, _fireTitle, _fireText;
    Ref<Button> _upgrade, _burnWood, _burnCoal;
    Ref<Element> _burnRow, _fill;
    Ref<ScrollView> _recipeList;
    std::vector<Choice> _recipes, _offers;
    std::optional<float> _listRests;       ///< Where the recipes stand until the player scrolls them. Unknown before it is laid out.
    std::optional<std::string> _wanted;    ///< The name of what the player has been told to make. Unknown while the bench is closed.
};

}
