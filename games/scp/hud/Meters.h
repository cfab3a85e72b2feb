#pragma once

#include <vector>

#include "games/scp/hud/ScpMoment.h"
#include "platform/ui/Ui.h"

namespace Zuvo::Games::Scp
{

/// Bars for what a player must keep an eye on. Each game has its own; some only come up while they matter.
class Meters
{
public:
    Meters(const ScpWords& say, Element& box);

    /// Side by side where there is room, else one below the other.
    void SetWide(bool wide);
    void Refresh(const ScpMoment& m);

    /// Another bar, before all others, for whoever fills it.
    Element& AddFirst(std::string_view name);

private:
    struct Spec;
    struct Meter
    {
        const Spec& Of;
        Ref<Element> Row, Fill;
    };
    static const Spec Table[];

    Element& Add(std::string_view name, std::string_view look, Ref<Element>& fill, size_t at);

    Element& _box;
    std::vector<Meter> _meters;
};

}
