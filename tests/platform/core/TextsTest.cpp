#include <algorithm>
#include <map>
#include <regex>
#include <set>

#include <gtest/gtest.h>

#include "base/Text.h"
#include "engine/web/Json.h"
#include "engine/world/Files.h"

// The language tables, checked against each other and against the keys that the sources ask for.
namespace Zuvo::Platform
{

namespace
{

namespace fs = std::filesystem;
using Table = std::map<std::string, std::string>;

Table Read(const std::string& language)
{
    bool repeatsKeys = false;
    const Json document = ParseJson(Resources::Text("Localization/" + language).value(), &repeatsKeys);
    EXPECT_FALSE(repeatsKeys) << language;
    return FromJson<Table>(document, JsonNames::Exact);
}

/// The numbers in braces; none when the text can't be filled in.
std::optional<std::set<int>> Placeholders(const std::string& text)
{
    const std::vector<FormatValue> values(10, "");
    if (!ComposeText(text, values.data(), values.size()))
        return {};
    std::set<int> numbers;
    const std::string bare = Replace(text, "{{", "");
    for (size_t at = bare.find('{'); at != std::string::npos; at = bare.find('{', at + 1))
        numbers.insert(bare[at + 1] - '0');
    return numbers;
}

/// Arabic look-alikes of Persian letters and digits, stretched letters and invisible direction marks.
bool IsForbidden(char32_t c)
{
    return std::u32string_view(U"يىكةۀـ\u200e\u200f").find(c) != std::u32string_view::npos || (c >= U'٠' && c <= U'٩') ||
           (c >= 0x202a && c <= 0x202e) || (c >= 0x2066 && c <= 0x2069);
}

bool IsNameLetter(char c) { return std::isalnum(static_cast<unsigned char>(c)) || c == '_'; }

bool IsKey(std::string_view text)
{
    return text.find('.') != std::string_view::npos && text.front() != '.' && text.back() != '.' &&
           std::all_of(text.begin(), text.end(), [](char c) { return IsNameLetter(c) || c == '.'; });
}

/// The arguments that are nothing but a key, of the call whose text begins after its "(".
std::vector<std::string> ConstantKeys(std::string_view call)
{
    std::vector<std::string> keys;
    size_t start = 0;
    int depth = 0;
    for (size_t at = 0; at < call.size(); ++at)
    {
        const char c = call[at];
        if (depth == 0 && (c == ',' || c == ')'))
        {
            const std::string_view argument = Trim(call.substr(start, at - start));
            const bool quoted = argument.size() > 2 && argument.front() == '"' && argument.back() == '"';
            if (const auto text = argument.substr(quoted, argument.size() - 2 * quoted); quoted && IsKey(text))
                keys.emplace_back(text);
            start = at + 1;
        }
        if (c == '"')
            for (++at; at < call.size() && call[at] != '"'; ++at)
                at += call[at] == '\\';
        else if (c == '(' || c == '{' || c == '[')
            ++depth;
        else if ((c == ')' || c == '}' || c == ']') && --depth < 0)
            break;
    }
    return keys;
}

void CollectKeys(std::string_view source, std::set<std::string>& keys)
{
    for (const std::string_view name : {"T(", "TOr(", "Has("})
        for (size_t at = source.find(name); at != std::string_view::npos; at = source.find(name, at + 1))
            if (at == 0 || !IsNameLetter(source[at - 1]))
                for (std::string& key : ConstantKeys(source.substr(at + name.size())))
                    keys.insert(std::move(key));
}

}

TEST(Texts, LanguagesAgree)
{
    const Table persian = Read("fa"), english = Read("en");
    for (const auto& [key, text] : english)
        EXPECT_TRUE(persian.count(key)) << key << " has no Persian text";
    for (const auto& [key, text] : persian)
    {
        const auto other = english.find(key);
        if (other == english.end())
        {
            ADD_FAILURE() << key << " has no English text";
            continue;
        }
        const auto numbers = Placeholders(text), otherNumbers = Placeholders(other->second);
        EXPECT_TRUE(numbers && otherNumbers) << key << " has a broken placeholder";
        EXPECT_EQ(numbers, otherNumbers) << key;
    }
}

TEST(Texts, LettersAreTypeable)
{
    for (const char* language : {"fa", "en"})
        for (const auto& [key, text] : Read(language))
        {
            const std::u32string letters = ToUtf32(text);
            EXPECT_FALSE(text.empty()) << language << ' ' << key;
            EXPECT_TRUE(std::none_of(letters.begin(), letters.end(), IsForbidden)) << language << ' ' << key << ": " << text;
        }
}

/// No line ends between "12" and "m".
TEST(Texts, UnitsStayWithTheirNumbers)
{
    const std::regex apart("\\} (m|s|متر|ثانیه)($|[ .,:!/)])");
    for (const char* language : {"fa", "en"})
        for (const auto& [key, text] : Read(language))
            EXPECT_FALSE(std::regex_search(text, apart)) << language << ' ' << key << ": " << text;
}

TEST(Texts, SourcesAskForKnownKeys)
{
    const fs::path root = Resources::Folder().parent_path();
    if (!fs::is_directory(root / "platform"))
        GTEST_SKIP() << "There are no sources beside the resources.";
    std::set<std::string> keys;
    for (const char* folder : {"engine", "platform", "games", "app"})
        if (fs::is_directory(root / folder))
            for (const auto& entry : fs::recursive_directory_iterator(root / folder))
                if (entry.path().extension() == ".cpp" || entry.path().extension() == ".h")
                    CollectKeys(ReadFile(entry.path()).value(), keys);
    EXPECT_FALSE(keys.empty());

    const Table english = Read("en");
    std::string missing;
    for (const std::string& key : keys)
        if (!english.count(key))
            missing += "\n  " + key;
    EXPECT_TRUE(missing.empty()) << "These keys have no text:" << missing;
}

}
