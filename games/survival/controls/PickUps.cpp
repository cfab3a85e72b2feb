#include "games/survival/controls/PickUps.h"

#include "games/survival/logic/items/ItemRules.h"
#include "games/survival/views/SurvivalClient.h"
#include "platform/audio/AudioDirector.h"

namespace Zuvo::Games::Survival
{

using namespace Platform;

namespace
{

float Now() { return static_cast<float>(Clock::Real()); }

}

int PickUps::Coming() const
{
    int coming = 0;
    for (int i = 0; i < _taken.Count(); ++i)
    {
        const ItemId item = _taken[i].Data.Item;
        coming += !ItemRules::IsSack(item) && !ItemRules::IsTool(item) && !ItemRules::IsKeepsake(item);
    }
    return coming;
}

void PickUps::Add(const GroundNetState& item, const SurvivalClient* views)
{
    Object* shown = views ? views->GroundItem(item.Id) : nullptr;
    if (!_taken.Add(item.Id, {shown ? Ref<Object>(*shown) : Ref<Object>(), item.Item}, Now()))
        return;
    if (shown)
        shown->SetActive(false);
    AudioDirector::Play("pickup", 0.6f, item.Item == ItemId::Wood ? 0.8f : 1);
}

std::optional<int> PickUps::Answer(bool ok)
{
    const std::optional<Ledger::Entry> answered = _taken.Answer(ok);
    if (!answered)
        return {};
    if (!ok)
        Show({*answered});
    return answered->Key;
}

void PickUps::Update(const NetList<GroundNetState>& ground)
{
    for (int i = _taken.Count() - 1; i >= 0; --i)
        if (const int id = _taken[i].Key; std::ranges::find(ground, id, &GroundNetState::Id) == ground.end())
            _taken.Remove(id);
    if (_taken.Count() == 0)
        return;
    std::vector<Ledger::Entry> late;
    _taken.TakeExpired(Now(), late);
    Show(late);
}

void PickUps::ShowAll()
{
    std::vector<Ledger::Entry> all;
    _taken.TakeAll(all);
    Show(all);
}

void PickUps::Show(const std::vector<Ledger::Entry>& entries)
{
    for (const Ledger::Entry& entry : entries)
        if (entry.Data.Shown)
            entry.Data.Shown->SetActive(true);
}

}
