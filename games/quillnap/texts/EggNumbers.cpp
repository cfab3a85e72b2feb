#include <cmath>

#include <fmt/format.h>

#include "engine/world/Object.h"
#include "games/quillnap/texts/EggHudFormat.h"

// Amounts, times and directions.
namespace Zuvo::Games::Quillnap::EggHudFormat
{

namespace
{

constexpr std::string_view Suffixes[] = {"", "quillnap.num.k", "quillnap.num.m", "quillnap.num.b",
                                         "quillnap.num.t", "quillnap.num.qa", "quillnap.num.qi"};
constexpr int LastSuffix = std::size(Suffixes) - 1;
constexpr std::string_view Infinite = "∞";

double Finite(double v, double otherwise) { return std::isfinite(v) ? v : otherwise; }

/// With up to that many decimals, and no zeros at the end.
std::string Plain(double v, int decimals)
{
    std::string text = fmt::format("{:.{}f}", v + 0.0, decimals);    // + 0.0: there is no minus zero
    if (decimals > 0)
    {
        text.erase(text.find_last_not_of('0') + 1);
        if (text.back() == '.')
            text.pop_back();
    }
    return text;
}

/// Halves go away from zero.
double Rounded(double v, int decimals)
{
    const double scale = std::pow(10.0, decimals);
    return std::round(v * scale) / scale;
}

/// Cut to three digits, or raised to the next; counting errors of the last bits change neither.
double ThreeDigits(double v, bool roundUp)
{
    const double scale = v >= 100.0 ? 1.0 : v >= 10.0 ? 10.0 : 100.0;
    return (roundUp ? std::ceil(v * scale - 1e-6) : std::floor(v * scale + 1e-6)) / scale;
}

std::string InCurrency(const Loc& loc, std::string_view key, double n)
{
    if (std::isinf(n))
        return loc.T(key, {Infinite});
    return loc.T(key, {loc.Number(static_cast<int64_t>(std::ceil(std::max(0.0, n))))});
}

}

std::string Digits(const Loc& loc, std::string_view ascii)
{
    if (!loc.IsRtl())
        return std::string(ascii);
    std::string persian;
    for (const char c : ascii)
        if (c >= '0' && c <= '9')
            AppendUtf8(persian, U'۰' + static_cast<char32_t>(c - '0'));
        else if (c == '.')
            AppendUtf8(persian, U'٫');
        else
            persian.push_back(c);
    return persian;
}

std::string Have(const Loc& loc, double v) { return Compact(loc, v, false); }
std::string Price(const Loc& loc, double v) { return Compact(loc, v, true); }

std::string Compact(const Loc& loc, double v, bool roundUp)
{
    if (std::isinf(v))
        return std::string(Infinite);
    v = Finite(v, 0.0);
    double size = std::abs(v);
    int thousands = 0;
    if (size < 1000.0)
        size = std::max(0.0, roundUp ? std::ceil(size - 1e-9) : std::floor(size + 1e-9));
    else
    {
        for (; size >= 1000.0 && thousands < LastSuffix; ++thousands)
            size /= 1000.0;
        size = ThreeDigits(size, roundUp);
    }
    if (size >= 1000.0 && thousands < LastSuffix)
    {
        size = 1.0;
        ++thousands;
    }
    const std::string digits = Digits(loc, Plain(size, thousands > 0 ? 2 : 0));
    return (v < 0.0 ? "-" : "") + (thousands > 0 ? loc.T(Suffixes[thousands], {digits}) : digits);
}

std::string Small(const Loc& loc, double v)
{
    v = Finite(v, 0.0);
    if (std::abs(v) >= 1000.0)
        return Compact(loc, v, false);
    const int decimals = std::abs(v) < 100.0 ? 1 : 0;
    return Digits(loc, Plain(Rounded(v, decimals), decimals));
}

std::string Times(const Loc& loc, double v)
{
    v = Finite(v, 1.0);
    return std::abs(v) >= 1000.0 ? Compact(loc, v, false) : Digits(loc, Plain(Rounded(v, 2), 2));
}

std::string Metres(const Loc& loc, float metres) { return loc.Number(std::max(0, RoundToInt(metres))); }
int RoadMetres(float metres) { return std::max(10, RoundToInt(metres / 10.0f) * 10); }
std::string Percent(const Loc& loc, double share) { return loc.Number(RoundToInt(share * 100.0)); }

std::string Clock(const Loc& loc, double seconds)
{
    const auto whole = static_cast<int64_t>(std::ceil(std::max(0.0, Finite(seconds, 0.0) - 1e-6)));
    if (whole < 3600)
        return loc.Duration(static_cast<float>(whole));
    return Digits(loc, *ComposeText("{0}:{1:00}:{2:00}", {whole / 3600, whole / 60 % 60, whole % 60}));
}

std::string Tokens(const Loc& loc, double n) { return InCurrency(loc, "quillnap.bshop.price", n); }
std::string Samples(const Loc& loc, double n) { return InCurrency(loc, "quillnap.xshop.price", n); }
std::string Candy(const Loc& loc, double n) { return InCurrency(loc, "quillnap.candy.price", n); }

}
