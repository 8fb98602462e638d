#pragma once

#include "engine/base/ordered_map.h"
#include "engine/base/services.h"
#include "game/online/switches/condition_builtins.h"

#include <functional>
#include <optional>
#include <vector>

// Something that a condition can ask for. It has a number, a text or both.
struct ConditionFunction {
    std::string name;
    std::function<double(const std::string& argument)> numberGetter = {};
    std::function<std::string(const std::string& argument)> textGetter = {};
    // What it is compared with, on its own scale: a date in seconds. None: that has to be a number.
    std::function<double(const std::string& literal)> convertLiteral = {};

    double GetNumber(const std::string& argument) const;
    std::string GetText(const std::string& argument) const;
    double Convert(const std::string& literal) const;
};

struct VariableLink {  // a call of a function
    const ConditionFunction* function = nullptr;
    std::string argument;
};

enum class OperatorKind {
    Equal,
    NotEqual,
    Greater,
    Less,
    GreaterOrEqual,
    LessOrEqual,
    TextEqual,
    Contains,
    ContainedIn,
    InList,
    RemoteCheck,
    And,
    Or,
    Reserved13
};

// For whom something is there: texts that whoever runs the game may change at any time.
//     PlayMinutes > 30 & CountToday[BoxesOpened] == 0
//     Country =<< DE,AT,CH | !(Version >= 1.2.0)
// On both sides of a comparison stands a function, or what is meant. Quotes keep blanks and operators together; & binds
// tighter than |. A comparison that breaks off at the end doesn't count. A mistake costs one line in the log.
class ConditionEvaluator {
public:
    void SetUp() { BuiltIns(); }

    // None: it can't be understood. An empty one holds.
    static std::optional<bool> Evaluate(const std::string& text);
    // Where the server has to decide (<==>), this one waits for it; the other takes what it said last time.
    static void EvaluateAsync(const std::string& text, std::function<void(std::optional<bool>)> done);

    static void Register(ConditionFunction function);
    static const ConditionFunction* FindFunction(const std::string& name);  // null when there is none
    static const ConditionFunction* FindFunction(ConditionBuiltin id);
    static const OrderedMap<std::string, ConditionFunction>& GetFunctions() {
        return Service<ConditionEvaluator>().functions;
    }
    static std::optional<VariableLink> ResolveOperand(const std::string& text);  // none: it means itself
    static std::optional<double> ParseNumber(std::string text);                  // "1,200.5"

    // What a function says now; none, and a line in the log, when it can't.
    static std::optional<double> GetNumber(const std::string& name, const std::string& argument = "");
    static std::optional<double> GetNumber(ConditionBuiltin id, const std::string& argument = "");
    static std::optional<std::string> GetText(const std::string& name, const std::string& argument = "");
    static std::optional<std::string> GetText(ConditionBuiltin id, const std::string& argument = "");

    struct Operator {
        std::string sign;
        OperatorKind kind;
        std::string meaning;
    };
    static const std::vector<Operator>& GetOperators();
    static OperatorKind FindOperator(const std::string& sign);  // throws when there is none

private:
    static void BuiltIns();  // registers all of ConditionBuiltin; in game/services, since they ask everybody

    OrderedMap<std::string, ConditionFunction> functions;
};
