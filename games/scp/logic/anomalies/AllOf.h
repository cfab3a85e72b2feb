/*
 * Lets a range-based for loop visit the anomalies of one kind in a match, already cast to their
 * class, by stepping over the others in the match's own list without copying it.
 */
#pragma once

#include <cstddef>

#include "games/scp/logic/anomalies/Anomaly.h"

namespace Zuvo::Games::Scp::Logic
{

/// The match's anomalies of one kind, as the class that they are.
template <class Class>
class AllOf
{
    using List = std::vector<std::unique_ptr<Anomaly>>;

public:
    AllOf(const SiteMatch& m, AnomalyKind kind) : _list(m.Anomalies), _kind(kind) {}

    class Iterator
    {
    public:
        using value_type = Class;
        using difference_type = std::ptrdiff_t;

        Iterator() = default;
        Iterator(List::const_iterator at, const AllOf& all) : _at(at), _end(all._list.end()), _kind(all._kind) { SkipOthers(); }

        // The cast checks nothing at run time: the kind passed to the constructor must be one that
        // only `Class` and its heirs carry.
        Class& operator*() const { return static_cast<Class&>(**_at); }
        Iterator& operator++()
        {
            ++_at;
            SkipOthers();
            return *this;
        }
        void operator++(int) { ++*this; }
        bool operator==(const Iterator& other) const { return _at == other._at; }

    private:
        void SkipOthers()
        {
            while (_at != _end && (*_at)->Kind != _kind)
                ++_at;
        }
        List::const_iterator _at, _end;
        AnomalyKind _kind{};
    };
    Iterator begin() const { return {_list.begin(), *this}; }
    Iterator end() const { return {_list.end(), *this}; }

private:
    // Refers to the live list, so adding an anomaly inside the loop can invalidate the iterators.
    const List& _list;
    AnomalyKind _kind;
};

}
