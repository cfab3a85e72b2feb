/*
 * Builds the crafting panel once and then keeps it in step with the player's pack, surroundings
 * and furnace job. The constructor lays out the station groups in a scrolling list, with the job
 * row and the line of carried things below; the buttons are kept in _recipes, which the later
 * passes walk. While the panel is open, Refresh first sets which buttons can be pressed, then
 * moves the highlight, then shows the job, which reads the button states just set. A press goes
 * out as a call on the local agent, and its outcome appears at a later Refresh.
 */
#include "games/gloamforge/hud/panels/CraftingPanel.h"

#include "games/gloamforge/hud/CraftColors.h"
#include "platform/ui/TouchControls.h"

namespace Zuvo::Games::Gloamforge
{

using namespace Logic;
using namespace Platform;

namespace
{

constexpr float Gap = 12.0f, TopOnTouch = 96.0f, RightOnTouch = 360.0f;

/// Whatever the server refuses, it explains.
void Make(Recipe recipe, int count = 1)
{
    CraftAgent* const me = CraftAgent::Local();
    if (!me)
        return;
    // Only smelting carries a count, so it is dropped for the other stations. The count goes out
    // as one byte and must lie in 0 to 255; the stop button passes 0.
    if (Recipes::StationOf(recipe) == Station::Furnace)
        me->SmeltRpc(recipe, static_cast<uint8_t>(count));
    else
        me->CraftRpc(recipe);
}

}

// The HUD element, the words and the pictures are held by reference, so they must outlive the
// panel.
CraftingPanel::CraftingPanel(Element& hud, const CraftWords& say, ItemPictures& pictures)
    : _hud(hud), _say(say), _pictures(pictures), _panel(hud.Add(Ui::Panel("hud-panel", TouchControls::ControlClass)))
{
    _panel.Style().Position(Placement::Absolute).Bottom(130);
    if (say.Touch)
        _panel.Style().Left(324).Right(RightOnTouch).Top(TopOnTouch).PaddingTop(10).PaddingBottom(10);
    else
        _panel.Style().Right(16).Width(560).Top(Percent(34));    // Narrower, recipes stand in one column, and few show at once.
    _panel.Add(Ui::Label(say.T("gloamforge.craft"), "subtitle")).Style().FlexShrink(0);
    ScrollView& list = _panel.Add(Ui::Scroll());
    _list = list;
    // The list takes the height left over and gives way when room is short. The title, the job row
    // and the carried line have a shrink of 0 and keep theirs.
    list.Style().FlexGrow(1).FlexShrink(1);
    for (const Station station : {Station::Hand, Station::Table, Station::Furnace})
        AddStation(list, station);
    // Below the list: these come and grow while one makes things, and what is about to be pressed must stay where it is
    AddFurnaceJob();
    _carried = _panel.Add(Ui::Paragraph("", "small"));
    _carried->Style().FlexShrink(0).MarginTop(6);
    Ui::Toggle(_panel, false);
}

// Fills _needTable or _needFurnace along the way. Refresh dereferences both, so the constructor
// has to add the table and the furnace before the first one.
void CraftingPanel::AddStation(Element& list, Station station)
{
    Label& title = list.Add(Ui::Label(_say.T(TextKey("gloamforge.craft.", station)), "small"));
    title.Style().Bold(true).TextColor(CraftColors::Lantern).MarginTop(station == Station::Hand ? 0 : 10);
    if (station == Station::Table)
        _needTable = list.Add(Ui::Paragraph(_say.T("gloamforge.craft.need_table"), "small", "muted"));
    if (station == Station::Furnace)
    {
        _needFurnace = list.Add(Ui::Paragraph(_say.T("gloamforge.craft.need_furnace"), "small", "muted"));
        list.Add(Ui::Paragraph(_say.T("gloamforge.craft.furnace_note"), "small", "muted"));
    }
    Element& row = list.Add(Ui::Row("wrap"));
    for (const Recipe recipe : Recipes::All)
        if (Recipes::StationOf(recipe) == station)
            AddRecipe(row, recipe);
}

void CraftingPanel::AddFurnaceJob()
{
    Element& job = _panel.Add(Ui::Row());
    _job = job;
    job.Style().FlexShrink(0).MarginTop(6);
    Element& lines = job.Add(Ui::Column("grow"));
    _jobLine = lines.Add(Ui::Paragraph("", "small"));
    _jobBar = lines.Add(Ui::Bar("hud-fill--progress", _jobFill));
    _jobStatus = lines.Add(Ui::Paragraph("", "small"));
    _jobStop = job.Add(Ui::Button(_say.T("gloamforge.smelt.stop"), []
    {
        // The job is looked up at the press, not when the button is built, so it stops whatever is
        // smelting by then. With no job there is no recipe to send.
        if (const CraftAgent* me = CraftAgent::Local(); me && me->Smelt->Recipe != SmeltNet::NoRecipe)
            Make(static_cast<Recipe>(me->Smelt->Recipe), 0);
    }, "btn--ghost", "btn--compact"));
    Ui::Toggle(job, false);
}

void CraftingPanel::AddRecipe(Element& row, Recipe recipe)
{
    constexpr float Picture = 32.0f;
    Button& button = row.Add(Ui::Button(_say.RecipeText(recipe), [recipe] { Make(recipe); }, "btn--compact", "btn--ghost"));
    const bool isRtl = _say.L.IsRtl();
    // A basis of 40% lets two buttons share a row, as a third would make 120%; growing then fills
    // the rest of the row.
    button.Style().WhiteSpace(WhiteSpace::Normal).FlexGrow(1).FlexBasis(Percent(40)).MinWidth(200).MinHeight(_say.Touch ? 64 : 44);
    // Keeps 32 + 14 = 46 pixels free of words. The picture sits 8 from the edge and ends at 40,
    // which leaves a gap of 6. Right-to-left languages get the mirror image.
    isRtl ? button.Style().PaddingRight(Picture + 14) : button.Style().PaddingLeft(Picture + 14);
    Element& picture = button.Add(Ui::Column());
    picture.SetPickable(false);
    picture.SetImage(_pictures.Of(Recipes::Result(recipe).Item));
    picture.Style().Position(Placement::Absolute).Width(Picture).Height(Picture).Top(Percent(50)).Translate(0, -Picture / 2);
    isRtl ? picture.Style().Right(8) : picture.Style().Left(8);
    // Stays disabled until a Refresh has looked at the pack and the stations.
    button.SetEnabled(false);
    _recipes.push_back({recipe, button});
}

void CraftingPanel::SetOpen(bool open)
{
    // _opens is a one-time signal that the next ShowWanted uses up; closing clears it again.
    _isOpen = _opens = open;
    Ui::Toggle(_panel, open);
}

// How things stand

void CraftingPanel::Refresh(const CraftMoment& m)
{
    if (!_isOpen)
        return;
    Ui::SetLine(*_carried, Carried(m));
    Ui::Toggle(*_needTable, !m.Sight.NearTable);
    Ui::Toggle(*_needFurnace, !m.Sight.NearFurnace);
    for (const Entry& entry : _recipes)
    {
        const Station station = Recipes::StationOf(entry.Recipe);
        // What the hand makes can be made anywhere; the other two stations have to be near. The
        // pack is checked on top of that.
        const bool isHere = station == Station::Hand || (station == Station::Table ? m.Sight.NearTable : m.Sight.NearFurnace);
        entry.Press->SetEnabled(isHere && Recipes::CanCraft(m.Pack, entry.Recipe));
    }
    ShowWanted(m);
    ShowJob(m);
}

std::optional<Recipe> CraftingPanel::Wanted(const CraftMoment& m)
{
    switch (m.NextStep())
    {
    case CraftHint::None:
    {
        // With no hint left, an unarmed player is led towards a sword, but a step that isn't made
        // by hand is held back until a table is near.
        const std::optional<Recipe> next = m.IsArmed() ? std::nullopt : m.NextForSword();
        const bool isHere = next && (m.Sight.NearTable || Recipes::StationOf(*next) == Station::Hand);
        return isHere ? next : std::nullopt;
    }
    case CraftHint::MakePlanks: return Recipe::Planks;
    case CraftHint::MakeTable: return Recipe::CraftingTable;
    case CraftHint::MakeSticks: return Recipe::Sticks;
    case CraftHint::MakeWoodPickaxe: return Recipe::WoodPickaxe;
    case CraftHint::MakeStonePickaxe: return Recipe::StonePickaxe;
    case CraftHint::MakeFurnace: return Recipe::Furnace;
    case CraftHint::SmeltIron: return Recipe::SmeltIron;
    case CraftHint::MakeIronPickaxe: return Recipe::IronPickaxe;
    case CraftHint::MakeTorches: return Recipe::Torches;
    default: return {};
    }
}

/// The list moves when it opens, and a while after a press: never under a finger.
void CraftingPanel::ShowWanted(const CraftMoment& m)
{
    constexpr double Rests = 0.8;    // seconds
    const std::optional<Recipe> wanted = Wanted(m);
    // Each change starts the wait afresh: a change at 10.0 scrolls at 10.8, but another at 10.4
    // moves that to 11.2. The highlight itself changes at once.
    if (wanted != _wanted)
        _scrollsAt = m.Now + Rests;
    // An opening scrolls without waiting, and clears any wait still running further down.
    const bool opens = std::exchange(_opens, false), scrolls = opens || (_scrollsAt && m.Now >= *_scrollsAt);
    if (wanted == _wanted && !scrolls)
        return;
    _wanted = wanted;
    if (scrolls)
        _scrollsAt.reset();
    // Has to come before ScrollTo below, or it would undo that move. If nothing is wanted, the
    // list simply stays at the top.
    if (opens)
        _list->SetOffset(Vec2(0.0f));    // not where it was left: what the hand makes stands first
    for (const Entry& entry : _recipes)
    {
        const bool isWanted = entry.Recipe == wanted;
        entry.Press->ToggleClass("btn--primary", isWanted);
        entry.Press->ToggleClass("btn--ghost", !isWanted);
        if (isWanted && scrolls)
            _list->ScrollTo(*entry.Press);
    }
}

void CraftingPanel::ShowJob(const CraftMoment& m)
{
    const SmeltNet job = m.Me ? m.Me->Smelt.Value() : SmeltNet();
    // The recipe arrives as a plain number, so it is checked before anything below uses it as a
    // Recipe.
    const bool hasJob = Recipes::IsKnown(static_cast<Recipe>(job.Recipe)), isBusy = hasJob && job.Busy();
    const bool isShown = isBusy || (hasJob && job.Status == SmeltStatus::NoInput);
    // Its room is there as soon as there is something to smelt. Otherwise the first press would bring it up over the recipe under the finger.
    const bool keepsRoom = std::ranges::any_of(_recipes, [](const Entry& entry)
    { return Recipes::StationOf(entry.Recipe) == Station::Furnace && entry.Press->IsEnabledSelf(); });
    // A part that isn't shown but keeps its room is laid out and merely invisible, so nothing
    // moves when it appears.
    const auto show = [keepsRoom](Element& part, bool shown)
    {
        Ui::Toggle(part, shown || keepsRoom);
        part.Style().Visibility(shown ? Visibility::Visible : Visibility::Hidden);
    };
    // The status line has no switch of its own and follows the whole row. With status NoInput and
    // an idle furnace, it is the one part left visible.
    show(*_job, isShown);
    for (Element* part : {static_cast<Element*>(_jobLine.Get()), _jobBar.Get(), _jobStop.Get()})
        show(*part, isBusy);
    const Recipe recipe = hasJob ? static_cast<Recipe>(job.Recipe) : Recipe::SmeltIron;    // Lines without words are flat.
    // 255 is a full bar, so a progress of 51 fills a fifth.
    Ui::SetFill(*_jobFill, static_cast<float>(job.Progress) / 255.0f);
    _jobLine->SetText(_say.T("gloamforge.smelt.job", {_say.NameOf(Recipes::Result(recipe).Item), _say.N(job.Left)}));
    _jobStatus->SetText(_say.T(TextKey("gloamforge.smelt.", job.Status)));
    job.Status == SmeltStatus::Working ? _jobStatus->Style().TextColor(Unset) : _jobStatus->Style().TextColor(CraftColors::Danger);
}

/// All that the hotbar has no place for.
std::string CraftingPanel::Carried(const CraftMoment& m)
{
    const bool hasBow = m.Pack.Has(Item::Bow);
    std::string list;
    if (m.Say.Touch)
    {
        // Takes the first match from each table, so the order of Swords and Armors decides which
        // piece is named when several are carried.
        for (const auto& gear : {std::span<const Item>(Items::Swords), std::span<const Item>(Items::Armors)})
            if (const auto best = std::ranges::find_if(gear, [&m](Item item) { return m.Pack.Has(item); }); best != gear.end())
                m.Say.Join(list, CraftWords::Glued(m.Say.NameOf(*best)));
        if (hasBow)
            m.Say.Join(list, m.Say.T("gloamforge.gear.bow", {m.Say.NameOf(Item::Bow), m.Say.N(m.Pack.Count(Item::Arrow))}));
    }
    std::array<Item, Logic::Hotbar::MaxSlots> bar{};
    Logic::Hotbar::Visible(m.Pack, bar);
    for (int i = 1; i < Items::Kinds; ++i)
    {
        const auto item = static_cast<Item>(i);
        // Gear is left out here even without touch, where the lines above don't name it either.
        // Arrows count as shown elsewhere once there is a bow; 12 arrows without one are listed,
        // unless the hotbar has them.
        const bool isShownElsewhere =
            Items::IsGear(item) || std::ranges::count(bar, item) > 0 || (hasBow && (item == Item::Bow || item == Item::Arrow));
        if (m.Pack.Has(item) && !isShownElsewhere)
            m.Say.Join(list, m.Say.Counted({item, m.Pack.Count(item)}));
    }
    return list.empty() ? "" : m.Say.T("gloamforge.craft.carried", {list});
}

void CraftingPanel::PlaceBeside(const Rect& column, const Rect& bottom)
{
    // Bounds are in world coordinates while the style wants distances from the HUD's edges, hence
    // the subtractions. Before the HUD has been laid out its height is 0, and nothing is moved.
    const Rect hud = _hud.WorldBound();
    if (!_isOpen || hud.Height < 1.0f)
        return;
    // A column without width leaves the left edge as it was. One at x 16 and 300 wide, in a HUD
    // starting at 0, puts the panel at 328.
    if (column.Width >= 1.0f)
        _panel.Style().Left(std::max(Gap, column.X + column.Width - hud.X + Gap));
    _panel.Style().Bottom(std::max(Gap, hud.Y + hud.Height - bottom.Y + 10.0f));
    // Lines up with the right end of the bottom element, but stays at least 360 from the HUD's
    // edge. In a HUD 1280 wide, an end at 840 gives 440, while an end at 1000 would give 280 and
    // so becomes 360.
    _panel.Style().Right(std::max(RightOnTouch, hud.X + hud.Width - bottom.X - bottom.Width));
}

}
