#pragma once

#include <array>
#include <cstdint>
#include <cstring>
#include <limits>

#include "base/Color.h"

namespace Zuvo
{

class Element;

enum class LengthUnit : uint32_t
{
    Unset,
    Units,
    Percent
};

/// Panel units, a share of the parent's size, or not set.
struct Length
{
    float Value = 0.0f;
    LengthUnit Unit = LengthUnit::Unset;

    constexpr Length() = default;
    constexpr Length(float units) : Value(units), Unit(LengthUnit::Units) {}
    constexpr Length(int units) : Length(static_cast<float>(units)) {}
    constexpr Length(float value, LengthUnit unit) : Value(value), Unit(unit) {}
    constexpr bool operator==(const Length&) const = default;

    constexpr bool IsSet() const { return Unit != LengthUnit::Unset; }
    /// In panel units. NaN when not set, and for a share of a parent without a size of its own (NaN).
    constexpr float Of(float whole) const
    {
        return Unit == LengthUnit::Units ? Value
               : Unit == LengthUnit::Percent ? whole * Value * 0.01f
                                             : std::numeric_limits<float>::quiet_NaN();
    }
};

constexpr Length Percent(float share) { return {share, LengthUnit::Percent}; }

enum class Placement : uint32_t { Relative, Absolute };
enum class FlexDirection : uint32_t { Column, Row, RowReverse };
enum class Align : uint32_t { Auto, Start, Center, End, Stretch };
enum class Justify : uint32_t { Start, Center, End, SpaceBetween };
enum class Display : uint32_t { Flex, None };
enum class Overflow : uint32_t { Visible, Hidden };
enum class WhiteSpace : uint32_t { NoWrap, Normal };
enum class TextOverflow : uint32_t { Clip, Ellipsis };
enum class TextAlign : uint32_t { Left, Center, Right };
/// The base direction of paragraphs.
enum class TextDirection : uint32_t { LeftToRight, RightToLeft };
enum class Visibility : uint32_t { Visible, Hidden };
/// Stretch fills the element, Cover keeps the picture's proportions and cuts off what is too much.
enum class ImageFit : uint32_t { Stretch, Cover };

/// Every value of an element's look, as the theme, its own inline values and its parents make it. All members are four
/// bytes or made of them, and sorted by what a change costs, so that values are copied and compared as plain words.
struct ResolvedStyle
{
    // Inherited
    float FontSize = 20.0f;
    uint32_t Bold = 0;
    TextDirection Direction = TextDirection::LeftToRight;
    TextAlign Alignment = TextAlign::Left;
    Color TextColor = White;
    Zuvo::Visibility Visibility = Visibility::Visible;

    // The element's own: a change lays out again
    Zuvo::Display Display = Display::Flex;
    Placement Position = Placement::Relative;
    Length Left, Top, Right, Bottom;
    Length Width, Height, MinWidth, MinHeight, MaxWidth, MaxHeight;
    float FlexGrow = 0.0f;
    float FlexShrink = 1.0f;
    Length FlexBasis;
    FlexDirection Flow = FlexDirection::Column;
    uint32_t FlexWrap = 0;
    Align AlignItems = Align::Stretch;
    Align AlignSelf = Align::Auto;
    Justify JustifyContent = Justify::Start;
    float MarginLeft = 0.0f, MarginTop = 0.0f, MarginRight = 0.0f, MarginBottom = 0.0f;
    float PaddingLeft = 0.0f, PaddingTop = 0.0f, PaddingRight = 0.0f, PaddingBottom = 0.0f;
    float BorderLeft = 0.0f, BorderTop = 0.0f, BorderRight = 0.0f, BorderBottom = 0.0f;
    Zuvo::Overflow Overflow = Overflow::Visible;
    Zuvo::WhiteSpace WhiteSpace = WhiteSpace::NoWrap;

    // A change only draws again
    Zuvo::TextOverflow TextOverflow = TextOverflow::Clip;
    Color Background = Clear;
    Color ImageTint = White;
    ImageFit Fit = ImageFit::Stretch;
    Color BorderColorLeft = Clear, BorderColorTop = Clear, BorderColorRight = Clear, BorderColorBottom = Clear;
    float RadiusTopLeft = 0.0f, RadiusTopRight = 0.0f, RadiusBottomRight = 0.0f, RadiusBottomLeft = 0.0f;
    float Opacity = 1.0f;
    Length TranslateX{0.0f}, TranslateY{0.0f};    ///< Shares are of the element's own size.
    float Rotate = 0.0f;                          ///< Degrees, clockwise, about the centre.
    float ScaleX = 1.0f, ScaleY = 1.0f;
    float OpacityFade = 0.0f;                     ///< Seconds a change of opacity takes.

