#pragma once

#include <exception>
#include <string>
#include <string_view>

#include "engine/web/Json.h"
#include "platform/logic/BackendWords.h"

namespace Zuvo::Backend
{

namespace Codes = Platform::Logic::Codes;
namespace EventNames = Platform::Logic::EventNames;

/// What a caller is told instead of an answer. Clients act on the code alone; nothing of the refused call remains.
struct Refusal : std::exception
{
    explicit Refusal(std::string_view code, JsonObject details = {}) : Code(code), Details(std::move(details)) {}

    std::string Code;
    JsonObject Details;

    int Status() const;
    /// `{code, message, details?}`
    JsonObject Error() const;
    const char* what() const noexcept override { return Code.c_str(); }
};

[[noreturn]] inline void Refuse(std::string_view code, JsonObject details = {}) { throw Refusal(code, std::move(details)); }

inline void Require(bool condition, std::string_view code)
{
    if (!condition)
        Refuse(code);
}

/// BAD_REQUEST that names the field, for a text of its own beside it.
[[noreturn]] inline void RefuseField(std::string_view field) { Refuse(Codes::BadRequest, {{"field", field}}); }

}
