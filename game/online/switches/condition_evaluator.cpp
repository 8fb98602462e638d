#include "game/online/switches/condition_evaluator.h"
#include "engine/base/rounding.h"
#include "engine/base/type.h"
#include "game/online/switches/condition_scanner.h"
#include "game/online/switches/config_switches.h"

#include <fmt/format.h>

#include <algorithm>
#include <set>

// Functions.
double ConditionFunction::GetNumber(const std::string& argument) const {
    if (numberGetter) return numberGetter(argument);
    if (const auto number = ConditionEvaluator::ParseNumber(textGetter(argument))) return *number;
    ThrowBadData(name + " is no number");
}

std::string ConditionFunction::GetText(const std::string& argument) const {
    return textGetter ? textGetter(argument) : std::to_string(RoundToInt(numberGetter(argument)));
}

double ConditionFunction::Convert(const std::string& literal) const {
    if (convertLiteral) return convertLiteral(literal);
    ThrowBadData(fmt::format("{} can't be compared with {}", name, literal));
}

void ConditionEvaluator::Register(ConditionFunction function) {
    const std::string name = function.name;
    Service<ConditionEvaluator>().functions[name] = std::move(function);
}

const ConditionFunction* ConditionEvaluator::FindFunction(const std::string& name) { return GetFunctions().Find(name); }
const ConditionFunction* ConditionEvaluator::FindFunction(ConditionBuiltin id) { return FindFunction(MemberName(id)); }

std::optional<VariableLink> ConditionEvaluator::ResolveOperand(const std::string& text) {
    const std::size_t open = text.find('[');
    const std::string name = text.substr(0, open);
    const ConditionFunction* function = FindFunction(name);
    if (open == text.npos) return function ? std::optional(VariableLink{function, ""}) : std::nullopt;
    if (name.empty() || text.find(']') != text.size() - 1 || open + 2 == text.size())
        ThrowBadData("a call is written like CountToday[BoxesOpened], not " + text);
    if (!function) ThrowBadData("there is no function for " + text);
    return VariableLink{function, text.substr(open + 1, text.size() - open - 2)};
}

std::optional<double> ConditionEvaluator::ParseNumber(std::string text) {
    std::erase(text, ',');
    try {
        return Value(std::move(text)).As<double>();
    } catch (const std::exception&) {
        return {};
    }
}

template <class T>
static std::optional<T> Ask(const std::string& name, const std::string& argument,
                            T (ConditionFunction::*get)(const std::string&) const) {
    std::optional<T> answer;
    Guard(nullptr, "condition " + name, [&] {
        const ConditionFunction* function = ConditionEvaluator::FindFunction(name);
        if (!function) ThrowBadData("there is no such function");
        answer = (function->*get)(argument);
    });
    return answer;
}
std::optional<double> ConditionEvaluator::GetNumber(const std::string& name, const std::string& argument) {
    return Ask(name, argument, &ConditionFunction::GetNumber);
}
std::optional<double> ConditionEvaluator::GetNumber(ConditionBuiltin id, const std::string& argument) {
    return GetNumber(MemberName(id), argument);
}
std::optional<std::string> ConditionEvaluator::GetText(const std::string& name, const std::string& argument) {
    return Ask(name, argument, &ConditionFunction::GetText);
}
std::optional<std::string> ConditionEvaluator::GetText(ConditionBuiltin id, const std::string& argument) {
    return GetText(MemberName(id), argument);
}

// Signs.
const std::vector<ConditionEvaluator::Operator>& ConditionEvaluator::GetOperators() {
    using enum OperatorKind;
    static const std::vector<Operator> all = {
        {"==", Equal, "the same number"},
        {"=", Equal, "the same number"},
        {"!=", NotEqual, "another number"},
        {">", Greater, "more than"},
        {"<", Less, "less than"},
        {">=", GreaterOrEqual, "at least"},
        {"<=", LessOrEqual, "at most"},
        {"===", TextEqual, "the same text"},
        {">>", Contains, "a text that has this one in it"},
        {"<<", ContainedIn, "a part of this text"},
        {"=<<", InList, "one of a,b,c"},
        {"<==>", RemoteCheck, "the server decides"},
        {"&", And, "both"},
        {"&&", And, "both"},
        {"|", Or, "at least one of them"},
        {"||", Or, "at least one of them"},
        {"<>", Reserved13, "not in use"},
    };
    return all;
}

