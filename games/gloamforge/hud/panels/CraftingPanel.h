#pragma once

#include <vector>

#include "games/gloamforge/hud/CraftMoment.h"
#include "games/gloamforge/hud/panels/ItemPictures.h"
#include "platform/ui/Ui.h"

namespace Zuvo::Games::Gloamforge
{

/// Every recipe, by the station that it needs. What can be made here and now can be pressed, and what the player needs next stands out.
/// A press at the furnace puts another piece in; the job is shown below.
class CraftingPanel
{
public:
    CraftingPanel(Element& hud, const CraftWords& say, ItemPictures& pictures);

    Element& Root() const { return _panel; }
    bool IsOpen() const { return _isOpen; }
    void SetOpen(bool open);
    /// Five times a second.
    void Refresh(const CraftMoment& m);
    /// Where the screen is small: beside the HUD's column, above what lies at the bottom, and clear of the touch buttons.
    void PlaceBeside(const Rect& column, const Rect& bottom);

    /// The recipe that the next hint speaks of. Whoever needs nothing else gets a sword.
    static std::optional<Logic::Recipe> Wanted(const CraftMoment& m);

private:
    void AddStation(Element& list, Logic::Station station);
    void AddFurnaceJob();
    void AddRecipe(Element& row, Logic::Recipe recipe);
    void ShowWanted(const CraftMoment& m);
    void ShowJob(const CraftMoment& m);
    static std::string Carried(const CraftMoment& m);

    struct Entry
    {
        Logic::Recipe Recipe;
        Ref<Button> Press;
    };

    Element& _hud;
    const CraftWords& _say;
    ItemPictures& _pictures;
    Element& _panel;
    Ref<Label> _carried, _needTable, _needFurnace, _jobLine, _jobStatus;
    Ref<ScrollView> _list;
    Ref<Element> _job, _jobBar, _jobFill, _jobStop;
    std::vector<Entry> _recipes;
    std::optional<Logic::Recipe> _wanted;
    bool _isOpen = false, _opens = false;
    std::optional<double> _scrollsAt;    ///< To what is wanted by now.
};

}