    float PaddingAndBorderX() const { return PaddingLeft + PaddingRight + BorderLeft + BorderRight; }
    float PaddingAndBorderY() const { return PaddingTop + PaddingBottom + BorderTop + BorderBottom; }
};

/// One value for one member of a style: what theme rules and inline values are made of.
struct StyleValue
{
    uint16_t Offset = 0;    ///< The member's offset, in bytes.
    uint16_t Size = 0;
    std::array<uint32_t, 4> Words{};

    bool operator==(const StyleValue&) const = default;

    template <typename T>
    static StyleValue Of(T ResolvedStyle::*member, const T& value)
    {
        static_assert(sizeof(T) <= sizeof(Words) && sizeof(T) % 4 == 0);
        StyleValue made{OffsetOf(member), sizeof(T)};
        std::memcpy(made.Words.data(), &value, sizeof(T));
        return made;
    }
    template <typename T>
    static uint16_t OffsetOf(T ResolvedStyle::*member)
    {
        static const ResolvedStyle some;
        return static_cast<uint16_t>(reinterpret_cast<const char*>(&(some.*member)) - reinterpret_cast<const char*>(&some));
    }

    void ApplyTo(ResolvedStyle& style) const { std::memcpy(reinterpret_cast<char*>(&style) + Offset, Words.data(), Size); }
};

/// "Not set" for any inline value: the theme decides again.
struct UnsetValue {};
inline constexpr UnsetValue Unset;

/// A value to write inline, or Unset.
template <typename T>
struct Settable
{
    bool IsSet;
    T Value{};

    Settable(UnsetValue) : IsSet(false) {}
    template <typename From>
        requires std::is_convertible_v<From, T>
    Settable(const From& value) : IsSet(true), Value(value)
    {
    }
};

/// Writes an element's inline values, which win over the theme:
/// `panel->Style().Position(Placement::Absolute).Left(12).Width(Percent(40));`
/// Writing what is already there costs a look-up and no more.
class InlineStyle
{
public:
    explicit InlineStyle(Element& element) : _element(element) {}

    using S = ResolvedStyle;
    template <typename T> using V = Settable<T>;
    using Out = const InlineStyle&;

    Out Display(V<Zuvo::Display> v) const { return Put(&S::Display, v); }
    Out Position(V<Placement> v) const { return Put(&S::Position, v); }
    Out Left(V<Length> v) const { return Put(&S::Left, v); }
    Out Top(V<Length> v) const { return Put(&S::Top, v); }
    Out Right(V<Length> v) const { return Put(&S::Right, v); }
    Out Bottom(V<Length> v) const { return Put(&S::Bottom, v); }
    /// Absolute, all four edges at the parent's.
    Out Fill() const { return Position(Placement::Absolute).Left(0).Top(0).Right(0).Bottom(0); }

    Out Width(V<Length> v) const { return Put(&S::Width, v); }
    Out Height(V<Length> v) const { return Put(&S::Height, v); }
    Out MinWidth(V<Length> v) const { return Put(&S::MinWidth, v); }
    Out MinHeight(V<Length> v) const { return Put(&S::MinHeight, v); }
    Out MaxWidth(V<Length> v) const { return Put(&S::MaxWidth, v); }
    Out MaxHeight(V<Length> v) const { return Put(&S::MaxHeight, v); }

    Out FlexGrow(V<float> v) const { return Put(&S::FlexGrow, v); }
    Out FlexShrink(V<float> v) const { return Put(&S::FlexShrink, v); }
    Out FlexBasis(V<Length> v) const { return Put(&S::FlexBasis, v); }
    Out FlexDirection(V<Zuvo::FlexDirection> v) const { return Put(&S::Flow, v); }
    Out FlexWrap(V<uint32_t> v) const { return Put(&S::FlexWrap, v); }
    Out AlignItems(V<Align> v) const { return Put(&S::AlignItems, v); }
    Out AlignSelf(V<Align> v) const { return Put(&S::AlignSelf, v); }
    Out JustifyContent(V<Justify> v) const { return Put(&S::JustifyContent, v); }

