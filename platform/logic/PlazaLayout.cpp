#include "platform/logic/PlazaLayout.h"

#include <cstdint>
#include <numbers>

namespace Zuvo::Platform::Logic
{

namespace
{

/// Knuth's subtractive generator. The trees were planted with it, so they stay where players know them.
class SubtractiveRandom
{
public:
    explicit SubtractiveRandom(int seed)
    {
        int last = 161803398 - seed, step = 1;
        _table[55] = last;
        for (int i = 1; i < 55; ++i)
        {
            const int at = 21 * i % 55;
            _table[at] = step;
            step = Wrap(last - step);
            last = _table[at];
        }
        for (int pass = 0; pass < 4; ++pass)
            for (int i = 1; i < 56; ++i)
                _table[i] = Wrap(_table[i] - _table[1 + (i + 30) % 55]);
    }

    /// 0 up to but not including 1.
    double Next()
    {
        _first = _first % 55 + 1;
        _second = _second % 55 + 1;
        int sample = _table[_first] - _table[_second];
        sample = Wrap(sample == Top ? sample - 1 : sample);
        _table[_first] = sample;
        return sample * (1.0 / Top);
    }

private:
    static constexpr int Top = INT32_MAX;

    static int Wrap(int value) { return value < 0 ? value + Top : value; }

    int _table[56] = {};
    int _first = 0, _second = 21;
};

}

PlazaLayout::Point PlazaLayout::OnRing(double degrees, float radius)
{
    const double angle = degrees * std::numbers::pi / 180;
    return {static_cast<float>(radius * std::cos(angle)), static_cast<float>(radius * std::sin(angle))};
}

PlazaLayout::Point PlazaLayout::Spawn(int index)
{
    const int spot = (index % SpawnSpots + SpawnSpots) % SpawnSpots;
    return OnRing(250 + spot % 8 * 5, SpawnRadius + static_cast<float>(spot / 8) * SpawnRingStep);
}

std::vector<PlazaLayout::Tree> PlazaLayout::TreeSpots()
{
    SubtractiveRandom random(5);
    std::vector<Tree> trees;
    trees.reserve(Trees);
    for (int i = 0; i < Trees; ++i)
    {
        const double angle = random.Next() * std::numbers::pi * 2;
        const double radius = random.Next() * (TreesTo - TreesFrom) + TreesFrom;
        const float size = static_cast<float>(random.Next());
        trees.push_back(
            {static_cast<float>(std::cos(angle) * radius), static_cast<float>(std::sin(angle) * radius), size * 0.7f + 0.8f});
    }
    return trees;
}

}
