#pragma once

#include <algorithm>
#include <cstdint>
#include <cstring>
#include <string>
#include <string_view>

#include "base/Text.h"

namespace Zuvo
{

/// A text of at most `Size - 3` UTF-8 bytes that lives inside its owner, for networked values: a count, the text, zeros.
/// What doesn't fit is cut between two characters.
template <size_t Size>
class FixedText
{
public:
    static constexpr size_t Capacity = Size - 3;

    FixedText() = default;
    FixedText(std::string_view text)
    {
        text = CutUtf8(text, Capacity);
        _count = static_cast<uint16_t>(text.size());
        std::memcpy(_text, text.data(), text.size());
    }
    FixedText(const char* text) : FixedText(std::string_view(text)) {}
    FixedText(const std::string& text) : FixedText(std::string_view(text)) {}

    /// Safe for any bytes: a count from outside may lie.
    std::string_view View() const { return {_text, std::min<size_t>(_count, Capacity)}; }
    std::string ToString() const { return std::string(View()); }
    operator std::string_view() const { return View(); }
    bool IsEmpty() const { return _count == 0; }

    bool operator==(const FixedText& other) const { return View() == other.View(); }
    bool operator==(std::string_view other) const { return View() == other; }
    bool operator==(const char* other) const { return View() == other; }

    template <typename Stream>
    void Serialize(Stream& s)
    {
        uint64_t count = _count;
        s.Packed(count);
        if (count > Capacity)
            return s.Fail();
        _count = static_cast<uint16_t>(count);
        s.Bytes(_text, count);
        if (s.IsReading())
            std::memset(_text + count, 0, sizeof _text - count);
    }

private:
    uint16_t _count = 0;
    char _text[Size - 2] = {};
};

}