    Out MarginLeft(V<float> v) const { return Put(&S::MarginLeft, v); }
    Out MarginTop(V<float> v) const { return Put(&S::MarginTop, v); }
    Out MarginRight(V<float> v) const { return Put(&S::MarginRight, v); }
    Out MarginBottom(V<float> v) const { return Put(&S::MarginBottom, v); }
    Out Margin(V<float> v) const { return MarginLeft(v).MarginTop(v).MarginRight(v).MarginBottom(v); }
    Out PaddingLeft(V<float> v) const { return Put(&S::PaddingLeft, v); }
    Out PaddingTop(V<float> v) const { return Put(&S::PaddingTop, v); }
    Out PaddingRight(V<float> v) const { return Put(&S::PaddingRight, v); }
    Out PaddingBottom(V<float> v) const { return Put(&S::PaddingBottom, v); }
    Out Padding(V<float> v) const { return PaddingLeft(v).PaddingTop(v).PaddingRight(v).PaddingBottom(v); }

    Out BorderWidth(V<float> v) const
    {
        return Put(&S::BorderLeft, v).Put(&S::BorderTop, v).Put(&S::BorderRight, v).Put(&S::BorderBottom, v);
    }
    Out BorderColor(V<Color> v) const
    {
        return Put(&S::BorderColorLeft, v).Put(&S::BorderColorTop, v).Put(&S::BorderColorRight, v).Put(&S::BorderColorBottom, v);
    }
    Out BorderLeft(V<float> width, V<Color> color) const { return Put(&S::BorderLeft, width).Put(&S::BorderColorLeft, color); }
    Out BorderTop(V<float> width, V<Color> color) const { return Put(&S::BorderTop, width).Put(&S::BorderColorTop, color); }
    Out BorderRight(V<float> width, V<Color> color) const { return Put(&S::BorderRight, width).Put(&S::BorderColorRight, color); }
    Out BorderBottom(V<float> width, V<Color> color) const
    {
        return Put(&S::BorderBottom, width).Put(&S::BorderColorBottom, color);
    }
    Out Radius(V<float> v) const { return Radii(v, v, v, v); }
    Out Radii(V<float> topLeft, V<float> topRight, V<float> bottomRight, V<float> bottomLeft) const
    {
        return Put(&S::RadiusTopLeft, topLeft).Put(&S::RadiusTopRight, topRight).Put(&S::RadiusBottomRight, bottomRight)
            .Put(&S::RadiusBottomLeft, bottomLeft);
    }

    Out Background(V<Color> v) const { return Put(&S::Background, v); }
    Out ImageTint(V<Color> v) const { return Put(&S::ImageTint, v); }
    Out ImageFit(V<Zuvo::ImageFit> v) const { return Put(&S::Fit, v); }
    Out Opacity(V<float> v) const { return Put(&S::Opacity, v); }
    Out Translate(V<Length> x, V<Length> y) const { return Put(&S::TranslateX, x).Put(&S::TranslateY, y); }
    Out Rotate(V<float> degrees) const { return Put(&S::Rotate, degrees); }
    Out Scale(V<float> x, V<float> y) const { return Put(&S::ScaleX, x).Put(&S::ScaleY, y); }
    Out Scale(V<float> v) const { return Scale(v, v); }
    Out Overflow(V<Zuvo::Overflow> v) const { return Put(&S::Overflow, v); }

    Out TextColor(V<Color> v) const { return Put(&S::TextColor, v); }
    Out FontSize(V<float> v) const { return Put(&S::FontSize, v); }
    Out Bold(V<uint32_t> v) const { return Put(&S::Bold, v); }
    Out TextAlign(V<Zuvo::TextAlign> v) const { return Put(&S::Alignment, v); }
    Out Direction(V<TextDirection> v) const { return Put(&S::Direction, v); }
    Out WhiteSpace(V<Zuvo::WhiteSpace> v) const { return Put(&S::WhiteSpace, v); }
    Out TextOverflow(V<Zuvo::TextOverflow> v) const { return Put(&S::TextOverflow, v); }
    Out Visibility(V<Zuvo::Visibility> v) const { return Put(&S::Visibility, v); }

    /// The inline value of a member, or `fallback` when none is set: `Get(&ResolvedStyle::Display, Display::Flex)`.
    template <typename T>
    T Get(T ResolvedStyle::*member, T fallback) const
    {
        if (const StyleValue* found = Find(StyleValue::OffsetOf(member)))
            std::memcpy(&fallback, found->Words.data(), sizeof(T));
        return fallback;
    }
    /// For values that come from a table or a text.
    void Put(const StyleValue& value) const;

private:
    template <typename T>
    Out Put(T ResolvedStyle::*member, const Settable<T>& value) const
    {
        if (value.IsSet)
            Put(StyleValue::Of(member, value.Value));
        else
            Remove(StyleValue::OffsetOf(member));
        return *this;
    }
    void Remove(uint16_t offset) const;
    const StyleValue* Find(uint16_t offset) const;

    Element& _element;
};

}
