#pragma once

#include <algorithm>

#include "engine/net/NetList.h"

namespace Zuvo::Games::Quillnap
{

/// The list becomes what `make` makes of the first items. `keeps`: whether clients do well enough with what they have.
template <typename T, typename Items, typename Make, typename Keeps>
void Show(NetList<T>& list, const Items& items, int most, const Make& make, const Keeps& keeps)
{
    const int count = std::min(static_cast<int>(items.size()), most);
    for (int i = 0; i < count; ++i)
    {
        const T fresh = make(items[i]);
        if (i >= list.Count())
            list.Add(fresh);
        else if (!keeps(list[i], fresh))
            list.Set(i, fresh);
    }
    while (list.Count() > count)
        list.RemoveAt(list.Count() - 1);
}

template <typename T, typename Items, typename Make>
void Show(NetList<T>& list, const Items& items, int most, const Make& make)
{
    Show(list, items, most, make, [](const T&, const T&) { return false; });
}

}