OperatorKind ConditionEvaluator::FindOperator(const std::string& sign) {
    const auto found = std::ranges::find(GetOperators(), sign, &Operator::sign);
    if (found == GetOperators().end()) ThrowBadData("there is no sign " + sign);
    return found->kind;
}

// Comparisons.
static double NumberBeside(const ConditionUnit& left, const ConditionUnit& right) {
    if (right.IsFunction() || !left.IsFunction()) return right.AsNumber();
    const auto number = ConditionEvaluator::ParseNumber(right.text);
    return number ? *number : left.linkedVariable->function->Convert(right.text);
}

static bool CompareNumbers(double left, OperatorKind kind, double right) {
    switch (kind) {
        using enum OperatorKind;
        case Equal: return left == right;
        case NotEqual: return left != right;
        case Greater: return left > right;
        case Less: return left < right;
        case GreaterOrEqual: return left >= right;
        default: return left <= right;
    }
}

// The first time nobody has an answer, unless one is saved from an earlier game.
static bool AskServer(const std::string& right, const std::string& left) {
    struct Asked {
        std::set<std::pair<std::string, std::string>> all;  // in this game
    };
    if (OnDemand<Asked>().all.emplace(right, left).second) ConfigSwitches::AskRemote(right, left, {}, 10);
    return ConfigSwitches::HasRemoteAnswer(right, left);
}

static bool CompareTexts(const std::string& left, OperatorKind kind, const std::string& right) {
    const auto contains = [](const std::string& whole, const std::string& part) {
        return whole.find(part) != whole.npos;
    };
    switch (kind) {
        using enum OperatorKind;
        case TextEqual: return left == right;
        case Contains: return contains(left, right);
        case ContainedIn: return contains(right, left);
        case InList: return contains(',' + right + ',', ',' + left + ',');
        case RemoteCheck: return AskServer(right, left);
        default: ThrowBadData("this comparison isn't in use");
    }
}

static bool Compare(const ConditionUnit& left, OperatorKind kind, const ConditionUnit& right) {
    return kind <= OperatorKind::LessOrEqual ? CompareNumbers(left.AsNumber(), kind, NumberBeside(left, right))
                                             : CompareTexts(left.AsText(), kind, right.AsText());
}

// Conditions.
static std::optional<bool> Scan(const std::string& text, ConditionScanner::Compare compare) {
    std::optional<bool> result;
    Guard(nullptr, "condition " + text, [&] { result = ConditionScanner(text, std::move(compare)).Read(); });
    return result;
}

static bool IsBlank(const std::string& text) { return text.find_first_not_of(" \t\r\n") == text.npos; }

std::optional<bool> ConditionEvaluator::Evaluate(const std::string& text) {
    return IsBlank(text) ? true : Scan(text, Compare);
}

namespace {
// What the server has to decide, in the order of the text.
struct RemoteComparison {
    std::string right, left;
    bool answer = false;
};
}

void ConditionEvaluator::EvaluateAsync(const std::string& text, std::function<void(std::optional<bool>)> done) {
    const auto questions = std::make_shared<std::vector<RemoteComparison>>();
    const auto collect = [&](const ConditionUnit& left, OperatorKind kind, const ConditionUnit& right) {
        if (kind == OperatorKind::RemoteCheck) questions->push_back({right.AsText(), left.AsText()});
        return false;
    };
    if (IsBlank(text)) return done(true);
    if (!Scan(text, collect)) return done({});
    if (questions->empty()) return done(Evaluate(text));

    const auto decide = [=] {
        return Scan(
            text, [=, next = 0](const ConditionUnit& left, OperatorKind kind, const ConditionUnit& right) mutable {
                return kind == OperatorKind::RemoteCheck ? questions->at(next++).answer : Compare(left, kind, right);
            });
    };
    const auto open = std::make_shared<std::size_t>(questions->size());
    for (std::size_t i = 0; i < questions->size(); ++i) {
        const auto take = [=](std::optional<bool> answer) {
            RemoteComparison& question = (*questions)[i];
            question.answer = answer.value_or(ConfigSwitches::HasRemoteAnswer(question.right, question.left));
            if (--*open == 0) done(decide());
        };
        ConfigSwitches::AskRemote((*questions)[i].right, (*questions)[i].left, take, 5);
    }
}
