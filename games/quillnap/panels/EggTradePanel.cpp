#include "games/quillnap/panels/EggTradePanel.h"

namespace Zuvo::Games::Quillnap
{

using namespace Platform;

namespace
{

constexpr Color PromiseColor{0.62f, 1, 0.72f}, WarningColor{1, 0.78f, 0.45f};
constexpr float FaceSide = 36.0f, FaceGap = 8.0f;

}

EggTradePanel::EggTradePanel(EggPanels& panels, std::string_view family, std::string_view things, std::string_view about,
                             EggBannerBlock::Of banner)
    : EggPanel(panels, panels.L.T(std::string(family) + "title"), about), _family(family), _things(things), _banner(*this, banner),
      _promise(AddLine(PromiseColor)), _head(AddHeading()), _offer(AddButton([this] { Give(); }, "btn--primary")), _note(AddNote()),
      _warning(AddLine(WarningColor)), _auto(AddButton([this] { PickForMe(); })), _none(AddLine(L.T(Key("none")), "muted"))
{
    _auto.SetText(L.T(Key("auto"), {N(Wanted)}));
}

void EggTradePanel::Refresh(const EggAgent& me, const EggRunner& room)
{
    _banner.Refresh(me, room);
    Gather(me, room);

    const int missing = Wanted - static_cast<int>(_picks.size());
    const std::string obstacle = missing > 0 ? L.T(Key("need_more"), {N(missing)}) : Obstacle(me, room);
    Say(_promise, Promise(me, room));
    _head.SetText(L.T(Key(_things), {N(std::ssize(_choices)), N(std::ssize(_picks)), N(Wanted)}));
    Say(_note, obstacle);
    Say(_warning, Warning());
    _offer.SetText(L.T(Key(_sure.Awaited(0) ? "offer_confirm" : "offer"), {N(Wanted)}));
    _offer.SetEnabled(obstacle.empty());
    Ui::Toggle(_none, _choices.empty());
    Ui::Toggle(_auto, _choices.size() >= Wanted);
}

bool EggTradePanel::IsPicked(int id) const { return std::ranges::find(_picks, id, &Choice::Id) != _picks.end(); }

void EggTradePanel::SetChoices(std::vector<Choice> choices)
{
    _choices = std::move(choices);
    std::vector<Choice> picks;
    for (const Choice& pick : _picks)
        std::ranges::copy_if(_choices, std::back_inserter(picks), [&pick](const Choice& choice) { return choice.Free && choice.Is(pick); });
    if (picks.size() < _picks.size())
        _sure.Forget();
    _picks = std::move(picks);
    ShowChoices();
}

void EggTradePanel::AddRow()
{
    Button& button = AddButton([this, index = _rows.size()] { Pick(index); });
    PetPortrait& face = button.Add(std::make_shared<PetPortrait>(FaceSide));
    face.Style().Position(Placement::Absolute).Top(Percent(50)).Translate(0, Percent(-50));
    if (L.IsRtl())
    {
        face.Style().Right(FaceGap);
        button.Style().PaddingRight(FaceSide + 2 * FaceGap);
    }
    else
    {
        face.Style().Left(FaceGap);
        button.Style().PaddingLeft(FaceSide + 2 * FaceGap);
    }
    _rows.push_back({button, face});
}

void EggTradePanel::ShowChoices()
{
    while (_rows.size() < _choices.size())
        AddRow();
    for (size_t i = 0; i < _rows.size(); ++i)
    {
        const Row& row = _rows[i];
        Ui::Toggle(row.Pick, i < _choices.size());
        if (i >= _choices.size())
            continue;
        const Choice& choice = _choices[i];
        const bool picked = IsPicked(choice.Id);
        row.Pick.SetText(picked ? "√ " + choice.Text : choice.Text);
        row.Pick.SetEnabled(choice.Free);
        SetPrimary(row.Pick, picked);
        row.Face.Show(choice.Species);
    }
}

void EggTradePanel::Pick(size_t index)
{
    const Choice& choice = _choices[index];
    _sure.Forget();
    if (std::erase_if(_picks, [&](const Choice& pick) { return pick.Id == choice.Id; }) == 0)
        _picks.push_back(choice);
    if (_picks.size() > Wanted)
        _picks.erase(_picks.begin());
    ShowChoices();
}

void EggTradePanel::PickForMe()
{
    _sure.Forget();
    _picks = LeastMissed();
    ShowChoices();
}

void EggTradePanel::Give()
{
    if (_picks.size() == Wanted && _sure.Take(0) && Trade(_picks[0].Id, _picks[1].Id, _picks[2].Id))
        ShowChoices();
}

}
