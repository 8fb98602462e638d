#pragma once

#include "game/online/switches/condition_evaluator.h"

#include <string_view>

// One side of a comparison.
struct ConditionUnit {
    explicit ConditionUnit(std::string words)
        : linkedVariable(ConditionEvaluator::ResolveOperand(words)),
          text(std::move(words)) {}

    std::optional<VariableLink> linkedVariable;
    std::string text;

    bool IsFunction() const { return linkedVariable.has_value(); }
    double AsNumber() const;
    std::string AsText() const;
};

// Reads a condition from left to right and works it out on the way. All comparisons are made, in their order, also where
// one of them has settled the matter.
class ConditionScanner {
public:
    using Compare = std::function<bool(const ConditionUnit& left, OperatorKind kind, const ConditionUnit& right)>;

    ConditionScanner(std::string_view text, Compare compare) : text(text), compare(std::move(compare)) {}
    bool Read();  // throws when it makes no sense

private:
    using Truth = std::optional<bool>;  // none: there was nothing

    Truth ReadAny();  // a | b
    Truth ReadAll();  // a & b
    Truth ReadOne();  // a, !a, (a)
    Truth ReadComparison();
    std::optional<std::string> ReadOperand();
    std::string ReadSign();

    bool Take(OperatorKind kind);  // when that is what joins the next part
    char Next();                   // behind the blanks; 0 at the end
    bool IsComparing(std::size_t place) const;
    [[noreturn]] void Fail(const std::string& problem) const;

    std::string_view text;
    Compare compare;
    std::size_t at = 0;
    int depth = 0;  // of brackets
};
