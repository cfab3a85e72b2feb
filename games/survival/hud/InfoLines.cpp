#include "games/survival/hud/InfoLines.h"

#include "games/survival/forest/SurvivalLayout.h"
#include "games/survival/logic/forest/SnowPlan.h"

namespace Zuvo::Games::Survival
{

using namespace Platform;

namespace
{

constexpr float UnknownHeight = 34, KeptForMessages = 100;    // panel units
constexpr double TiredSeconds = 1.5;
constexpr float Rested = 0.995f;

std::shared_ptr<Label> MakeLine(std::string_view look)
{
    auto line = Ui::Paragraph("", look);
    line->Style().MarginTop(0).MarginBottom(0).PaddingTop(0).PaddingBottom(0);
    return line;
}

std::shared_ptr<Label> MakeChip()
{
    auto chip = Ui::Label("", "badge");
    chip->Style().MarginTop(1).MarginBottom(1).PaddingTop(1).PaddingBottom(1);
    Ui::Toggle(*chip, false);
    return chip;
}

void SetChip(Label& chip, std::string_view text, bool danger = false)
{
    Ui::SetLine(chip, text);
    chip.ToggleClass("badge--danger", danger);
}

/// Side by side, each with half of the room.
std::shared_ptr<Element> Pair(std::shared_ptr<Element> first, std::shared_ptr<Element> second)
{
    auto row = Ui::Row();
    for (const auto& half : {first, second})
    {
        half->Style().FlexGrow(1).FlexShrink(1).FlexBasis(0).MarginTop(0).MarginBottom(0);
        half->Child(0).Style().MinWidth(0);
        row->Add(half);
    }
    return row;
}

}

InfoLines::InfoLines(HudColumn& column, Element& hud, const SurvivalWords& say) : _column(column), _say(say)
{
    Element& box = column.Section(hud);
    const auto add = [&](Line line, std::shared_ptr<Element> made) -> Element&
    {
        _lines[line] = *made;
        Ui::Toggle(*made, false);
        return box.Add(std::move(made));
    };
    add(Clock, MakeLine("hud-clock"));
    Element& fire = add(Fire, Ui::Column());
    _fireText = fire.Add(MakeLine("small"));
    fire.Add(Ui::Bar("hud-fill--progress", _fuel));
    const auto health = Ui::Meter(say.T("survival.health"), "hud-fill--health", _health);
    const auto hunger = Ui::Meter(say.T("survival.hunger"), "hud-fill--hunger", _hunger);
    add(Body, Pair(health, hunger));
    const auto stamina = Ui::Meter(say.T("survival.stamina"), "hud-fill--stamina", _stamina);
    const auto warmth = Ui::Meter(say.T("survival.warmth"), "hud-fill--warmth", _warmth);
    _lines[Stamina] = *stamina;
    _lines[Warmth] = *warmth;
    add(Effort, Pair(stamina, warmth));
    add(Objective, MakeLine("small"));
    add(Home, MakeLine("badge"));
    _lines[Home]->AddClass("badge--danger");
    add(Clue, MakeLine("badge"));
    add(Team, Ui::Column());
    Element& chips = add(Chips, Ui::Row("wrap"));
    _camp = chips.Add(MakeChip());
    _camp->Style().WhiteSpace(WhiteSpace::Normal).MaxWidth(Percent(100));    // Names can be long.
    _weather = chips.Add(MakeChip());
    _difficulty = chips.Add(MakeChip());
    _gems = chips.Add(MakeChip());
    add(Stock, MakeLine("small"));
    add(Pelts, MakeLine("small"));
}

void InfoLines::SetText(Line line, std::string_view text)
{
    Text(line).SetText(text);
    Want(line, !text.empty());
}

void InfoLines::Refresh(const HudMoment& m, const Texts& texts)
{
    ShowClock(m);
    ShowFire(m);
    ShowBody(m);
    SetText(Objective, texts.Objective);
    SetText(Home, texts.WayHome);
    SetText(Clue, texts.WayToClue);
    ShowChips(m, texts.CampChip);
    ShowStock(m);
    ShowTeam(m);
    Fit();
}

void InfoLines::ShowClock(const HudMoment& m)
{
    const DayPhase phase = m.Clock.Phase;
    const bool isFirstDay = m.Session.IsTutorial() && phase <= DayPhase::Day;
    const std::string night = _say.N(m.Night()), last = _say.N(m.Session.Config().Cycles);
    std::string text = isFirstDay                    ? _say.T("survival.tutorial.title")
                       : phase == DayPhase::Briefing ? _say.T("survival.phase.briefing")
                                                     : _say.T(TextKey("survival.phase.", phase), {night, last});
    if (!isFirstDay && phase != DayPhase::Finished)
        text.append(_say.L.Sep()) += _say.L.Duration(m.Clock.PhaseRemaining);
    SetText(Clock, text);
}

void InfoLines::ShowFire(const HudMoment& m)
{
    const MissionNetState& mission = m.Mission;
    const std::string level = _say.N(m.Session.FireLevel);
    _fireText->SetText(mission.FireFill <= 0 ? _say.T("survival.fire.out")
                       : m.IsFireSafe()       ? _say.T("survival.fire.on", {level})
                                              : _say.T("survival.fire.badge", {level, _say.L.Duration(mission.FireLeft)}));
    _fireText->ToggleClass("text--danger", mission.FireFill <= 0 || mission.FireShort);
    Ui::SetFill(*_fuel, mission.FireFill);
    Want(Fire, true);
}

/// Breath and warmth show only when they matter.
void InfoLines::ShowBody(const HudMoment& m)
{
    Want(Body, m.Me != nullptr);
    Want(Stamina, false);
    Want(Warmth, false);
    if (!m.Me)
        return;
    const SurvivorNetState& body = m.Me->Vitals;
    const SurvivalConfig& rules = m.Session.Config();
    Ui::SetFill(*_health, body.Health / rules.MaxHealth);
    Ui::SetFill(*_hunger, body.Hunger / rules.MaxHunger);
    Ui::SetFill(*_stamina, body.Stamina / rules.MaxStamina);
    Ui::SetFill(*_warmth, body.Warmth / 100.0f);
    if (body.Stamina < rules.MaxStamina * Rested)
        _tiredAt = m.Now;
    Want(Stamina, m.Now - _tiredAt < TiredSeconds);
    Want(Warmth, body.Warmth < 100 || SnowPlan::Contains(m.Feet) || WeatherPlan::IsCold(m.Mission.Weather));
}

void InfoLines::ShowChips(const HudMoment& m, const std::string& camp)
{
    const MissionNetState& mission = m.Mission;
    SetChip(*_camp, camp);
    const bool isWild = mission.Weather == WeatherKind::Storm || mission.Weather == WeatherKind::Blizzard;
    if (mission.Weather != WeatherKind::Clear)
        SetChip(*_weather, _say.T(TextKey("survival.weather.", mission.Weather)), isWild);
    else
        SetChip(*_weather, mission.Fog == FogState::Clear ? "" : _say.T(TextKey("survival.fog.", mission.Fog)));
    const Difficulty difficulty = mission.Difficulty;
    SetChip(*_difficulty, difficulty == Difficulty::Normal ? "" : _say.T(TextKey("survival.difficulty.", difficulty)),
            difficulty == Difficulty::Nightmare);
    const int gems = m.Me ? m.Me->Vitals->Gems : 0;
    SetChip(*_gems, gems == 0 ? "" : _say.T("survival.gems.session", {_say.N(gems)}));
    const auto isShown = [](const Ref<Label>& chip) { return !chip->Text().empty(); };
    Want(Chips, isShown(_camp) || isShown(_weather) || isShown(_difficulty) || isShown(_gems));
}

/// On a phone it is there where it is used: in the camp.
void InfoLines::ShowStock(const HudMoment& m)
{
    const MissionNetState& s = m.Mission;
    const int pelts = s.BunnyPelts + s.WolfPelts + s.AlphaPelts + s.BearPelts;
    std::string stock = _say.T("survival.stock", {_say.N(s.Wood), _say.N(s.Scrap), _say.N(s.Cloth), _say.N(s.Food), _say.N(s.FuelCans),
                                                  _say.N(s.Coal)});
    if (_say.Touch && pelts > 0)
        _say.Join(stock, _say.T("survival.stock.pelts_total", {_say.N(pelts)}));
    const bool isHere = !_say.Touch || (m.Me && m.IsNear(SurvivalLayout::CampCenter, m.Session.Config().CampLightRadius));
    SetText(Stock, isHere ? stock : "");
    SetText(Pelts, !_say.Touch && pelts > 0 ? _say.Pelts(s) : "");
}

/// Only those who need somebody, or are missing.
void InfoLines::ShowTeam(const HudMoment& m)
{
    Element& team = *_lines[Team];
    size_t count = 0;
    for (const SurvivorAgent* other : m.Session.Agents())
    {
        const LifeState life = other->Vitals->Life;
        const bool isOnline = other->Player()->Connected;
        if (other == m.Me || (life == LifeState::Alive && isOnline))
            continue;
        std::string text = Isolate(other->Player()->NameWithTag());
        if (life != LifeState::Alive)
            _say.Join(text, _say.T(life == LifeState::Out ? "survival.team.out" : "survival.team.downed"));
        if (!isOnline)
            _say.Join(text, _say.T("presence.offline"));
        if (count == team.ChildCount())
            team.Add(MakeLine("small"));
        auto& line = static_cast<Label&>(team.Child(count++));
        line.SetText(text);
        line.ToggleClass("text--danger", life != LifeState::Alive);
    }
    while (team.ChildCount() > count)
        team.Child(team.ChildCount() - 1).Remove();
    Want(Team, count > 0);
}

// Room

float InfoLines::Tall(Line line)
{
    const Element& element = *_lines[line];
    const ResolvedStyle& style = element.Resolved();
    if (element.IsShown() && element.Layout().Height >= 1)
        _tall[line] = element.Layout().Height + style.MarginTop + style.MarginBottom;
    return _tall[line] > 0 ? _tall[line] : UnknownHeight;
}

void InfoLines::Fit()
{
    const Platform::Logic::ColumnGeometry& place = _column.Geometry();
    const float room = std::min(place.InfoCap, place.Height() - std::max(0.0f, _column.PinsArea.Layout().Height) - KeptForMessages) -
                       _column.InfoArea.Resolved().PaddingAndBorderY();
    const auto both = [this] { return _wanted[Stamina] || _wanted[Warmth]; };
    Want(Effort, both());
    float used = 0;
    for (size_t i = 0; i < LineCount; ++i)
        if (const Line line = static_cast<Line>(i); line != Stamina && line != Warmth && _wanted[i])
            used += Tall(line);
    for (size_t i = 0; i <= Team && place.InfoCap >= 1 && used > room + 0.5f; ++i)
        if (const Line line = static_cast<Line>(i); std::exchange(_wanted[i], false))
        {
            if (line != Stamina && line != Warmth)
                used -= Tall(line);
            else if (!both() && std::exchange(_wanted[Effort], false))
                used -= Tall(Effort);
        }
    for (size_t i = 0; i < LineCount; ++i)
        Ui::Toggle(*_lines[i], _wanted[i]);
}

}
