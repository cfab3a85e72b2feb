#include "games/scp/hud/AnomalyHud.h"
#include "games/scp/hud/ScpPrompts.h"
#include "games/scp/logic/anomalies/AnomalyTraits.h"

namespace Zuvo::Games::Scp
{

namespace
{

int NotesOf(const AnomalyNet& yarn) { return yarn.Param & ~YarnTraits::BirthdayBit; }

/// It plays to whoever is near, and may end with a blast: players who would have to go past it wait at a distance.
std::string OfNotes(const ScpMoment& m, const AnomalyNet& yarn)
{
    if ((yarn.Param & YarnTraits::BirthdayBit) != 0)
        return m.Say.T("scp066.prompt.birthday", {ScpPrompts::Onward(m)});
    return m.Say.T(ScpPrompts::IsOnTheWay(m, yarn.Position()) ? "scp066.prompt.notes" : "scp066.prompt.notes_aside",
                   {m.Say.N(NotesOf(yarn)), m.Say.N(YarnTraits::Notes), m.ArrowTo(yarn.Position()), ScpPrompts::Onward(m)});
}

std::string OfYarn(const ScpMoment& m, const AnomalyNet& yarn, float)
{
    const float away = m.GroundTo(yarn.Position());
    switch (yarn.State)
    {
    case YarnTraits::Rolling:
        if (away >= 9)
            return {};
        return m.Body.Answered() || m.State.GateOpen ? m.Say.T("scp066.prompt.rolling_again", {ScpPrompts::Onward(m)})
                                                     : m.Say.T("scp066.prompt.rolling");
    case YarnTraits::Asking:
        if (away > 4.5f)
            return {};
        return m.Body.Answered() ? m.Say.T("scp066.prompt.ask_again", {ScpPrompts::Onward(m)}) : m.Say.T(m.Say.ByHand("scp066.prompt.ask"));
    case YarnTraits::Playing: return away <= YarnTraits::BlastReach(m.Spec) + 4 ? OfNotes(m, yarn) : "";
    case YarnTraits::Song: return away < 14 ? m.Say.T("scp066.prompt.song", {ScpPrompts::Onward(m)}) : "";
    case YarnTraits::Kitten: return away < 10 ? m.Say.T("scp066.prompt.kitten", {ScpPrompts::Onward(m)}) : "";
    case YarnTraits::Hostile: return m.Memory.HasLied ? m.Say.T("scp066.prompt.liar") : away < 8 ? m.Say.T("scp066.prompt.hostile") : "";
    default: return {};
    }
}

std::string Prompt(const ScpMoment& m)
{
    if (m.Body.Stung())
        return m.Say.T("scp066.prompt.stung", {ScpPrompts::Onward(m)});
    if (std::string text = m.FirstOf(AnomalyKind::Yarn, OfYarn); !text.empty())
        return text;
    if (const SiteCell* cell = m.Map.CellAt(m.Floor); cell && cell->Index == m.DarkenedCell())
        return m.Say.T(m.Body.Light() ? "scp066.prompt.dark" : "scp066.prompt.dark_light", {ScpPrompts::Onward(m)});
    const std::optional<Vec3> cupcake = m.Nearest(m.Session.Items, [&](const ItemNet& item)
    { return item.Kind == ItemKind::Cupcake && m.GroundTo(item.Position()) < 7 ? std::optional(item.Position()) : std::nullopt; });
    return cupcake ? m.Say.T("scp066.prompt.cupcake", {m.Towards(cupcake)}) : "";
}

/// While it plays.
std::string Status(const ScpMoment& m)
{
    return m.FirstOf(AnomalyKind::Yarn, [](const ScpMoment& m, const AnomalyNet& a, float)
    {
        const int notes = a.State == YarnTraits::Playing ? NotesOf(a) : 0;
        return notes > 0 ? m.Say.T("scp066.status.notes", {m.Say.N(notes), m.Say.N(YarnTraits::Notes)}) : "";
    });
}

bool IsScary(const AnomalyNet& a)
{
    return a.State == YarnTraits::Asking || a.State == YarnTraits::Playing || a.State == YarnTraits::Hostile;
}

void Face(Element& on)
{
    const ScareSheet s(on, {0.03f, 0.02f, 0.02f});
    s.Dot(40, 40, 520, {0.62f, 0.14f, 0.19f});
    for (int j = 0; j < 14; ++j)
        s.Stroke(static_cast<float>(53 * j % 480 + 20), static_cast<float>(97 * j % 500 + 30), 260, 22, static_cast<float>(17 * j - 60),
                 {0.78f, 0.26f, 0.35f});
    for (const float left : {150.0f, 360.0f})
    {
        s.Dot(left, 210, 90, {0.03f, 0.03f, 0.03f});
        s.Dot(left + 15, 222, 22, {0.9f, 0.89f, 0.85f});
    }
    s.Stroke(470, 380, 40, 200, 12, {0.24f, 0.42f, 0.78f});
    s.Stroke(90, 400, 34, 180, -10, {0.85f, 0.66f, 0.24f});
}

const bool Known = AnomalyHud::Add(AnomalyKind::Yarn,
                                   {.Prompt = Prompt, .Status = Status, .IsScary = IsScary, .ScareSound = "scp066.clash", .Face = Face});
const bool KnowsBees = AnomalyHud::Add(AnomalyKind::Bee, {.IsScary = AnomalyHud::Never});

}

}
