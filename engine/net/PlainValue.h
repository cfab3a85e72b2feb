#pragma once

#include <array>
#include <cstring>
#include <type_traits>
#include <utility>

#include <boost/pfr/core.hpp>

namespace Zuvo
{

/// A value that can travel as it lies in memory: numbers, vectors, and structs of them without pointers and constructors.
template <typename T>
concept PlainValue = std::is_trivially_destructible_v<T> && std::is_standard_layout_v<T> && !std::is_pointer_v<T>;

template <typename T>
inline constexpr bool IsArray = false;
template <typename T, size_t N>
inline constexpr bool IsArray<std::array<T, N>> = true;

/// Calls for each number, vector or text in a plain struct, however deep. Fixed arrays are written `std::array`.
template <typename T, typename Call>
void ForEachLeaf(T& value, const Call& call)
{
    if constexpr (IsArray<std::remove_const_t<T>>)
        for (auto& item : value)
            ForEachLeaf(item, call);
    else if constexpr (std::is_aggregate_v<T>)
        boost::pfr::for_each_field(value, [&](auto& field) { ForEachLeaf(field, call); });
    else
        call(value);
}

/// Bytes that carry something; less than `sizeof(T)` when there are gaps between members.
template <typename T>
constexpr size_t LeafBytes()
{
    if constexpr (IsArray<T>)
        return std::tuple_size_v<T> * LeafBytes<typename T::value_type>();
    else if constexpr (std::is_aggregate_v<T>)
        return []<size_t... I>(std::index_sequence<I...>)
        { return (size_t(0) + ... + LeafBytes<boost::pfr::tuple_element_t<I, T>>()); }(std::make_index_sequence<boost::pfr::tuple_size_v<T>>());
    else
        return sizeof(T);
}

/// Makes the gaps between members zero: equal values are then equal in memory, and nothing of the stack travels to others.
template <typename T>
void ClearGaps(T& value)
{
    if constexpr (PlainValue<T> && std::is_aggregate_v<T>)
        if constexpr (LeafBytes<T>() != sizeof(T))
        {
            std::array<char, sizeof(T)> image{};
            const auto* start = reinterpret_cast<const char*>(&value);
            ForEachLeaf(value, [&](auto& leaf)
            { std::memcpy(image.data() + (reinterpret_cast<const char*>(&leaf) - start), &leaf, sizeof leaf); });
            std::memcpy(static_cast<void*>(&value), image.data(), sizeof(T));
        }
}

/// For structs out of a stranger's memory: a bool that is neither 0 nor 1 would break the code it meets.
template <typename T>
void MakeBoolsSafe(T& value)
{
    if constexpr (PlainValue<T>)
        ForEachLeaf(value, [](auto& leaf)
        {
            if constexpr (std::is_same_v<decltype(leaf), bool&>)
            {
                unsigned char byte;
                std::memcpy(&byte, &leaf, 1);
                leaf = byte != 0;
            }
        });
}

/// The same bytes, or equal by the type's own ==. So NaN equals itself, and a type may call near enough the same.
template <typename T>
bool IsSameValue(const T& a, const T& b)
{
    if constexpr (PlainValue<T>)
        if (std::memcmp(static_cast<const void*>(&a), static_cast<const void*>(&b), sizeof(T)) == 0)
            return true;
    if constexpr (requires { a == b; })
        return a == b;
    else
    {
        static_assert(PlainValue<T>, "Give this type an operator==.");
        return false;
    }
}

}
