#include "platform/core/Loc.h"

#include <cmath>

#include "engine/web/Json.h"
#include "engine/world/Files.h"
#include "platform/core/Log.h"

namespace Zuvo::Platform
{

Loc::Loc(std::string_view language) : _english(Load("en"))
{
    SetLanguage(language);
}

Loc::Table Loc::Load(std::string_view language)
{
    const auto text = Resources::Text(std::string("Localization/").append(language));
    if (!text)
        return {};
    try
    {
        return FromJson<Table>(*text, JsonNames::Exact);
    }
    catch (const std::exception& failure)
    {
        Log::Error(std::string("Bad localization file ").append(language).append(": ").append(failure.what()));
        return {};
    }
}

void Loc::SetLanguage(std::string_view language)
{
    _language = language == "en" ? "en" : "fa";
    if (IsRtl())
        _persian = Load("fa");
    Changed.Raise();
}

const std::string* Loc::Find(std::string_view key) const
{
    if (IsRtl())
        if (const auto found = _persian.find(key); found != _persian.end())
            return &found->second;
    const auto found = _english.find(key);
    return found == _english.end() ? nullptr : &found->second;
}

bool Loc::Has(std::string_view key) const
{
    return Find(key) != nullptr;
}

std::string Loc::T(std::string_view key) const
{
    const std::string* text = Find(key);
    return text ? *text : std::string(key);
}

std::string Loc::T(std::string_view key, std::initializer_list<FormatValue> values) const
{
    std::string format = T(key);
    return ComposeText(format, values).value_or(std::move(format));
}

std::string Loc::TOr(std::string_view key, std::string_view fallbackKey) const
{
    return T(Has(key) ? key : fallbackKey);
}

std::string Loc::Digits(std::string text) const
{
    if (!IsRtl())
        return text;
    std::string persian;
    for (char c : text)
        if (c >= '0' && c <= '9')
            AppendUtf8(persian, U'۰' + static_cast<char32_t>(c - '0'));
        else
            persian.push_back(c);
    return persian;
}

std::string Loc::Number(int64_t n) const
{
    return Digits(std::to_string(n));
}

std::string Loc::Duration(float seconds) const
{
    const int64_t total = std::isfinite(seconds) ? std::max<int64_t>(0, static_cast<int64_t>(std::ceil(seconds))) : 0;
    return Digits(*ComposeText("{0}:{1:00}", {total / 60, total % 60}));
}

}
