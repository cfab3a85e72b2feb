#include "app/editors/levels/LevelInspector.h"

#include <algorithm>
#include <cmath>

#include "platform/core/Loc.h"
#include "platform/ui/UiRoot.h"

namespace Zuvo::Shell
{

using Course::MapPart;
namespace PartKind = Course::PartKind;

namespace
{

constexpr bool Every(std::string_view) { return true; }
constexpr bool Moves(std::string_view kind) { return kind == PartKind::Mover; }
constexpr bool Blinks(std::string_view kind) { return kind == PartKind::Blinker; }
constexpr bool HasPeriod(std::string_view kind) { return Moves(kind) || Blinks(kind); }
constexpr bool Sweeps(std::string_view kind) { return kind == PartKind::Sweeper; }

struct Field
{
    std::string_view Key;
    float MapPart::* Value;
    float Step;
    bool (*Has)(std::string_view kind);
};
constexpr Field Fields[] = {
    {"level.field.x", &MapPart::X, 0.5f, Every},
    {"level.field.z", &MapPart::Z, 0.5f, Every},
    {"level.field.y", &MapPart::Y, 0.5f, Every},
    {"level.field.w", &MapPart::W, 0.5f, PartKind::IsSolid},
    {"level.field.d", &MapPart::D, 0.5f, PartKind::IsSolid},
    {"level.field.h", &MapPart::H, 0.5f, PartKind::IsSolid},
    {"level.field.dx", &MapPart::Dx, 1.0f, Moves},
    {"level.field.dz", &MapPart::Dz, 1.0f, Moves},
    {"level.field.dy", &MapPart::Dy, 0.5f, Moves},
    {"level.field.period", &MapPart::Period, 0.5f, HasPeriod},
    {"level.field.on", &MapPart::On, 0.05f, Blinks},
    {"level.field.len", &MapPart::Len, 0.5f, Sweeps},
    {"level.field.speed", &MapPart::Speed, 10.0f, Sweeps},
};

/// Faster and slower keep the way a sweeper turns.
void Step(MapPart& part, const Field& field, float by)
{
    float& value = part.*field.Value;
    if (field.Value == &MapPart::Speed)
        value = std::copysign(std::max(std::abs(value) + by, Course::UserMapRules::MinTurn), value);
    else
        value += by;
}

std::shared_ptr<Element> Stepper(const Loc& loc, LevelDraft& draft, const Field& field, const std::function<void()>& changed)
{
    const float value = draft.Part()->*field.Value;
    auto row = Ui::Row("lvl-stepper");
    row->Add(Ui::Paragraph(loc.T(field.Key), "small", "grow"));
    const auto add = [&](std::string_view sign, float by)
    {
        row->Add(Ui::Button(sign, [&draft, &field, by, changed]
        {
            draft.Editor.Change(draft.Selected, [&](MapPart& part) { Step(part, field, by); });
            changed();
        }, "btn--icon", "btn--ghost"));
    };
    add("−", -field.Step);
    row->Add(Ui::Label(FormatNumber(loc, field.Value == &MapPart::Speed ? std::abs(value) : value), "lvl-stepper__value"))
        .Style().Direction(TextDirection::LeftToRight);    // Else a minus jumps behind the number.
    add("+", field.Step);
    return row;
}

}

std::shared_ptr<Element> LevelInspector::Build(const Loc& loc, LevelDraft& draft, std::function<void()> changed)
{
    const std::string kind = draft.Part()->T;
    auto column = Ui::Column("lvl-inspector");
    const int number = draft.Editor.CheckpointNumber(draft.Selected);
    column->Add(Ui::Label(loc.T("level.part." + kind) + (number > 0 ? " " + loc.Number(number) : ""), "subtitle"));
    for (const Field& field : Fields)
        if (field.Has(kind))
            column->Add(Stepper(loc, draft, field, changed));

    Element& row = column->Add(Ui::Row("palette", "wrap"));
    const auto add = [&](std::string_view text, std::string_view look, std::function<void()> action)
    {
        row.Add(Ui::Button(loc.T(text), [action = std::move(action), changed]
        {
            action();
            changed();
        }, look));
    };
    if (PartKind::IsSolid(kind))
        add("level.rotate", "btn--ghost", [&draft] { draft.Editor.Rotate(draft.Selected); });
    if (Sweeps(kind))
        add("level.reverse", "btn--ghost", [&draft] { draft.Editor.Change(draft.Selected, [](MapPart& part) { part.Speed = -part.Speed; }); });
    if (kind != PartKind::Spawn && kind != PartKind::Finish)
    {
        add("level.duplicate", "btn--ghost", [&draft]
        {
            UiRoot::Instance()->ClickAsks();    // A double tap means one.
            draft.Selected = draft.Editor.Duplicate(draft.Selected);
        });
        add("level.remove_part", "btn--danger", [&draft] { draft.Editor.Remove(std::exchange(draft.Selected, -1)); });
    }
    add("level.done", "btn--ghost", [&draft] { draft.Selected = -1; });
    return column;
}

}
