#include "game/online/switches/condition_scanner.h"
#include "engine/base/value.h"

#include <fmt/format.h>

static constexpr std::string_view blanks = " \t\r\n";
static bool IsJoint(char sign) { return sign == '&' || sign == '|'; }
static bool EndsOperand(char sign) {
    return IsJoint(sign) || sign == '(' || sign == ')' || sign == '!' || blanks.find(sign) != blanks.npos;
}

double ConditionUnit::AsNumber() const {
    if (linkedVariable) return linkedVariable->function->GetNumber(linkedVariable->argument);
    if (const auto number = ConditionEvaluator::ParseNumber(text)) return *number;
    ThrowBadData("this is neither a function nor a number: " + text);
}

std::string ConditionUnit::AsText() const {
    return linkedVariable ? linkedVariable->function->GetText(linkedVariable->argument) : text;
}

void ConditionScanner::Fail(const std::string& problem) const {
    ThrowBadData(fmt::format("{} at {}", problem, at + 1));
}

char ConditionScanner::Next() {
    at = std::min(text.find_first_not_of(blanks, at), text.size());
    return at < text.size() ? text[at] : '\0';
}

bool ConditionScanner::IsComparing(std::size_t place) const {  // ! alone negates
    const char sign = text[place];
    return sign == '<' || sign == '=' || sign == '>' || (sign == '!' && text.substr(place + 1).starts_with('='));
}

bool ConditionScanner::Read() {
    const bool result = ReadAny().value_or(false);
    if (Next()) Fail("there is no & or |");
    return result;
}

ConditionScanner::Truth ConditionScanner::ReadAny() {
    Truth result = ReadAll();
    while (Take(OperatorKind::Or))
        if (const Truth next = ReadAll()) result = result.value_or(false) || *next;
    return result;
}

ConditionScanner::Truth ConditionScanner::ReadAll() {
    Truth result = ReadOne();
    while (Take(OperatorKind::And))
        if (const Truth next = ReadOne()) result = result.value_or(true) && *next;
    return result;
}

bool ConditionScanner::Take(OperatorKind kind) {
    const std::size_t start = at;
    std::string sign;
    for (; IsJoint(Next()); ++at) sign += text[at];
    if (!sign.empty() && ConditionEvaluator::FindOperator(sign) == kind) return true;
    at = start;
    return false;
}

ConditionScanner::Truth ConditionScanner::ReadOne() {
    constexpr int deepest = 100;
    bool isNot = false;
    for (; Next() == '!' && !IsComparing(at); ++at) isNot = true;  // twice is still once
    Truth result;
    if (Next() == '(') {
        if (++depth > deepest) Fail("too many brackets inside each other");
        ++at;
        result = ReadAny().value_or(false);
        if (Next() != ')') Fail("a bracket isn't closed");
        ++at, --depth;
    } else {
        result = ReadComparison();
    }
    return result ? *result != isNot : result;
}

ConditionScanner::Truth ConditionScanner::ReadComparison() {
    if (Next() == ')' || IsJoint(Next())) return {};
    const auto left = ReadOperand();
    if (!left || !Next()) return {};
    const std::string sign = ReadSign();
    const auto right = ReadOperand();
    if (!right) return {};
    return compare(ConditionUnit(*left), ConditionEvaluator::FindOperator(sign), ConditionUnit(*right));
}

std::optional<std::string> ConditionScanner::ReadOperand() {
    if (!Next()) return {};
    std::size_t start = at, end = at;
    if (text[at] == '"') {
        end = text.find('"', ++start);
        if (end == start) Fail("there is nothing between the quotes");
        at = end == text.npos ? text.size() : end + 1;
        if (end == text.npos) return {};
    } else {
        while (end < text.size() && !IsComparing(end) && !EndsOperand(text[end])) ++end;
        if (end == start) Fail("a function or a value is missing");
        at = end;
    }
    return std::string(text.substr(start, end - start));
}

std::string ConditionScanner::ReadSign() {
    std::string sign;
    Next();
    for (; at < text.size() && IsComparing(at); ++at) sign += text[at];
    if (sign.empty()) Fail("a comparison is missing");
    return sign;
}
